import type { FastifyRequest } from 'fastify'
import { afterEach, expect, test, vi } from 'vitest'
import { DAY_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts, demoPassword, unsettledAccounts } from '../demo/accounts'
import { demoOrder } from '../demo/orders'
import { Orders } from '../enrollment/records'
import { newCaptchaPass, Puzzles } from '../sign-in/captcha'
import { SystemSettings } from '../system-settings/records'
import { Credentials, Users } from './records'

const { api, services, as } = await openTestServer()
const { db, media, outbox, sessions } = services
db.write(SystemSettings, { ...db.read(SystemSettings), smsPerHour: 0, smsCooldownSec: 0 })

api.post('/cs/conversations/:id/messages/test', async () => ({ ok: true }))

afterEach(() => void vi.useRealTimers())

function later(ms: number) {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms })
}

type Method = 'GET' | 'POST' | 'PATCH' | 'DELETE'

/** By an access token, or as a guest. Gives the answer with its status. */
async function call(method: Method, url: string, { token = '', body = {} as object, device = '' } = {}) {
  const headers = { ...(token && { authorization: `Bearer ${token}` }), ...(device && { 'x-device-id': device }) }
  const answer = await api.inject({ method, url, headers, ...(method !== 'GET' && { payload: body }) })
  return { status: answer.statusCode, ...answer.json() }
}

function tokenOf(uid: number, device = ''): string {
  return sessions.begin(uid, { id: device, label: device }).token
}

async function codeFor(phone: string, purpose: string, token = '') {
  const body = { phone, purpose, captchaVerifyParam: newCaptchaPass(db) }
  expect(await call('POST', '/auth/sms/send', { token, body })).toMatchObject({ status: 200 })
  const sent = outbox.sent[0]
  return sent?.kind === 'code' ? sent.code : ''
}

test('a code needs a solved puzzle, is good once and only for its purpose, and is not to be guessed', async () => {
  const send = (captchaVerifyParam: string) =>
    call('POST', '/auth/sms/send', { body: { phone: '13900000001', purpose: 'login', captchaVerifyParam } })
  const begin = async () => {
    const { ticket, picture, status, ...rest } = await call('POST', '/captcha/puzzle')
    expect([status, picture.slice(0, 16), rest], 'only the picture shows where').toEqual([200, 'data:image/webp;', {}])
    const { place } = db.collection(Puzzles).first({ ticket })!
    const solve = (off: number) => call('POST', '/captcha/solve', { body: { ticket, position: place + off } })
    return { ticket, solve }
  }
  const { ticket, solve } = await begin()
  expect((await solve(-4)).error).toBe('NOT_SOLVED')
  const { captchaVerifyParam } = await solve(-3)
  expect((await solve(0)).error).toBe('PUZZLE_OVER')
  const guessed = await begin()
  for (const error of ['NOT_SOLVED', 'NOT_SOLVED', 'PUZZLE_OVER', 'PUZZLE_OVER'])
    expect((await guessed.solve(-10)).error).toBe(error)
  expect((await guessed.solve(0)).error).toBe('PUZZLE_OVER')
  expect((await send(ticket)).error).toBe('CAPTCHA_REQUIRED')
  expect((await send(captchaVerifyParam)).status).toBe(200)
  expect((await send(captchaVerifyParam)).error).toBe('CAPTCHA_REQUIRED')

  const signIn = (code: string) =>
    call('POST', '/auth/sms/login', { body: { countryCode: 'CN', phone: '139 0000 0001', code } })
  const wrongOne = (code: string) => (code === '000000' ? '000001' : '000000')
  const first = await codeFor('13900000001', 'login')
  expect((await call('POST', '/auth/sms/check', { body: { phone: '13900000001', code: first } })).error).toBe(
    'WRONG_CODE',
  )
  expect((await signIn(first)).user).toMatchObject({
    phone: '13900000001',
    hasPassword: false,
    phoneVerifySource: 'sms',
  })
  expect((await signIn(first)).error).toBe('WRONG_CODE')

  const second = await codeFor('13900000001', 'login')
  for (let tries = 0; tries < 5; tries++) await signIn(wrongOne(second))
  expect((await signIn(second)).error).toBe('WRONG_CODE')
  const third = await codeFor('13900000001', 'login')
  later(301_000)
  expect((await signIn(third)).error).toBe('WRONG_CODE')
})

