/*
 * Stores four wish-list lines for the agent account, reopens the app on the enrollment cart and
 * takes them through one long chain: adding up, filling in a missing choice, deleting, comparing.
 * The steps share ticks, tab and lines, so each relies on what the one before has left.
 */
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { frontPage, openPhone, reopenApp } from '../support/harness'
import { storeWishList } from '../support/wish-list'

const school = (productId: number, title: string, priceText = '') => {
  // An empty priceText makes choice the empty string, and spreading that adds no fields: 小犀鸟 ends
  // up without a class or price.
  const choice = priceText && { classKey: 'gone', classLabel: '旧班级', tuitionPeriod: '4周', priceText }
  return { type: 'institution', productId, title, ...choice }
}
const flat = {
  type: 'hub',
  productId: 521,
  category: 'stay',
  sub: 'whole-rent',
  title: '三房',
  priceText: 'RM 6,500/月',
}

test('lines are added up, completed, compared and deleted', async () => {
  const page = await openPhone({ as: 'agent' })
  const lines = [school(101, '双棕', 'RM:2950.5'), school(102, '启明', 'USD:900'), school(104, '小犀鸟'), flat]
  await storeWishList(page, demoAccounts.agent.id, lines)
  await reopenApp(page, '/#/pages/enrollment-cart/enrollment-cart')
  const front = frontPage(page)
  const button = (name: string | RegExp) => front.getByRole('button', { name, exact: true })
  const tick = (name: string) => front.getByRole('checkbox', { name }).click()
  const tickInSheet = (name: string) => front.getByRole('dialog').getByRole('heading', { name }).click()

  await tick('双棕')
  await tick('三房')
  // 2950.5 + 6500 = 9450.5. Once the USD line is ticked too, the button shows the number of lines
  // instead of a sum.
  await button('提交付款 RM 9450.5').waitFor()
  await tick('启明')
  await button('提交付款(3)').waitFor()
  await front.getByRole('tab', { name: '英语' }).click()
  await button('提交付款(2)').waitFor()

  // Within 英语 this ticks the three schools, among them 小犀鸟, whose missing class holds up the
  // payment.
  await tick('全选')
  await button('提交付款(3)').click()
  await page.getByText('请先完善「小犀鸟」').waitFor()
  await button(/^保存 RM/).click()
  await page.getByText('已更新选项').waitFor()
  await expect.poll(() => front.getByRole('button', { name: '请选择班级与学费' }).count()).toBe(0)

  await front.getByRole('tab', { name: '全部' }).click()
  await button('管理').click()
  await tick('启明')
  await button('删除').click()
  await page.locator('.dialog').getByRole('button', { name: '确定' }).click()
  await front.getByText('共 3 条').waitFor()

  await button('对比').click()
  // An institution and a hub line are of different types, hence the refusal.
  await tickInSheet('双棕')
  await tickInSheet('三房')
  await page.getByText('只能对比同类项目').waitFor()
  await tickInSheet('小犀鸟')
  await button('开始对比').click()
  await expect.poll(() => page.url()).toContain('favorites-compare')
})
