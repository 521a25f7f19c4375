/*
 * Takes one comparison from two schools to three, down to two and up to three again. The first
 * third school comes from the search and the second from the wish list, so the steps must run in
 * this order.
 */
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { frontPage, openPhone, reopenApp } from '../support/harness'
import { storeWishList } from '../support/wish-list'

const school = (productId: number, title: string) => ({ type: 'institution', productId, title })

test('two schools are compared, and a third joins by search or from the wish list', async () => {
  const page = await openPhone({ as: 'agent' })
  const flat = { type: 'hub', productId: 521, category: 'stay', sub: 'whole-rent', title: '三房' }
  await storeWishList(page, demoAccounts.agent.id, [school(101, '双棕'), school(102, '启明'), flat])
  await reopenApp(page, '/#/pages/enrollment-cart/enrollment-cart')
  const front = frontPage(page)
  const button = (name: string | RegExp) => front.getByRole('button', { name, exact: true })
  const sheet = front.getByRole('dialog')
  const row = (label: string) => front.locator('.facts', { hasText: label })

  await button('对比').click()
  for (const name of ['双棕', '启明']) await sheet.getByRole('heading', { name }).click()
  await button('开始对比').click()
  await front.getByText('语言机构 (2/3对比)').waitFor()
  await row('师资人数')
    .getByText(/👑 \d+ 位老师/)
    .waitFor()

  await button('添加对比').click()
  // A school already in the comparison stays listed, but its button is disabled.
  await sheet.getByRole('button', { name: /双棕.*已在对比中/, disabled: true }).waitFor()
  await sheet.getByRole('searchbox').fill('HORNBILL')
  await sheet.getByRole('button', { name: /添加$/ }).click()
  await front.getByText('语言机构 (3/3对比)').waitFor()
  // Counts the unit once per school. While the row has no text or no match the result is
  // undefined, and the poll goes on.
  await expect.poll(async () => (await row('师资人数').textContent())?.match(/位老师/g)?.length).toBe(3)

  await button(/移出对比 启明/).click()
  await page.locator('.dialog').getByRole('button', { name: '确定' }).click()
  // Seen before the switch is used, so that its later absence is the work of the switch. The names
  // differ, and their row stays.
  await row('平台推荐').waitFor()
  await front.getByRole('switch', { name: '隐藏相同项' }).click()
  await row('平台推荐').waitFor({ state: 'detached' })
  await row('机构名称').waitFor()

  await button('添加对比').click()
  await button('从清单里选 ›').click()
  await sheet.getByRole('checkbox', { name: '双棕', checked: true }).waitFor()
  // The flat is left out as another type, while 启明 is still offered after leaving the comparison.
  expect(await sheet.getByRole('heading', { level: 3 }).allTextContents()).toEqual(['双棕', '启明'])
  // What came from the search stays, though it has no line to tick.
  await sheet.getByText('已选 2 / 3').waitFor()
  await sheet.getByRole('heading', { name: '启明' }).click()
  await button('开始对比').click()
  await front.getByText('语言机构 (3/3对比)').waitFor()
})