test('a number gets only so many codes, and the answer tells when the next one may be asked for', async () => {
  const settings = db.read(SystemSettings)
  db.write(SystemSettings, { ...settings, smsPerHour: 3, smsCooldownSec: 60 })
  const send = () => {
    const payload = { phone: '13900000002', purpose: 'login', captchaVerifyParam: newCaptchaPass(db) }
    return api.inject({ method: 'POST', url: '/auth/sms/send?locale=en', payload })
  }
  expect((await send()).statusCode).toBe(200)
  const soon = await send()
  expect([soon.statusCode, soon.headers['retry-after']]).toEqual([429, '60'])
  expect(soon.json().message).toBe('Too many codes were sent. Please try again in 60 seconds')
  for (const minutes of [1, 2]) {
    later(minutes * 61_000)
    expect((await send()).statusCode).toBe(200)
  }
  later(61_000)
  expect((await send()).json().message).toMatch(/in 5\d minutes$/)
  db.write(SystemSettings, settings)
})

test('whoever proves that a number is theirs shuts out those who only registered it', async () => {
  const phone = '+60123456789'
  const credentials = { countryCode: 'MY', phone: '0123456789', password: 'abcd1234' }
  const lookup = () => call('POST', '/auth/account-lookup', { body: credentials })
  expect(await lookup()).toMatchObject({ exists: false, hasPassword: false })
  const register = (confirmPassword: string) =>
    call('POST', '/auth/register', { body: { ...credentials, confirmPassword } })
  expect((await register('abcd12345')).error).toBe('PASSWORD_MISMATCH')
  const stranger = await register('abcd1234')
  expect(stranger.user).toMatchObject({ phone, needsPhoneReverify: true, phoneVerifySource: '' })
  expect((await register('abcd1234')).error).toBe('ALREADY_REGISTERED')
  expect(await lookup()).toMatchObject({ exists: true, hasPassword: true })

  const code = await codeFor(phone, 'login')
  const owner = await call('POST', '/auth/sms/login', { body: { phone, code } })
  expect(owner.user).toMatchObject({ uid: stranger.user.uid, needsPhoneReverify: false, hasPassword: false })
  expect(owner.passwordRemoved).toBe(true)
  expect((await call('GET', '/user/me', { token: stranger.token })).error).toBe('SESSION_REVOKED')
  expect((await call('POST', '/auth/password/login', { body: credentials })).error).toBe('WRONG_PASSWORD')
})

test('a new password signs the other devices out, and calls at once get past no rule', async () => {
  const body = { phone: '13900007001', password: 'First2026', confirmPassword: 'First2026' }
  const twice = await Promise.all(['a', 'b'].map(device => call('POST', '/auth/register', { body, device })))
  expect(twice.map(({ status }) => status)).toEqual([200, 409])

  const { token, user } = twice[0]
  const other = tokenOf(user.uid, 'b')
  await call('POST', '/user/password/change', { token, body: { oldPassword: 'First2026', newPassword: 'Second2026' } })
  expect((await call('GET', '/user/me', { token })).status).toBe(200)
  expect((await call('GET', '/user/me', { token: other })).error).toBe('SESSION_REVOKED')

  const guesses = await Promise.all(Array.from({ length: 12 }, () => call('POST', '/auth/password/login', { body })))
  expect(guesses.filter(({ status }) => status === 429)).toHaveLength(2)
})

test('a first password needs a code, except right after the sign-in', async () => {
  const phone = '13900007002'
  const signIn = async () => call('POST', '/auth/sms/login', { body: { phone, code: await codeFor(phone, 'login') } })
  const set = (token: string, body: object) => call('POST', '/user/password/set', { token, body })
  const { token, user } = await signIn()
  later(31 * 60_000)
  expect((await set(token, { password: 'abcd1234' })).error).toBe('CODE_REQUIRED')
  const code = await codeFor(phone, 'security', token)
  expect((await set(token, { password: 'abcd1234', code })).user.hasPassword).toBe(true)
  db.collection(Credentials).delete({ id: user.uid })
  expect((await set((await signIn()).token, { password: 'abcd1234' })).status).toBe(200)
})

