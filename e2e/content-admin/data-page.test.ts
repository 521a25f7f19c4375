import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { HubItem } from '@/model/hub/hub-items'
import { demoAccounts } from '../../server/demo/accounts'
import { apiAs, followLink, frontPage, openPhone, startOwnServer } from '../support/harness'
import { submitChanges } from '../support/school-changes'

const DATA_PAGE = '/subPkgAdmin/admin/admin'

const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
const dialog = (page: Page) => page.locator('.layer:not(.layer-leave-active) > .dialog').last()

test('a school is created, bound, taken offline, deleted and restored, and the home list follows', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server })
  const front = frontPage(page)
  const card = front.locator('.content-card', { hasText: 'Coral Bay' })
  const onHome = page.locator('[id^=home-inst-]', { hasText: /Coral Bay|珊瑚湾学堂/ })
  async function press(name: string, done: string): Promise<void> {
    await button(card, name).tap()
    await button(dialog(page), '确定').tap()
    await page.locator('.toast', { hasText: done }).waitFor()
  }

  await front.getByRole('searchbox').fill('Coral Bay')
  await followLink(page, DATA_PAGE)
  await button(front, '＋创建').tap()
  await button(page, '确认创建').tap()
  await page.getByText('请至少填写中文或英文名称').waitFor()
  await page.getByLabel('机构英文名').fill('Coral Bay')
  await button(page, '确认创建').tap()
  await page.waitForURL(/institution-edit/)
  const id = /id=(\d+)/.exec(page.url())![1]
  const admin = apiAs('admin', server)
  const { draft } = await admin.get<{ draft: object }>('/admin/institutions/101')
  await admin.post(`/admin/institutions/${id}/publish`, {
    content: { ...draft, name: 'Coral Bay', nameZh: '珊瑚湾学堂' },
  })
  await page.goBack()
  await front.getByRole('searchbox').fill('coral')
  await card.getByText('已上线').waitFor()

  await card.getByText('点击绑定').tap()
  await page.getByPlaceholder('填写语言机构 UID').fill(String(demoAccounts.parent.id))
  await button(dialog(page), '确认').tap()
  await page.getByText('该用户还不是语言机构').waitFor()
  await page.getByPlaceholder('填写语言机构 UID').fill(String(demoAccounts.merchant.id))
  await button(dialog(page), '确认').tap()
  await card.getByText(`语言机构 ${demoAccounts.merchant.id}`).waitFor()
  await onHome.waitFor({ state: 'attached' })

  await press('下架', '已下架')
  await onHome.waitFor({ state: 'detached' })
  await press('删除', '已删除')
  await front.getByText('未找到匹配的语言机构').waitFor()
  await button(front, /已删除$/).tap()
  await expect.poll(() => card.locator('.acts button').allInnerTexts()).toEqual(['恢复'])
  await press('恢复', '已恢复')
  await button(front, /全部$/).tap()
  await press('上线', '已上线')
  await onHome.waitFor({ state: 'attached' })
})

test('what was sent anew since the list was loaded is shown before it can be approved', async () => {
  const server = await startOwnServer()
  const supervisor = apiAs('supervisor', server)
  const { list } = await supervisor.get<{ list: HubItem[] }>('/admin/hub/items?module=english&sub=intl-school')
  const item = { ...list.find(({ status }) => status === 'online')!, revision: undefined }
  const submitService = (title: string) => supervisor.put(`/admin/hub/items/${item.id}`, { ...item, title })
  await submitChanges(server, { intro: '改一' }, '')
  await submitService('改一')
  const page = await openPhone({ as: 'admin', server, path: `/#${DATA_PAGE}` })
  const front = frontPage(page)

  async function approveTwice(name: string, refusal: string, submitAnew: () => Promise<unknown>): Promise<void> {
    await button(front, /待审核$/).tap()
    const approve = button(front.locator('.content-card', { hasText: name }), '通过')
    await approve.waitFor()
    await submitAnew()
    for (const answer of [refusal, '已通过']) {
      await approve.tap()
      if (name === 'Qiming') await button(dialog(page), '确定').tap()
      await page.locator('.toast', { hasText: answer }).waitFor()
    }
  }
  await approveTwice('Qiming', '机构已重新提交', () => submitChanges(server, { intro: '改二' }, ''))
  await front.getByRole('tab', { name: '国际学校' }).tap()
  await approveTwice(item.title, '内容已重新提交', () => submitService('改二'))
})

test('a sport supervisor sees only sport, can only edit, and tries again what could not be loaded', async () => {
  const page = await openPhone({ as: 'sportSupervisor', path: `/#${DATA_PAGE}?nav=institution` })
  const front = frontPage(page)
  await front.locator('.content-card').first().waitFor()
  expect(await front.getByRole('tab').allInnerTexts()).toEqual(['运动', '体适能', '1对1私教'])
  expect(await front.locator('.tile').count()).toBe(2)
  expect(new Set(await front.locator('.acts button').allInnerTexts())).toEqual(new Set(['编辑提交']))

  await page.route('**/admin/hub/items?**', route => route.abort(), { times: 1 })
  await front.getByRole('tab', { name: '1对1私教' }).tap()
  await button(front, '再试一次').tap()
  await front.locator('.content-card').first().waitFor()
})
