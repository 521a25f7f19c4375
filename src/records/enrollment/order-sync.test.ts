import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { loadEnrollmentItems, saveEnrollmentItems, submitDirectOrder } from './enrollment-list'
import { mergeServerEnrollmentOrders, payEnrollmentOrders, syncEnrollmentOrders } from './order-sync'

const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  getUserOwnerKey: () => signedIn.as,
  getCurrentUser: () => ({}),
}))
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

test('enrolling again replaces the unpaid order and the wish, and tells the server which', async () => {
  store(
    line('wish', 'cart'),
    line('a', 'pending', { replacedIds: ['z'] }),
    line('b', 'paid'),
    line('c', 'cart', { productId: 2 }),
  )
  expect(await submitDirectOrder({ type: 'institution', productId: '1' })).toEqual({ ok: true })
  expect(states()).toEqual(['institution:1:pending:1000000 pending', 'b paid', 'c cart'])
  expect(loadEnrollmentItems()[0]).toMatchObject({ replacedIds: ['a', 'z'], expiresAt: 87_400_000 })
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

test('an order whose payment went through without an answer shows as paid soon after', async () => {
  store(line('a', 'pending'))
  let status = 'pending'
  setServer(request => {
    if (!request.path.endsWith('/pay')) return { data: { items: [line('a', status)] } }
    status = 'paid'
    return noNetwork()
  })
  expect(await payEnrollmentOrders(['a'])).toMatchObject({ ok: false })
  await vi.advanceTimersByTimeAsync(600)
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