test('a forgotten password is replaced by a code, and wrong ones make whoever sends them wait', async () => {
  const { phone, id } = demoAccounts.supervisor
  const signIn = (password: string) => call('POST', '/auth/password/login', { body: { phone, password } })
  for (let tries = 0; tries < 10; tries++) expect((await signIn('wrong')).error).toBe('WRONG_PASSWORD')
  expect(await signIn(demoPassword)).toMatchObject({ status: 429, message: '密码错误次数过多，请 15 分钟后再试' })

  const [token, own] = [tokenOf(id), tokenOf(id)]
  const code = await codeFor(phone, 'reset')
  expect((await call('POST', '/auth/sms/check', { body: { phone, code } })).status).toBe(200)
  const reset = (password: string) =>
    call('POST', '/auth/password/reset', { token: own, body: { phone, code, password } })
  expect((await reset('12345678')).error).toBe('WEAK_PASSWORD')
  expect((await reset('newer 2026')).status).toBe(200)
  expect((await signIn('newer 2026')).user.uid).toBe(id)
  expect((await call('GET', '/user/me', { token })).error).toBe('SESSION_REVOKED')
  expect((await call('GET', '/user/me', { token: own })).status).toBe(200)

  const verify = (body: object) => call('POST', '/auth/verify-credential', { body: { phone, ...body } })
  expect((await verify({ method: 'password', password: 'newer 2026' })).status).toBe(200)
  expect((await verify({ method: 'sms', code })).error).toBe('WRONG_CODE')
  expect((await verify({ method: 'sms', code: await codeFor(phone, 'security') })).status).toBe(200)
})

test('whoever tries number after number has to stop, and then learns nothing more', async () => {
  const lookUp = async (phone: string, remoteAddress = '203.0.113.7') =>
    (await api.inject({ method: 'POST', url: '/auth/account-lookup', payload: { phone }, remoteAddress })).json()
  const { phone } = demoAccounts.admin
  for (let tries = 0; tries < 300; tries++) await lookUp(`137${String(tries).padStart(8, '0')}`)
  expect((await lookUp(phone)).error).toBe('TOO_MANY_TRIES')
  expect((await lookUp(phone, '203.0.113.8')).exists).toBe(true)
})

test('the people of the simulated phone sign in by their carrier, the chat app and Apple', async () => {
  const tokenFrom = (aud: string, claims: object, seconds = 600) => {
    const exp = Math.floor(Date.now() / 1000) + seconds
    const payload = { iss: 'simulated-phone', aud, sub: 'wang-qiang', iat: exp - 600, exp, ...claims }
    return `e30.${Buffer.from(JSON.stringify(payload)).toString('base64url')}.simulated`
  }
  const carrier = (openid: string) => {
    const access_token = tokenFrom('carrier', { phone: '13000020002' }, 600 + openid.length)
    return call('POST', '/auth/univerify/login', { body: { openid, access_token, phone: demoAccounts.admin.phone } })
  }
  expect((await carrier('somebody')).error).toBe('UNIVERIFY_REFUSED')
  expect((await carrier('wang-qiang')).user).toMatchObject({ phone: '13000020002', phoneVerifySource: 'univerify' })

  const weixin = (claims: object) =>
    call('POST', '/auth/wx/login', { body: { client: 'app', code: tokenFrom('weixin', claims) } })
  const { user, token } = await weixin({ name: '王强' })
  expect(user).toMatchObject({ phone: '', nickName: '王强', phoneRestrictionLevel: 'soft' })
  const review = { body: { rating: 5, content: '老师很耐心' }, token }
  expect((await call('POST', '/institutions/public/105/reviews', review)).status).toBe(200)
  expect((await weixin({ name: '王强', iat: 1 })).user.uid).toBe(user.uid)
  expect((await weixin({ sub: 'lin-xiaowen' })).user.uid).toBe(demoAccounts.parent.id)

  const apple = (identityToken: string) =>
    call('POST', '/auth/apple/login', { body: { identityToken, fullName: { familyName: '王', givenName: '强' } } })
  const identityToken = tokenFrom('apple', { email: 'wang.qiang@example.com' })
  expect((await apple(tokenFrom('apple', {}, -1))).error).toBe('APPLE_TOKEN_EXPIRED')
  expect((await apple(identityToken)).user).toMatchObject({ nickName: '王强', email: 'wang.qiang@example.com' })
  expect((await apple(identityToken)).error).toBe('APPLE_TOKEN_STALE')
  expect((await apple(tokenFrom('weixin', {}))).error).toBe('APPLE_TOKEN_STALE')
})

