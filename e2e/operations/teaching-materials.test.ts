import type { Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { toRecord } from '@/base/fields'
import type { TemplateListAnswer } from '@/model/faculty/template-answers'
import {
  apiAs,
  followLink,
  frontPage,
  openPhone,
  reopenApp,
  setOnline,
  startOwnServer,
  switchAccount,
} from '../support/harness'
import { openPresets, pasteUnits, pickCover } from '../support/materials'

const MANAGER = '/#/subPkgAdmin/teaching-material-manage/teaching-material-manage'

test('a supervisor submits a series, an administrator approves it, and the editor offers it', async () => {
  const page = await openPhone({ as: 'supervisor', server: await startOwnServer(), path: MANAGER })
  const button = (name: string) => frontPage(page).getByRole('button', { name })
  const toast = (hasText: string) => page.locator('.toast', { hasText }).waitFor()

  await button('Palm Tree English').waitFor()
  await button('添加教材').tap()
  await page.getByRole('dialog').getByPlaceholder('请输入教材名称').fill('River Readers')
  await page.getByRole('button', { name: '确定添加' }).tap()
  await button('保存并提交审核').tap()
  await toast('请至少添加一个 Level 并上传封面')
  await pickCover(page, button('添加等级'), 'red')
  await toast('封面已上传')
  await setOnline(page, false)
  await pickCover(page, button('添加等级'), 'blue')
  await button('封面').getByText('上传失败').waitFor()
  await setOnline(page, true)
  await button('封面').tap()
  await page.getByText('重新上传').tap()
  await toast('封面已上传')
  await pasteUnits(page, 'Unit 1 Boats\nUnit 2 Bridges')
  await button('保存并提交审核').tap()
  await toast('已提交审核')

  await switchAccount(page, 'admin', MANAGER)
  const note = frontPage(page).getByLabel('教材说明')
  await note.fill('还没保存')
  await frontPage(page).getByRole('tab', { name: '教材审核' }).tap()
  const submission = frontPage(page).locator('article', { hasText: '新增教材 · River Readers' })
  const reloaded = page.waitForResponse(/teaching-material-templates$/)
  await submission.getByRole('button', { name: '通过' }).tap()
  await toast('已通过并同步')
  await reloaded
  await frontPage(page).getByRole('tab', { name: '教材管理' }).tap()
  expect(await note.inputValue()).toBe('还没保存')

  await followLink(page, '/subPkgAdmin/institution-edit/institution-edit?id=101&admin=1')
  await openPresets(page)
  await page.getByRole('button', { name: 'River Readers 2 个等级' }).tap()
  await page.getByRole('button', { name: '确定添加' }).tap()
  await frontPage(page).getByRole('tab', { name: 'Level 2' }).tap()
  await expect.poll(() => frontPage(page).getByLabel('Unit 2 标题').inputValue()).toBe('Unit 2 Bridges')
})

test('what a supervisor submits in two goes and an administrator saves in between is all published', async () => {
  const server = await startOwnServer()
  const [supervisor, admin] = await Promise.all([
    openPhone({ as: 'supervisor', server, path: MANAGER }),
    openPhone({ as: 'admin', server, path: MANAGER }),
  ])
  const submit = () => supervisor.getByRole('button', { name: '保存并提交审核' }).tap()

  const answerWithSubmission = async (route: Route) => {
    await route.fetch()
    await route.fulfill({ json: { pending: true, item: { id: 77, action: 'update' } } })
  }
  await supervisor.route('**/teaching-material-templates/*', answerWithSubmission, { times: 1 })
  await supervisor.getByLabel('教材说明').fill('主管写的说明')
  await submit()
  await supervisor.getByText('您的修改正在等待管理员审核').waitFor()
  await admin.getByRole('button', { name: '+ 添加单元' }).tap()
  await admin.getByRole('button', { name: '保存并同步至服务器' }).tap()
  await admin.getByText('已保存').waitFor()
  await admin.getByText('已保存').waitFor({ state: 'detached' })

  await reopenApp(supervisor, MANAGER)
  await supervisor.getByLabel('等级名称').fill('Starter')
  await admin.getByLabel('Unit 9 标题').fill('Unit 9 Boats')
  await admin.getByRole('button', { name: '保存并同步至服务器' }).tap()
  await admin.getByText('已保存').waitFor()
  await submit()
  await supervisor.getByText('刚刚修改了这里的内容').waitFor()
  expect(await supervisor.getByLabel('Unit 9 标题').inputValue()).toBe('Unit 9 Boats')
  await submit()
  await supervisor.getByText('已提交审核').waitFor()

  await admin.getByRole('tab', { name: '教材审核' }).tap()
  await admin.locator('article', { hasText: '修改教材' }).getByRole('button', { name: '通过' }).tap()
  await admin.getByText('已通过并同步').waitFor()
  const { list } = await apiAs('parent', server).get<TemplateListAnswer>('/teaching-material-templates')
  const { note, levels } = list.find(({ text }) => text === 'Palm Tree English')!
  expect([note, levels[0]]).toMatchObject(['主管写的说明', { name: 'Starter' }])
  expect(toRecord(levels[0]).units).toContain('Unit 9 Boats')

  // The supervisor hasn't seen what has come of it.
  await supervisor.getByRole('button', { name: '删除', exact: true }).tap()
  await supervisor.getByRole('dialog').getByRole('button', { name: '提交审核' }).tap()
  await supervisor.getByText('刚刚修改了这里的内容').waitFor()
})
