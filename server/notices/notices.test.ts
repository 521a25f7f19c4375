/*
 * Checks who is told what: sign-in alerts, pushes to shared phones, system messages and app
 * updates. Requests go through one test server, and what it would have pushed is read from the
 * outbox, which records a push even when no phone is connected. Sessions and messages last from
 * test to test, while the outbox is emptied before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { HOUR_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts, demoPassword } from '../demo/accounts'

const { api, services, as } = await openTestServer()
const { outbox } = services

// Empties the array in place, since the outbox goes on writing to that same one.
beforeEach(() => void outbox.sent.splice(0))

type Headers = Record<string, string>

async function call(method: 'GET' | 'POST' | 'PUT' | 'DELETE', url: string, headers: Headers, payload?: object) {
  const answer = await api.inject({ method, url, headers, ...(payload && { payload }) })
  return { status: answer.statusCode, ...answer.json() }
}

/** Signs in on a phone that then waits for pushes, and gives the headers of its requests. */
async function signIn(account: keyof typeof demoAccounts, phone: string, language = 'zh-Hans'): Promise<Headers> {
  // One name serves as device id, label and push client, so `pushes` can tell the phones apart.
  // Registering comes after the login because it ties the phone to the session of that token.
  const device = { 'x-device-id': phone, 'x-device-label': phone, 'accept-language': language }
  const login = { phone: demoAccounts[account].phone, password: demoPassword }
  const { token } = await call('POST', '/auth/password/login', device, login)
  const headers = { ...device, authorization: `Bearer ${token}` }
  await call('POST', '/user/notifications/push/register', headers, { clientId: phone })
  return headers
}

const pushes = () =>
  outbox.sent.map(each => (each.kind === 'push' ? `${each.clientId}: ${each.message.payload?.type}` : each.kind))

test('a sign-in on a new phone is told to the others, and each can be signed out from afar', async () => {
  const first = await signIn('parent', 'first', 'en')
  const unread = async (headers: Headers) => (await call('GET', '/user/notifications/summary', headers)).systemUnread
  const before = await unread(first)
  // The new phone is not told of its own sign-in: its count stays as before, while the first
  // phone's goes up by one.
  expect(await unread(await signIn('parent', 'second'))).toBe(before)
  expect(await unread(first)).toBe(before + 1)
  // This device already has an open session, so no second alert follows.
  await signIn('parent', 'second')
  expect(pushes()).toEqual(['first: security_login'])
  expect(outbox.sent[0]).toMatchObject({ message: { title: 'New device signed in' } })

  outbox.sent.length = 0
  await call('DELETE', '/user/devices/second', first)
  // The push has to go out before the session ends, because phones of ended sessions are passed
  // over.
  expect(pushes()).toEqual(['second: force_logout'])

  outbox.sent.length = 0
  await call('POST', '/auth/password/login', {}, { phone: demoAccounts.parent.phone, password: demoPassword })
  expect(pushes(), 'a caller that hides what it is').toEqual(['first: security_login'])
})

test('a phone gets the pushes of whoever is signed in on it now', async () => {
  // Gives one entry for each phone addressed, connected or not, so the length tells who would be
  // reached.
  const send = () =>
    services.notices.push({ uid: demoAccounts.merchant.id }, ['a', 'a'], ['b', 'b'], { type: 'system' })
  const headers = await signIn('merchant', 'shared')
  expect(send()).toHaveLength(1)
  // Registering the same `clientId` takes the phone from the merchant, though the merchant's
  // session is still open. Registering again takes it back.
  await signIn('supervisor', 'shared')
  expect(send()).toHaveLength(0)
  await call('POST', '/user/notifications/push/register', headers, { clientId: 'shared' })
  // Only `Date` is faked, so real timers keep running. After three hours the token has expired but
  // the session has not ended, and pushes still come. The soft sign-out, accepted even with that
  // token, is what stops them.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * HOUR_MS })
  expect((await call('GET', '/user/me', headers)).error).toBe('TOKEN_EXPIRED')
  expect(send()).toHaveLength(1)
  await call('POST', '/auth/logout', headers, { softSignOut: true })
  vi.useRealTimers()
  expect(send()).toHaveLength(0)
})

test('people read and clear their own messages only', async () => {
  const [parent, merchant] = [as('parent'), as('merchant')]
  const messagesOf = (headers: Headers) => call('GET', '/user/notifications/system-messages?limit=1', headers)
  const [{ id }] = (await messagesOf(parent)).list
  // The merchant names the parent's message and gets no error, but nothing changes.
  await call('POST', '/user/notifications/system-messages/read', merchant, { ids: [id] })
  expect((await messagesOf(parent)).list[0].isRead).toBe(false)
  await call('POST', '/user/notifications/system-messages/read', parent, { ids: [id] })
  expect((await messagesOf(parent)).list[0].isRead).toBe(true)
  await call('POST', '/user/notifications/system-messages/clear', merchant)
  // The parent's list shows 1 because `limit=1` caps it, not because one message is left.
  expect([(await messagesOf(merchant)).list.length, (await messagesOf(parent)).list.length]).toEqual([0, 1])
})

test('administrators publish updates, and packages come by a safe road only', async () => {
  const update = { minVersionCode: 999, titleEn: 'Please update', enabled: true }
  expect((await call('PUT', '/admin/app-update', as('parent'), update)).status).toBe(403)
  // A package address without https is refused.
  expect((await call('PUT', '/admin/app-update', as('admin'), { androidApkUrlCn: 'http://x.test/a.apk' })).status).toBe(
    400,
  )
  expect((await call('PUT', '/admin/app-update', as('admin'), update)).settings).toMatchObject(update)
  // Asked without signing in, and the English title is chosen by `locale`.
  const offer = await call('GET', '/app/update?region=intl&locale=en', {})
  expect(offer).toMatchObject({ ok: true, minVersionCode: 999, title: 'Please update' })
})