test('an account that has something to settle can do that, and not what the state forbids', async () => {
  const { initialPassword, unprovenPhone, leaving } = unsettledAccounts
  const write = (token: string) => call('POST', '/cs/conversations/5/messages/test', { token })
  expect((await write(tokenOf(demoAccounts.parent.id))).status).toBe(200)

  let token = tokenOf(leaving.id)
  expect(await write(token)).toMatchObject({ status: 403, error: 'ACCOUNT_PENDING_DELETION' })
  expect((await call('GET', '/app/config', { token })).status).toBe(200)
  expect((await call('GET', '/user/me', { token })).user.pendingDeletion).toBe(true)
  expect((await call('POST', '/user/account/deletion/cancel', { token })).status).toBe(200)
  expect((await write(token)).status).toBe(200)

  token = tokenOf(initialPassword.id)
  expect(await write(token)).toMatchObject({ status: 403, error: 'PASSWORD_CHANGE_REQUIRED' })
  const change = (oldPassword: string, newPassword: string) =>
    call('POST', '/user/password/change', { token, body: { oldPassword, newPassword } })
  expect(await change('wrong', 'mine 2026')).toMatchObject({ status: 400, error: 'WRONG_PASSWORD' })
  expect((await change(demoPassword, demoPassword)).error).toBe('SAME_PASSWORD')
  expect((await change(demoPassword, 'mine 2026')).user.mustChangePassword).toBe(false)
  // Sent again because the answer was lost.
  expect((await change(demoPassword, 'mine 2026')).status).toBe(200)
  expect((await write(token)).status).toBe(200)

  token = tokenOf(unprovenPhone.id)
  expect(await write(token)).toMatchObject({
    status: 403,
    error: 'PHONE_REVERIFY_REQUIRED',
    phoneRestrictionLevel: 'soft',
    phoneCorrectionAvailable: true,
    restrictedActions: ['order', 'message'],
  })
  const saveCity = () => call('PATCH', '/user/profile', { token, body: { city: '上海市 徐汇区' } })
  expect((await saveCity()).status).toBe(200)
  later(31 * DAY_MS)
  token = tokenOf(unprovenPhone.id)
  expect(await saveCity()).toMatchObject({ error: 'PHONE_REVERIFY_REQUIRED', phoneRestrictionLevel: 'hard' })
  const code = await codeFor(unprovenPhone.phone, 'verify', token)
  expect((await call('POST', '/user/phone/reverify', { token, body: { code } })).user).toMatchObject({
    phoneRestrictionLevel: null,
    phoneCorrectionAvailable: false,
  })
  expect((await write(token)).status).toBe(200)
})

test('a number can be added and corrected once, but not taken from anybody', async () => {
  const { user, token } = await call('POST', '/auth/register', {
    body: { phone: '13900000003', password: 'abcd1234', confirmPassword: 'abcd1234' },
  })
  const correct = async (newPhone: string) => {
    const code = await codeFor(newPhone, 'bind', token)
    return call('POST', '/user/phone/correct', { token, body: { newPhone, code } })
  }
  expect(await correct(demoAccounts.parent.phone)).toMatchObject({ status: 409, error: 'PHONE_IN_USE' })
  expect((await correct('13900000004')).user).toMatchObject({ uid: user.uid, phone: '13900000004' })
  expect((await correct('13900000005')).error).toBe('PHONE_CHANGE_NOT_ALLOWED')
  const code = await codeFor('13900000005', 'bind', token)
  const bind = await call('POST', '/user/phone/bind', { token, body: { phone: '13900000005', code } })
  expect(bind.error).toBe('PHONE_CHANGE_NOT_ALLOWED')
})

test('each device of an account is listed and can be signed out by the others', async () => {
  const { id } = demoAccounts.parent
  const token = tokenOf(id, 'phone-a')
  const other = tokenOf(id, 'phone-b')
  const nameless = tokenOf(id)
  const remove = (deviceId: string) => call('DELETE', `/user/devices/${deviceId}`, { token })
  const list = async () => (await call('GET', '/user/devices', { token })).list as { deviceId: string }[]
  expect(await list()).toContainEqual(expect.objectContaining({ deviceId: 'phone-a', isCurrent: true }))
  expect((await remove('phone-a')).error).toBe('CURRENT_DEVICE')
  await remove('phone-b')
  expect((await call('GET', '/user/me', { token: other })).error).toBe('SESSION_REVOKED')
  for (const { deviceId } of await list()) if (deviceId !== 'phone-a') await remove(deviceId)
  expect((await call('GET', '/user/me', { token: nameless })).error).toBe('SESSION_REVOKED')
  expect(await list()).toHaveLength(1)
  const answer = await api.inject({ url: '/user/devices', headers: as('merchant') })
  expect(answer.body).not.toContain('phone-a')
})

