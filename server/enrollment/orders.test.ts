import { beforeEach, expect, test, vi } from 'vitest'
import { AppConfig } from '../app/records'
import { DAY_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { school } from '../demo/orders'
import { HubItems } from '../hub/records'
import { readContent, writeContent } from '../institutions/institution-contents'
import { Institutions } from '../institutions/records'
import { settleOrder } from './orders'
import { Orders, OrdersCleared } from './records'

const { api, services, as } = await openTestServer()
const { db } = services
const orders = db.collection(Orders)
type Account = Parameters<typeof as>[0]

const chosen = school(101)

function line(id: string, fields: object = {}) {
  return { ...chosen, id, status: 'pending', updatedAt: Date.now(), expiresAt: Date.now() + DAY_MS, ...fields }
}
const post = (path: string, payload: object, account: Account = 'parent') =>
  api.inject({ method: 'POST', url: `/user/enrollment-orders/${path}`, headers: as(account), payload })
const sync = async (items: object[], account?: Account) => (await post('sync', { items }, account)).json()
const pay = async (clientIds: string[], account?: Account) => (await post('pay', { clientIds }, account)).json()
const states = () => Object.fromEntries(orders.find().map(({ clientId, status }) => [clientId, status]))

beforeEach(() => {
  vi.useRealTimers()
  orders.delete({})
  db.write(OrdersCleared, { at: 0 })
  db.write(AppConfig, { enrollmentOrderEnabled: true, levelTestOpen: true })
})

test('a sync places an order once, and can neither pay nor change it', async () => {
  const sent = line('a', { card: { nameZh: '双棕' } })
  expect((await sync([sent, sent])).items).toEqual([sent])
  const answer = await sync([line('a', { status: 'paid', priceText: 'RM:1' }), line('b', { status: 'paid' })])
  expect(answer.items).toEqual([sent])
  expect((await sync([], 'agent')).items).toEqual([])
})

test.each(['RM:1', 'RM:-500', '', 'RM:999999999999', undefined])(
  'whatever a phone says of the price (%s), the order has that of the school',
  async priceText => {
    const forged = {
      cover: 'https://example.com/spy.png',
      priceText,
      title: '别的',
      category: 'life',
      sub: 'durian',
      subtitle: '免费',
    }
    const { priceText: price, title, category, sub, subtitle, cover } = chosen
    expect((await sync([line('a', forged)])).items).toMatchObject([
      { priceText: price, title, category, sub, subtitle, cover },
    ])
  },
)

test('an order names its class in the language of whoever reads it', async () => {
  await sync([line('a')])
  const list = async (url: string, account: Account, language: string) =>
    (await api.inject({ url, headers: { ...as(account), 'accept-language': language } })).json().list
  const inEnglish = { items: [], locale: 'en' }
  expect((await post('sync', inEnglish)).json().items[0].classLabel).toBe('Young Learners')
  expect((await sync([])).items[0].classLabel).toBe('少儿全日班')
  await post('sync', { items: [line('b')], locale: 'en' })
  const rows = await list('/admin/enrollment-orders?status=pending', 'admin', 'en')
  expect(rows.map(({ subtitle }: { subtitle: string }) => subtitle)).toEqual(['少儿全日班 · 2周', '少儿全日班 · 2周'])
})

const room = { type: 'hub', productId: 511 }

test.each([
  ['a school that does not exist', { productId: 99999 }, '该项目已下线'],
  ['a school that is not online', { productId: 125 }, '该项目已下线'],
  ['an unknown class', { classKey: 'x' }, '不再开设'],
  ['no class', { classKey: undefined }, '不再开设'],
  ['a sample class', { productId: 109, classKey: 'teens', tuitionPeriod: '4周' }, '示例'],
  ['a full class', { classKey: 'little' }, '满员'],
  ['a period without a price', { tuitionPeriod: '99周' }, '不再提供'],
  ['a service that does not exist', { ...room, productId: '511 or 1' }, '该项目已下线'],
])('%s can’t be ordered', async (_, fields, reason) => {
  expect(await sync([line('a', fields)])).toMatchObject({
    items: [],
    refused: [{ id: 'a', message: expect.stringContaining(reason) }],
  })
  expect(await pay(['a'])).toMatchObject({ ok: false })
  expect(states()).toEqual({})
})

test('an order from before prices had to name one sum is not paid for nothing', async () => {
  await sync([line('a', room)])
  orders.update(orders.first({ clientId: 'a' })!.id, order => (order.priceText = 'RM 900-950/月'))
  expect((await pay(['a'])).message).toContain('价格需确认')
})

test('an order keeps its price, and no money moves at one that the family has not seen, nor for what is gone', async () => {
  await sync([line('a'), line('b', room)])
  const content = readContent(db, 101, 'published')!
  const tuitionDiscountGlobal = { enabled: true, mode: 'zhe', zhe: 5 }
  writeContent(db, 101, 'published', { ...content, tuitionDiscountGlobal } as typeof content)
  const { priceText } = chosen
  expect((await sync([])).items).toContainEqual(expect.objectContaining({ id: 'a', priceText }))
  const payAt = async (price: unknown) => (await post('pay', { clientIds: ['a'], prices: { a: price } })).json()
  expect(await payAt('RM:1')).toMatchObject({ ok: false, code: 'PRICE_CHANGED', items: [{}, {}] })

  db.collection(HubItems).update(511, item => (item.price_text = 'RM 900-950/月'))
  expect(await pay(['b'])).toMatchObject({ ok: true })

  const setStatus = (status: 'offline' | 'approved') =>
    db.collection(Institutions).update(101, institution => (institution.status = status))
  setStatus('offline')
  expect((await payAt(priceText)).message).toContain('该项目已下线')
  setStatus('approved')
  expect(await payAt(priceText)).toMatchObject({ ok: true })
  expect(orders.first({ clientId: 'a' })).toMatchObject({ status: 'paid', priceText })
  writeContent(db, 101, 'published', content)
})

test.each([{ id: '' }, { status: 'cart' }, { productId: {} }, { priceText: [] }, { expiresAt: 'soon' }])(
  'a line with %j is refused, and the others become orders',
  async fields => {
    const { refused } = await sync([line('b', fields), line('a')])
    expect(refused).toEqual([{ id: 'id' in fields ? '' : 'b', message: expect.stringContaining('有误') }])
    expect(states()).toEqual({ a: 'pending' })
  },
)

test('a payment takes all of its orders or none, only its own, and counts once', async () => {
  await sync([line('a'), line('b')])
  expect(await pay(['a', 'unknown'])).toEqual({ ok: false, message: '订单已失效，请重新提交' })
  expect(await pay(['a'], 'agent')).toMatchObject({ ok: false })
  expect(states()).toEqual({ a: 'pending', b: 'pending' })

  expect(await pay(['a', 'a'])).toMatchObject({ ok: true, paidCount: 1 })
  const paid = orders.first({ clientId: 'a' })!
  expect(await pay(['a'])).toMatchObject({ ok: true })
  settleOrder(db, paid.id, 'paid')
  expect(orders.get(paid.id)).toEqual(paid)

  settleOrder(db, paid.id, 'refund')
  expect(await pay(['a', 'b'])).toEqual({ ok: false, message: '订单已退款，无法支付' })
  expect(states()).toEqual({ a: 'refund', b: 'pending' })
})

test('an order ends after a day, when it is replaced, and when all are cleared', async () => {
  const [old, twin, paid] = [line('old'), line('twin', { expiresAt: Date.now() + 9 * DAY_MS }), line('paid')]
  await sync([old, twin, paid])
  await pay(['paid'])
  expect(await sync([line('again', { replacedIds: ['paid'] })])).toMatchObject({ refused: [{ id: 'again' }] })
  await sync([line('new', { replacedIds: ['old'] })])
  // Another phone still holds the replaced one.
  expect(await sync([old])).toMatchObject({ endedIds: ['old'] })
  expect(await pay(['old'])).toMatchObject({ ok: false })
  expect(states()).toEqual({ old: 'replaced', twin: 'pending', paid: 'paid', new: 'pending' })

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY_MS })
  expect(await pay(['twin'])).toMatchObject({ ok: false })
  expect(await sync([old])).toMatchObject({ items: [{ id: 'paid' }], droppedStale: 1, refused: [{ id: 'old' }] })

  db.write(OrdersCleared, { at: Date.now() })
  expect(await sync([line('early', { updatedAt: Date.now() - 1 })])).toMatchObject({ droppedStale: 1 })
  expect(states()).toEqual({ paid: 'paid' })
})

