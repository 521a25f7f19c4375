import { takeServiceOffline } from '../support/arrange'
import { expect, test } from 'vitest'
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { HUB_SUB_MODULES } from '@/model/hub/hub-tables'
import { apiAs, followLink, frontPage, openPhone, startOwnServer } from '../support/harness'
import { listen } from '../support/voices'

const PAGE = '/subPkg/hub-detail/hub-detail'
const SLOW = { timeout: 15_000 }

test('a service of each kind opens in both languages', async () => {
  const page = await openPhone()
  const front = frontPage(page)
  for (const { module, sub } of Object.values(HUB_SUB_MODULES).map(kind => kind!)) {
    const { list } = await apiAs('parent').get<HubListAnswer>(`/hub/public?module=${module}&sub=${sub}`)
    const { id, title, title_en } = list[0]!
    // Without a kind in the address the record decides the layout.
    await followLink(page, `${PAGE}?id=${id}`)
    await front.getByRole('heading', { name: title, exact: true }).waitFor()
    await front.getByText(sub === 'swim' ? '星期一' : '价格', { exact: true }).waitFor()
    await front.getByText('登录后可发表评价').waitFor()
    await front.getByRole('button', { name: '中/英' }).click()
    await front.getByRole('heading', { name: title_en, exact: true }).waitFor()
    await front.getByRole('button', { name: 'EN/CN' }).click()
    await front.getByRole('heading', { name: title, exact: true }).waitFor()
  }
  await front.getByRole('button', { name: '收藏' }).click()
  await page.getByText('请先登录后收藏').waitFor()
  await page.waitForURL(/login/)
})

test('on a sport class a parent hears a review, puts it on the wish list and opens its chat', async () => {
  const page = await openPhone({ as: 'parent', server: await startOwnServer(), path: `/#${PAGE}?id=531&sub=swim` })
  const front = frontPage(page)
  const button = (name: string) => front.getByRole('button', { name, exact: true })
  const sounding = await listen(page)
  await front.getByText('查看全部 7 条评价').waitFor()
  expect(await front.locator('.reviews article').count()).toBe(5)

  await button('评价 7').click()
  const sheet = page.getByRole('dialog', { name: '评价 (7)' })
  await sheet.getByRole('button', { name: '语音' }).click()
  await expect.poll(sounding, SLOW).toBe(1)
  await sheet.getByRole('button', { name: '关闭' }).click()
  await expect.poll(sounding, { timeout: 2000 }).toBe(0)

  await button('对比').click()
  await page.getByText('请先加入清单').waitFor()
  await button('加入清单').click()
  await page.getByText('已加入清单').waitFor()
  await button('已在清单').click()
  await page.getByRole('dialog').locator('.record', { hasText: '899' }).click()
  await button('提交付款 RM 899').waitFor()
  await page.goBack()

  await button('客服').click()
  await front.getByRole('textbox').fill('周六有课吗')
  await front.getByRole('textbox').press('Enter')
  await front.locator('.bubble', { hasText: '周六有课吗' }).waitFor()
  await front.getByRole('heading', { name: '小海豚体适能' }).first().waitFor()
})

test('a reload that fails keeps the service, and one that finds it gone says so', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, path: `/#${PAGE}?id=521` })
  const front = frontPage(page)
  const title = front.getByRole('heading', { name: '双塔景观三房，拎包入住' })
  await title.waitFor()

  /** The page loads anew when it is shown again on a later day. */
  async function comeBackAfter(days: number): Promise<void> {
    await page.clock.setSystemTime(Date.now() + days * 25 * 3_600_000)
    await followLink(page, '/subPkgExtra/about-app/about-app')
    await title.waitFor({ state: 'detached' })
    await page.goBack()
  }
  await comeBackAfter(0)
  await title.waitFor()

  await page.route('**/hub/public/521', route => route.abort(), { times: 1 })
  const failed = page.waitForEvent('requestfailed', request => request.url().endsWith('/hub/public/521'))
  await comeBackAfter(1)
  await failed
  await title.waitFor()

  takeServiceOffline(server, 521)
  await comeBackAfter(2)
  await front.getByText('内容不存在或未上线').waitFor()
  expect(await front.locator('.foot').count()).toBe(0)
})