test('a deletion waits, unless the account is new, and then everything of the person is gone', async () => {
  const status = (token: string) => call('GET', '/user/account/deletion', { token })
  const request = (token: string, body: object) => call('POST', '/user/account/deletion', { token, body })
  const { newcomer } = unsettledAccounts
  const staff = tokenOf(demoAccounts.merchant.id)
  expect((await status(staff)).blockers).toHaveLength(1)
  expect(await request(staff, {})).toMatchObject({ error: 'DELETION_BLOCKED', blockers: [{}] })

  const fresh = tokenOf(newcomer.id)
  expect(await status(fresh)).toMatchObject({ canDeleteImmediately: true, requiresSms: false, blockers: [] })
  const orders = db.collection(Orders)
  const course = { type: 'institution', productId: 101, title: '学校', priceText: 'RM:3,909' } as const
  const { id: paid } = orders.insert(demoOrder(newcomer.id, course, 'paid', 0))
  expect(await status(fresh)).toMatchObject({ canDeleteImmediately: false, requiresSms: true })
  expect((await request(fresh, { immediate: true })).error).toBe('WRONG_CODE')
  orders.delete({ id: paid })
  expect(await request(fresh, { immediate: true, code: '' })).toMatchObject({ accountDeleted: true })
  expect(await call('GET', '/user/me', { token: fresh })).toMatchObject({ status: 401, error: 'ACCOUNT_DELETED' })

  const { id, phone } = demoAccounts.parent
  const token = tokenOf(id)
  const key = 'avatars/own.jpg'
  media.put(key, Buffer.of(1))
  db.collection(Users).update(id, user => (user.avatarUrl = { key, updatedAt: 1 }))
  const avatarStatus = async () =>
    (await api.inject(media.sign(key, { protocol: 'http', host: 'localhost' } as FastifyRequest).url)).statusCode
  expect(await avatarStatus()).toBe(200)
  expect((await request(token, { immediate: true })).error).toBe('WRONG_CODE')
  const { deletionDueAt } = await request(token, { code: await codeFor(phone, 'security', token) })
  expect(Date.parse(deletionDueAt) - Date.now()).toBeGreaterThan(14.9 * DAY_MS)
  const tokens = sessions.begin(id, { id: 'phone-c', label: '' })
  later(15.1 * DAY_MS)
  const refresh = await call('POST', '/auth/token/refresh', {
    body: { refreshToken: tokens.refreshToken, deviceId: 'phone-c' },
  })
  expect(refresh.error).toBe('ACCOUNT_DELETED')
  expect((await call('POST', '/auth/account-lookup', { body: { phone } })).exists).toBe(false)

  // Its phones may ask by the account itself, whatever its number is by now.
  const other = demoAccounts.promoter.id
  tokenOf(other, 'phone-c')
  const exists = async (uid: number, device: string) =>
    (await call('POST', '/auth/account-lookup', { body: { phone: '', uid }, device })).exists
  expect([await exists(id, 'phone-c'), await exists(other, 'phone-c')]).toEqual([false, true])
  expect(await exists(other, 'phone-d')).toBeUndefined()
  expect(await avatarStatus()).toBe(404)
})

test('an account that can not be taken away now does not stop the server', async () => {
  const { id } = unsettledAccounts.withoutPassword
  let isBroken = true
  services.deletion.cleanUpBy(() => {
    if (isBroken) throw new Error('disk is read-only')
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  db.collection(Users).update(id, user => (user.deletionDueAt = Date.now()))
  expect((await call('GET', '/app/config')).status).toBe(200)
  expect(db.collection(Users).get(id)).toBeDefined()
  isBroken = false
  later(3_601_000)
  await call('GET', '/app/config')
  expect(db.collection(Users).get(id)).toBeUndefined()
})
