import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAY_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { demoOrder, school } from '../demo/orders'
import { settleOrder } from '../enrollment/orders'
import { Orders } from '../enrollment/records'
import { Reviews } from '../reviews/records'
import { yuanPerRinggit } from '../travel/exchange-rate'
import { AffiliateAgents, AffiliateAttributions, AffiliateSettings, Commissions, Withdrawals } from './records'

const { api, services, as } = await openTestServer()
const { db } = services
const agents = db.collection(AffiliateAgents)
const initialSettings = db.read(AffiliateSettings)
type Account = keyof typeof demoAccounts

async function call(account: Account, method: 'GET' | 'POST' | 'PUT' | 'DELETE', url: string, payload: object = {}) {
  return (await api.inject({ method, url, headers: as(account), ...(method !== 'GET' && { payload }) })).json()
}
const admin = (url: string, payload?: object) => call('admin', 'POST', `/admin/${url}`, payload)
const own = (what: string) => call('promoter', 'GET', `/user/affiliate/${what}`)
const withdraw = (fields = {}) => call('promoter', 'POST', '/user/affiliate/withdrawals', fields)
const bind = (agentCode: string) => call('parent', 'POST', '/user/affiliate/bind', { agentCode, source: 'scan' })
const configure = (changes: object) =>
  call('admin', 'PUT', '/admin/affiliate-commission', { ...initialSettings, ...changes })
const skipDays = (days: number) => vi.useFakeTimers({ now: Date.now() + days * DAY_MS, toFake: ['Date'] })

async function sell(priceText: string) {
  const product = { type: 'institution', productId: 101, title: '学校', priceText }
  const { id } = db.collection(Orders).insert(demoOrder(demoAccounts.parent.id, product, 'pending', 0))
  return { id, ...(await admin(`enrollment-orders/${id}/mark-paid`)).commission }
}

beforeEach(() => {
  db.collection(Commissions).delete({})
  db.collection(Withdrawals).delete({})
  db.collection(AffiliateAttributions).delete({})
  db.write(AffiliateSettings, initialSettings)
})
afterEach(() => vi.useRealTimers())

test.each([
  ['a master alone', 'TW8K26', {}, 'RM:2,950', [236]],
  ['half a cent rounds up', 'TW8K26', { categoryRates: [{ key: 'institution', ratePercent: 8.1 }] }, 'RM:105', [8.51]],
  ['a split loses no cent', 'SZ5M73', {}, 'RM:100.25', [6.02, 2]],
  ['no hierarchy', 'SZ5M73', { hierarchyEnabled: false }, 'RM:100', [8]],
  ['the cap is in yuan', 'TW8K26', { maxCommissionPerOrder: 47 * yuanPerRinggit(db) }, 'USD:1,000', [10]],
  ['no price', 'TW8K26', {}, '面议', undefined],
  ['as an earlier version charged it', 'TW8K26', {}, '原价RM 300 早鸟价 259', [24]],
  ['an absurd price', 'TW8K26', {}, 'RM:99999999999999999999', undefined],
])('%s', async (_, code, settings, price, amounts) => {
  await configure(settings)
  await bind(code)
  const { ledgers } = await sell(price)
  expect(ledgers?.map((entry: { agentAmount: number }) => entry.agentAmount)).toEqual(amounts)
})

test('what only the family calls paid earns no commission and no student’s review until staff confirm it', async () => {
  await bind('TW8K26')
  const { id, clientId } = db.collection(Orders).first({ uid: demoAccounts.parent.id, productId: '105' })!
  expect(await call('parent', 'POST', '/user/enrollment-orders/pay', { clientIds: [clientId] })).toMatchObject({
    ok: true,
  })
  await call('parent', 'POST', '/institutions/public/105/reviews', { rating: 1, content: '很差' })
  const review = db.collection(Reviews).first({ uid: demoAccounts.parent.id, institutionId: 105 })
  expect([db.collection(Commissions).count(), review?.isStudentReview]).toEqual([0, false])
  // Staff have confirmed another sum than the one that would be booked.
  expect((await admin(`enrollment-orders/${id}/mark-paid`, { seenPrice: 'RM:1' })).error).toBe('PRICE_CHANGED')
  expect((await admin(`enrollment-orders/${id}/mark-paid`)).commission.ledgers).toHaveLength(1)
})