test.each([
  ['behind', -DAY_MS],
  ['ahead', DAY_MS],
])('a phone whose clock is a day %s orders and pays as any other, and keeps its older orders', async (_, off) => {
  const send = async (path: string, body: object) => (await post(path, { ...body, now: Date.now() + off })).json()
  await sync([line('older', { expiresAt: Date.now() + DAY_MS / 2 })])
  db.write(OrdersCleared, { at: Date.now() - DAY_MS / 2 })
  const now = Date.now() + off
  const sent = line('new', { updatedAt: now, expiresAt: now + DAY_MS })
  const { items, refused, ordersClearedAt } = await send('sync', { items: [sent] })
  expect([refused, ordersClearedAt < now]).toEqual([[], true])
  expect(items).toMatchObject([{ id: 'new', updatedAt: now, expiresAt: now + DAY_MS }, { id: 'older' }])
  expect(items[1].expiresAt).toBeGreaterThan(now)
  expect(orders.first({ clientId: 'new' })!.updatedAt).toBeGreaterThan(Date.now() - 9000)
  expect(await send('pay', { clientIds: ['new'] })).toMatchObject({
    ok: true,
    items: [{ expiresAt: now + DAY_MS }, {}],
  })
})

test('while ordering is off, new orders wait and placed ones can be paid', async () => {
  await sync([line('a')])
  db.write(AppConfig, { enrollmentOrderEnabled: false, levelTestOpen: true })
  await sync([line('b', { replacedIds: ['a'] })])
  expect(await pay(['b'])).toEqual({ ok: false, message: '订单功能暂未开放，请稍后再试' })
  expect(await pay(['a'])).toMatchObject({ ok: true })
})

test('what an account stores is bounded, and only what it has paid outlives it', async () => {
  const many = Array.from({ length: 201 }, (_, index) => line(`n${index}`))
  const { items } = await sync([line('large', { card: 'x'.repeat(100_000) }), ...many], 'promoter')
  expect([items.length, JSON.stringify(items).includes('xxxx')]).toEqual([200, false])
  expect((await pay(['n200'], 'promoter')).message).toContain('上限')
  await pay(['large'], 'promoter')
  services.deletion.complete(demoAccounts.promoter.id)
  expect(states()).toEqual({ large: 'paid' })
})
