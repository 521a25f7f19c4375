import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { findUnpaidOrder, loadEnrollmentItems, saveEnrollmentItems, submitDirectOrder } from './enrollment-list'
import { mergeServerEnrollmentOrders, payEnrollmentOrders, syncEnrollmentOrders } from './order-sync'

const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  getUserOwnerKey: () => signedIn.as,
  getCurrentUser: () => ({}),
}))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const line = (id: string, status: string, fields: object = {}) => {
  return { id, status, productId: 1, addedAt: 5, updatedAt: 5, ...fields }
}
const store = (...lines: object[]) => saveEnrollmentItems(lines, 'u1', { skipSync: true })
const states = (owner = 'u1') => loadEnrollmentItems(owner).map(({ id, status }) => `${id} ${status}`)
const calls = () => requests.map(({ path }) => path.split('/').at(-1))

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  signedIn.as = 'u1'
  for (const key of storage.keys()) storage.remove(key)
  setServer(() => ({}))
})

test.each([
  ['pending', 'refund', 'refund'],
  ['paid', 'pending', 'paid'],
  ['refund', 'paid', 'paid'],
])('an order that is %s here and %s on the server is %s', (here, there, result) => {
  store(line('own', 'pending'), line('wish', 'cart'), line('a', here))
  const expired = line('late', 'pending', { expiresAt: Date.now() })
  mergeServerEnrollmentOrders([line('a', there), expired, line('new', 'paid', { updatedAt: 9 })])
  expect(states()).toEqual(['wish cart', 'new paid', 'own pending', `a ${result}`])
})

test('changes give one sync of the orders alone, whose answer drops what has ended', async () => {
  setServer(() => ({ data: { ordersClearedAt: 5, endedIds: ['b', 'c'] } }))
  const lines = [
    line('wish', 'cart'),
    line('a', 'paid', { addedAt: 4, updatedAt: 4 }),
    line('b', 'pending'),
    line('c', 'paid'),
  ]
  saveEnrollmentItems(lines)
  await vi.advanceTimersByTimeAsync(300)
  saveEnrollmentItems(lines)
  await vi.advanceTimersByTimeAsync(5000)
  expect(requests).toMatchObject([{ data: { items: [{ id: 'a' }, { id: 'b' }, { id: 'c' }] } }])
  expect(states()).toEqual(['wish cart', 'c paid'])

  expect(await syncEnrollmentOrders()).toBeNull()
  setServer(noNetwork)
  await syncEnrollmentOrders('u1', { force: true })
  await syncEnrollmentOrders()
  expect(calls()).toEqual(['sync', 'sync'])
})

test('enrolling again takes the place of the wish, and of the unpaid order when it is told to', async () => {
  store(
    line('wish', 'cart'),
    line('a', 'pending', { replacedIds: ['z'] }),
    line('sibling', 'pending', { classKey: 'teens' }),
    line('b', 'paid'),
    line('c', 'cart', { productId: 2 }),
  )
  const draft = { type: 'institution', productId: '1' } as const
  const id = 'institution:1:pending:1000000'
  expect(findUnpaidOrder(draft)).toMatchObject({ id: 'a' })
  expect(await submitDirectOrder(draft)).toEqual({ ok: true, id })
  expect(states()).toEqual([`${id} pending`, 'a pending', 'sibling pending', 'b paid', 'c cart'])
  vi.setSystemTime(1_000_001)
  await submitDirectOrder(draft, 'u1', { replaces: true })
  expect(states()).toEqual(['institution:1:pending:1000001 pending', 'sibling pending', 'b paid', 'c cart'])
  expect(loadEnrollmentItems()[0]).toMatchObject({ replacedIds: [id, 'a', 'z'], expiresAt: 87_400_001 })
})

test('what the server takes no order for is back on the wish list, and the payment says why', async () => {
  store(line('a', 'pending'), line('b', 'pending', { productId: 2 }))
  setServer(() => ({ data: { items: [], refused: [{ id: 'a', message: '该班已满员' }] } }))
  expect(await payEnrollmentOrders(['a', 'b'])).toEqual({ ok: false, message: '该班已满员。已放回报名清单' })
  expect([calls(), states()]).toEqual([['sync'], ['institution:1:cart:1000000 cart', 'b pending']])
})