test('who has paid before a promoter brought them earns that promoter nothing, unless staff book it by hand', async () => {
  const pay = () => {
    const product = { type: 'institution', productId: 101, title: '学校', priceText: 'RM:100' }
    const { id } = db.collection(Orders).insert(demoOrder(demoAccounts.parent.id, product, 'pending', 0))
    settleOrder(db, id, 'paid')
    return id
  }
  const confirm = async (id: number, isPaymentConfirmed?: boolean) =>
    (await admin(`enrollment-orders/${id}/mark-paid`, { isPaymentConfirmed })).commission
  const early = pay()
  skipDays(1)
  await bind('TW8K26')
  // The second time by a colleague, whose list still shows the payment as unconfirmed.
  for (let time = 0; time < 2; time++) expect((await confirm(early, false)).reason).toBe('no_attribution')
  expect((await confirm(early)).ledgers).toHaveLength(1)

  await admin(`enrollment-orders/${early}/mark-refund`)
  const late = pay()
  skipDays(92)
  expect((await bind('TW8K26')).result).toBe('bound')
  expect((await confirm(late)).ledgers).toHaveLength(1)
})

test('an order is booked once, also later, and a refund takes back its level and its protection', async () => {
  const { id, reason } = await sell('USD:1,500')
  expect(reason).toBe('no_attribution')
  await bind('TW8K26')
  const markPaid = () => admin(`enrollment-orders/${id}/mark-paid`)
  expect((await markPaid()).commission.ledgers).toMatchObject([{ currency: 'USD', agentAmount: 120 }])
  expect((await markPaid()).commission.reason).toBe('already_exists')
  // RM 7,050 are more than the ¥10,000 at which silver begins.
  expect((await own('commissions')).level).toMatchObject({ tier: { key: 'silver' } })
  const second = await sell('RM:100')
  expect(second.ledgers).toMatchObject([{ ratePercent: 9, agentAmount: 9 }])

  skipDays(91)
  expect(await bind('SZ5M73')).toMatchObject({ result: 'locked', attribution: { lockReason: 'repurchase_window' } })
  for (const each of [id, second.id]) await admin(`enrollment-orders/${each}/mark-refund`)
  expect((await markPaid()).error).toBe('ORDER_REFUNDED')
  expect(await own('commissions')).toMatchObject({ summary: { availableAmount: 0 }, level: { volume: 0 } })
  expect((await bind('SZ5M73')).result).toBe('bound')
})

test('a promoter reads in their own language what was sold', async () => {
  await bind('TW8K26')
  const order = demoOrder(demoAccounts.parent.id, school(101), 'pending', 0)
  await admin(`enrollment-orders/${db.collection(Orders).insert(order).id}/mark-paid`)
  const titleIn = async (locale: string) => (await own(`commissions?locale=${locale}`)).list[0].orderTitle
  expect([await titleIn('en'), await titleIn('zh-Hans')]).toEqual(['Twin Palms Language Centre', '双棕语言中心'])
})

test('withdrawals pay each observed commission once, one currency at a time', async () => {
  await bind('TW8K26')
  await sell('USD:100')
  await sell('RM:1,000')
  expect((await own('commissions')).summary).toMatchObject({
    pendingAmount: 80,
    otherPending: [{ currency: 'USD', amount: 8 }],
  })
  expect((await withdraw()).error).toBe('NO_BALANCE')
  skipDays(7)
  const answers = await Promise.all([withdraw(), withdraw(), withdraw()])
  expect(answers).toMatchObject([
    { withdrawal: { currency: 'RM', amount: 80 } },
    { withdrawal: { currency: 'USD', amount: 8 } },
    { error: 'NO_BALANCE' },
  ])
  const { id } = answers[0].withdrawal
  expect((await withdraw({ currency: 'RM' })).withdrawal, 'sent again').toMatchObject({ id })
  await admin(`affiliate-withdrawals/${id}/reject`, { reason: '' })
  expect((await admin(`affiliate-withdrawals/${id}/pay`)).error).toBe('STATUS_CHANGED')
  expect((await own('withdrawals')).balance).toEqual({ currency: 'RM', amount: 80 })
})

