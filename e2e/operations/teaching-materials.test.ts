import { expect, test } from 'vitest'
import { followLink, frontPage, openPhone, setOnline, startOwnServer, switchAccount } from '../support/harness'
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