test('orders that cost something else now get their new prices, and nothing is paid', async () => {
  store(line('a', 'pending', { priceText: 'RM:6290' }))
  const items = [line('a', 'pending', { priceText: 'RM:7400' })]
  setServer(({ path }) => ({ data: path.endsWith('/pay') ? { ok: false, code: 'PRICE_CHANGED', items } : {} }))
  expect(await payEnrollmentOrders(['a'])).toMatchObject({ ok: false, priceChanged: true })
  expect(requests.at(-1)).toMatchObject({ data: { prices: { a: 'RM:6290' } } })
  expect(loadEnrollmentItems()).toMatchObject([{ status: 'pending', priceText: 'RM:7400' }])
})

test('a payment syncs first and pays only pending orders; a refused one changes nothing', async () => {
  store(line('wish', 'cart'), line('a', 'pending'), line('b', 'pending'))
  expect(await payEnrollmentOrders(['wish'])).toEqual({ ok: false, message: '请选择要支付的项目' })
  setServer(() => ({ status: 409, data: { message: '余额不足' } }))
  expect(await payEnrollmentOrders(['a'])).toEqual({ ok: false, message: '余额不足' })
  setServer(() => ({ data: { ok: true } }))
  expect(await payEnrollmentOrders(['a', 'wish'])).toEqual({ ok: true, count: 1 })
  expect([calls(), states()]).toEqual([
    ['sync', 'pay'],
    ['wish cart', 'a paid', 'b pending'],
  ])
})

test('an order whose payment went through without an answer is paid', async () => {
  store(line('a', 'pending'))
  let status = 'pending'
  setServer(request => {
    if (!request.path.endsWith('/pay')) return { data: { items: [line('a', status)] } }
    status = 'paid'
    return noNetwork()
  })
  expect(await payEnrollmentOrders(['a'])).toEqual({ ok: true, count: 1 })
  expect(states()).toEqual(['a paid'])
})

test('nothing is paid or taken over once another account is signed in', async () => {
  store(line('a', 'pending'))
  setServer(() => {
    signedIn.as = 'u2'
    return { data: { ok: true, items: [line('a', 'paid')] } }
  })
  expect(await payEnrollmentOrders(['a'])).toMatchObject({ ok: false })
  expect([calls(), states(), states('u2')]).toEqual([['sync'], ['a pending'], []])
})

test('an order whose time is over is back on the wish list once the server says that nobody has paid it', async () => {
  const ended = { expiresAt: Date.now() }
  store(line('child', 'pending', ended), line('sibling', 'pending', ended), line('b', 'pending', ended))
  setServer(noNetwork)
  await syncEnrollmentOrders()
  expect(states()).toEqual([])
  setServer(() => ({ data: { items: [line('b', 'paid')] } }))
  await syncEnrollmentOrders()
  const back = ['institution:1:cart:1000000 cart', 'institution:1:cart:1000001 cart']
  expect(states()).toEqual([...back, 'b paid'])

  // Another phone has ordered one of them again.
  mergeServerEnrollmentOrders([line('c', 'paid', { formerOrderId: 'child' })])
  expect(states()).toEqual([back[1], 'b paid', 'c paid'])
  mergeServerEnrollmentOrders([line('sibling', 'paid')])
  expect(states()).toEqual(['b paid', 'c paid', 'sibling paid'])
})

test('a server that keeps less of an order leaves the rest to this phone', () => {
  const own = { classTerm: '2027-01', feesText: 'RM 200', priceText: 'RM:6500' }
  store(line('b', 'pending', { ...own, replacedIds: ['a'] }))
  for (const status of ['pending', 'paid']) {
    mergeServerEnrollmentOrders([line('a', 'pending'), line('b', status, { priceText: 'RM:6500' })])
    expect(loadEnrollmentItems()).toMatchObject([{ id: 'b', status, ...own }])
  }
})