test('a refund leaves a withdrawal alone, whose money may be on its way, and is deducted from the next one', async () => {
  await configure({ observeDays: 0 })
  await bind('TW8K26')
  const [first, second] = [await sell('RM:1,000'), await sell('RM:500')]
  const { id } = (await withdraw()).withdrawal
  await admin(`enrollment-orders/${first.id}/mark-refund`)
  expect((await admin(`affiliate-withdrawals/${id}/pay`)).ok).toBe(true)
  for (const affected of [1, 0])
    expect(await admin(`enrollment-orders/${second.id}/mark-refund`)).toEqual({ voided: { affected } })
  expect(await own('withdrawals')).toMatchObject({ list: [{ status: 'paid', amount: 120 }], balance: { amount: 0 } })
  await sell('RM:1,600')
  expect((await withdraw()).withdrawal.amount).toBe(8)
})

test('the account of a promoter whose commissions are still observed can’t be deleted', async () => {
  await bind('TW8K26')
  await sell('RM:1,000')
  expect((await call('admin', 'DELETE', `/admin/users/${demoAccounts.promoter.id}`)).message).toContain('佣金')
})

test.each([
  [{ subAgentSharePercent: 60, masterAgentSharePercent: 30 }, '须等于 100%'],
  [{ subAgentSharePercent: 120, masterAgentSharePercent: -20 }, '小代理分成'],
  [{ bindWindowDays: 0 }, '绑定窗口'],
  [{ maxCommissionPerOrder: '5oo' }, '封顶'],
])('settings with %o are refused', async (changes, words) => {
  expect((await configure(changes)).message).toContain(words)
  expect(db.read(AffiliateSettings)).toEqual(initialSettings)
})

test('an applicant needs a real master, may try again after a rejection, and earns only while active', async () => {
  const apply = (parentAgentCode: string) =>
    call('agent', 'POST', '/user/affiliate/apply', { tier: 'sub', parentAgentCode })
  expect((await apply('SZ5M73')).error).toBe('MASTER_NOT_FOUND')
  const rejected = (await apply('TW8K26')).agent
  expect((await apply('TW8K26')).error).toBe('ALREADY_APPLIED')
  await admin(`affiliate-agents/${rejected.id}/reject`)
  const { id } = (await apply('TW8K26')).agent
  await bind((await admin(`affiliate-agents/${id}/approve`, { tier: 'sub' })).agent.agentCode)
  expect(JSON.stringify(await own('my-subs'))).not.toContain(demoAccounts.agent.phone)
  await admin(`affiliate-agents/${id}/disable`)
  expect((await sell('RM:100')).reason).toBe('agent_inactive')
  const attribution = async () => (await call('parent', 'GET', '/user/affiliate/attribution')).attribution
  expect(await attribution()).toMatchObject({ status: 'expired', effective: false, locked: false })
  db.write(AffiliateSettings, { ...initialSettings, allowPlatformDirectSub: false })
  agents.update(id, agent => (agent.parentAgentCode = ''))
  await admin(`affiliate-agents/${id}/enable`)
  expect(await attribution()).toMatchObject({ status: 'active', effective: true, locked: true })
  const sale = await sell('RM:100')
  db.collection(Commissions).update(sale.ledgers[0].id, entry => (entry.status = 'paid'))
  await admin(`affiliate-agents/${id}/disable`)

  expect((await bind('TW8K26')).result).toBe('bound')

  services.deletion.complete(demoAccounts.agent.id)
  expect(agents.get(id)).toBeUndefined()
  // Nobody is left from whose next withdrawal it could be deducted.
  await admin(`enrollment-orders/${sale.id}/mark-refund`)
  const entries = db.collection(Commissions).find({ agentId: id })
  expect(entries.map(({ status }) => status)).toEqual(['paid', 'voided'])
})
