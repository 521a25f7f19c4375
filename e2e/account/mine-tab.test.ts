import { changeAccount } from '../support/arrange'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { apiAs, frontPage, openPhone, startOwnServer, switchAccount, type Account } from '../support/harness'

const MINE = '/#/pages/mine/mine'
const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })

const PANELS = {
  orders: ['我的订单', 'My Orders'],
  hub: ['管理员服务', 'Admin Services'],
  data: ['数据管理', 'Data Admin'],
  materials: ['教材管理', 'Materials'],
  schools: ['我的机构', 'My Schools'],
  sport: ['体能客服', 'Sport support'],
  signIn: ['登录后管理订单与资料', 'Sign in to manage orders & profile'],
}

const SEEN_BY: [Account | null, (keyof typeof PANELS)[]][] = [
  [null, ['signIn']],
  ['parent', ['orders']],
  ['agent', ['orders']],
  ['merchant', ['orders', 'schools', 'sport']],
  ['sportSupervisor', ['orders', 'data']],
  ['supervisor', ['orders', 'data', 'materials']],
  ['admin', ['orders', 'hub', 'data', 'materials']],
]

test.for(['zh-CN', 'en-US'])('each role has its own panels in %s', { timeout: 120_000 }, async locale => {
  const server = await startOwnServer()
  changeAccount(server, demoAccounts.merchant.id, { isSportCsAgent: true })
  const page = await openPhone({ server, locale, path: MINE })
  for (const [account, expected] of SEEN_BY) {
    if (account) await switchAccount(page, account, MINE)
    const text = await frontPage(page).locator('main').innerText()
    const seen = Object.entries(PANELS).filter(([, titles]) => text.includes(titles[locale === 'en-US' ? 1 : 0]!))
    expect([account, seen.map(([name]) => name)]).toEqual([account, expected])
    if (account === 'merchant') await button(page, '✎').first().waitFor()
  }
})

test('the counts follow the server, and the settings change the language', async () => {
  const server = await startOwnServer()
  const favorites = [101, 102].map(id => ({ type: 'institution', id, favoritedAt: Date.now() }))
  const nothingElse = {
    history: [],
    removedFavorites: [],
    removedHistory: [],
    clearHistory: false,
    historyClearedAt: 0,
  }
  await apiAs('parent', server).post('/user/content-records/sync', { favorites, ...nothingElse })
  const page = await openPhone({ as: 'parent', server, path: MINE })
  await frontPage(page)
    .getByText(/已收藏 \d+ 条/)
    .waitFor()
  // This phone has never seen the orders and travelers that stand on the server.
  await button(page, /^待付款\s*2$/).waitFor()
  await frontPage(page)
    .getByText(/共 \d 位出行人/)
    .waitFor()
  await button(page, '设置').tap()
  await button(page, '网络节点').tap()
  await page.getByText('国内：大陆专线').tap()
  await button(page, '网络节点 国内：大陆专线').waitFor()
  await button(page, '语言设置').tap()
  await page.getByRole('dialog').getByText('English').tap()
  await button(page, 'About Tarnwell').tap()
  await page.route('**/app/update*', route => route.abort())
  await button(page, 'Check for updates').tap()
  await button(page, 'Update check failed').waitFor()
})
