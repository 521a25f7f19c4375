import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { apiAs, followLink, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { approveChanges, OWN_SCHOOL } from '../support/school-changes'

const EDITOR = '/subPkgAdmin/institution-edit/institution-edit'

const nameBox = (page: Page) => frontPage(page).getByPlaceholder('中文名称')
const button = (page: Page, name: string) => frontPage(page).getByRole('button', { name })
const confirm = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).tap()
const toast = (page: Page, hasText: string) => page.locator('.toast', { hasText }).waitFor()

test('a school saves a new name, submits it, finds the form locked, and withdraws', async () => {
  const server = await startOwnServer()
  await approveChanges(server)
  const stored = () => apiAs('merchant', server).get<InstitutionEditAnswer>(`/merchant/institutions/${OWN_SCHOOL}`)
  const { draft: before } = await stored()
  const link = `${EDITOR}?id=${OWN_SCHOOL}`
  const page = await openPhone({ as: 'merchant', server, path: `/#${link}` })

  await frontPage(page).getByRole('tab', { name: '常规编辑' }).tap()
  await nameBox(page).fill('启明国际语言中心')
  // Not saved yet, and the app is started anew.
  await reopenApp(page, `/#${link}`)
  await button(page, '恢复修改').tap()
  await button(page, '保存草稿').tap()
  await toast(page, '草稿已保存')
  expect((await stored()).draft).toMatchObject({ nameZh: '启明国际语言中心', name: before!.name })

  await button(page, '提交更新审核').tap()
  await confirm(page, '确认提交')
  await page.waitForURL(/#\/pages\/index\/index/)
  expect((await stored()).item?.pending?._auditSubmit).toMatchObject({ note: expect.stringContaining('首页展示') })

  await followLink(page, link)
  await frontPage(page).getByText('还可撤回，约剩 15 分钟').waitFor()
  expect([await nameBox(page).isDisabled(), await button(page, '保存草稿').isDisabled()]).toEqual([true, true])
  await button(page, '撤回审核').tap()
  await confirm(page, '确认撤回')
  await toast(page, '已撤回审核')
  expect([await nameBox(page).isDisabled(), await nameBox(page).inputValue()]).toEqual([false, '启明国际语言中心'])
})

test('an administrator leaves at once, finds the change saved, and publishes it to the home tab', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server })
  const englishName = frontPage(page).getByPlaceholder('语言机构英文名称')
  async function openEnglishName() {
    await followLink(page, `${EDITOR}?id=101&admin=1`)
    await frontPage(page).locator('.field', { hasText: '机构名称' }).getByRole('tab', { name: '英文' }).tap()
  }
  await frontPage(page).getByText('Twin Palms Language Centre').first().waitFor()

  await openEnglishName()
  await englishName.fill('Twin Palms Academy')
  await page.goBack()
  await frontPage(page).getByText('Twin Palms Language Centre').first().waitFor()

  await openEnglishName()
  await expect.poll(() => englishName.inputValue()).toBe('Twin Palms Academy')
  await button(page, '更新发布').tap()
  await confirm(page, '确认发布')
  await toast(page, '已发布')
  await page.goBack()
  await page.waitForURL(/#\/pages\/index\/index/)
  await frontPage(page).getByText('Twin Palms Academy').first().waitFor()
})
