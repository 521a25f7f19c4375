import { gunzipSync } from 'node:zlib'
import { afterEach, expect, test, vi } from 'vitest'
import type { InstitutionListAnswer } from '@/model/institution/institution-answers'
import { demoPassword } from '../demo/accounts'
import { Reviews } from '../reviews/records'
import { openToAnyone, staffRoles } from './access'
import { ApiProblem } from './problem'
import { openTestServer } from './test-server'

const { api, services, as } = await openTestServer()
const { media, sessions, sockets } = services

for (const path of ['/admin/test', '/merchant/test', '/user/test', '/unnamed-test'])
  api.get(path, async () => ({ ok: true }))
api.get('/admin/test-staff', { config: { access: staffRoles } }, async () => ({ ok: true }))
api.get('/open-test', openToAnyone, async ({ user }) => ({ nickName: user?.nickName ?? null }))
api.get('/crash-test', openToAnyone, async () => {
  throw new Error('secret detail')
})
api.post('/work-test', openToAnyone, async ({ user }) => {
  const end = performance.now() + 20
  while (performance.now() < end);
  return { caller: user?.id ?? 'guest' }
})
api.get('/user/socket-test', { websocket: true }, socket => sockets.subscribe(socket, 'news'))
api.post('/upload-test', openToAnyone, async (request, reply) => {
  const { path, name, fields } = await media.receive(request, reply, { maxBytes: 100 })
  const key = media.newKey('test', name)
  media.take(key, path, 1001)
  return { ...media.sign(key, request), fields }
})

afterEach(() => void vi.useRealTimers())

function later(ms: number) {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms })
}

function post(url: string, payload: object, headers: Record<string, string> = {}) {
  return api.inject({ method: 'POST', url, payload, headers })
}

test('errors tell a code and a message in the language of the app, and nothing from inside', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const english = { 'accept-language': 'en-US,en' }
  const crashed = await api.inject({ url: '/crash-test', headers: english })
  expect([crashed.statusCode, crashed.json()]).toEqual([
    500,
    { error: 'SERVER_ERROR', message: 'Something went wrong. Please try again later' },
  ])
  expect((await api.inject('/nowhere')).json()).toEqual({ error: 'NOT_FOUND', message: '没有找到' })
  expect((await api.inject('/nowhere?locale=en')).json().message).toBe('Not found')
  const broken = await api.inject({
    method: 'POST',
    url: '/auth/logout',
    headers: { 'content-type': 'application/json' },
    payload: '{"a',
  })
  expect([broken.statusCode, broken.json().error]).toEqual([400, 'BAD_REQUEST'])
  expect((await post('/auth/password/login', { countryCode: 'CN', phone: { gt: '' } })).json()).toMatchObject({
    error: 'INVALID_INPUT',
    message: '内容有误：phone',
  })
})

test('a path lets in the roles that it is for', async () => {
  const statusFor = async (url: string, account?: Parameters<typeof as>[0]) =>
    (await api.inject({ url, headers: account && as(account) })).statusCode
  const table = {
    '/admin/test': [401, 403, 403, 403, 403, 200],
    '/admin/test-staff': [401, 403, 403, 200, 200, 200],
    '/merchant/test': [401, 403, 200, 200, 403, 200],
    '/user/test': [401, 200, 200, 200, 200, 200],
    // Guests are let in only where a route says so.
    '/unnamed-test': [401, 200, 200, 200, 200, 200],
    '/open-test': [200, 200, 200, 200, 200, 200],
  }
  for (const [url, expected] of Object.entries(table)) {
    const callers = [undefined, 'parent', 'merchant', 'supervisor', 'sportSupervisor', 'admin'] as const
    const statuses = await Promise.all(callers.map(caller => statusFor(url, caller)))
    expect(statuses, url).toEqual(expected)
  }
})

test('an account signs in, stays signed in by its refresh token, and signs out', async () => {
  const phone = { 'x-device-id': 'phone-1', 'x-device-label': encodeURIComponent('小米 14') }
  const credentials = { countryCode: 'CN', phone: '138 0001 0001', password: demoPassword }
  const wrong = await post('/auth/password/login', { ...credentials, password: `${demoPassword} ` }, phone)
  expect([wrong.statusCode, wrong.json().error]).toEqual([401, 'WRONG_PASSWORD'])

  const first = (await post('/auth/password/login', credentials, phone)).json()
  expect(first.user).toMatchObject({ uid: 1001, phone: '13800010001', role: 'user', hasPassword: true })
  const profile = async (token: string, headers: Record<string, string> = phone) => {
    const answer = await api.inject({ url: '/user/me', headers: { ...headers, authorization: `Bearer ${token}` } })
    return answer.json().error ?? answer.json().user.nickName
  }
  expect(await profile(first.token)).toBe('林晓雯')
  expect(await profile(first.token, { 'x-device-id': 'phone-2' })).toBe('DEVICE_MISMATCH')
  const [head, claims] = first.token.split('.')
  expect(await profile(`${head}.${claims}.${'A'.repeat(43)}`)).toBe('TOKEN_INVALID')

  later(3 * 3_600_000)
  expect(await profile(first.token)).toBe('TOKEN_EXPIRED')
  const open = await api.inject({ url: '/open-test', headers: { authorization: `Bearer ${first.token}` } })
  expect(open.json()).toEqual({ nickName: null })
  const refresh = async (refreshToken: string) => (await post('/auth/token/refresh', { refreshToken }, phone)).json()
  const second = await refresh(first.refreshToken)
  expect(await profile(second.token)).toBe('林晓雯')

  expect(await post('/auth/logout', { softSignOut: true }, { authorization: `Bearer ${second.token}` })).toBeTruthy()
  expect(await profile(second.token)).toBe('林晓雯')
  await post('/auth/logout', { revokeDevice: true }, { authorization: `Bearer ${second.token}` })
  expect(await profile(second.token)).toBe('SESSION_REVOKED')
  expect((await refresh(second.refreshToken)).error).toBe('REFRESH_TOKEN_INVALID')
})

test('a refresh token stays good for its device until a newer one is used, and then ends the session', () => {
  const device = { id: 'phone-3', label: '' }
  const first = sessions.begin(1001, device)
  const codeOf = (work: () => unknown) => {
    try {
      work()
    } catch (problem) {
      return (problem as ApiProblem).code
    }
  }
  sessions.refresh(first.refreshToken, device)
  later(3_600_000)
  const retried = sessions.refresh(first.refreshToken, device)
  const second = sessions.refresh(retried.refreshToken, device)
  expect(sessions.identify(second.token, device).uid).toBe(1001)

  // Two windows of one browser wake up together: each takes its own new token, and the next time once more.
  let windows = [second, second]
  for (let time = 0; time < 3; time++) {
    later(3_600_000)
    windows = windows.map(({ refreshToken }) => sessions.refresh(refreshToken, device))
  }
  later(61_000)
  expect(codeOf(() => sessions.refresh(first.refreshToken, device))).toBe('REFRESH_TOKEN_REUSED')
  expect(codeOf(() => sessions.identify(second.token, device))).toBe('SESSION_REVOKED')
  expect(codeOf(() => sessions.refresh(second.refreshToken, device))).toBe('REFRESH_TOKEN_INVALID')

  const stolen = sessions.begin(1001, device)
  expect(codeOf(() => sessions.refresh(stolen.refreshToken, { id: '', label: '' }))).toBe('DEVICE_MISMATCH')
  sessions.refresh(stolen.refreshToken, device)
  expect(codeOf(() => sessions.refresh(stolen.refreshToken, { id: '', label: '' }))).toBe('REFRESH_TOKEN_REUSED')

  const old = sessions.begin(1001, device)
  later(61 * 24 * 3_600_000)
  expect(codeOf(() => sessions.refresh(old.refreshToken, device))).toBe('REFRESH_TOKEN_INVALID')
})

test('a socket needs a token, hears its topic, and closes when its session ends', async () => {
  await expect(api.injectWS('/user/socket-test')).rejects.toThrow('401')
  const { token } = sessions.begin(1001, { id: 'phone-4', label: '' })
  const socket = await api.injectWS(`/user/socket-test?token=${token}`)
  const heard = new Promise(resolve => socket.once('message', frame => resolve(JSON.parse(String(frame)))))
  const closed = new Promise(resolve => socket.once('close', resolve))
  expect(sockets.publish('news', { text: '你好' })).toBe(true)
  expect(await heard).toEqual({ text: '你好' })
  sessions.end(sessions.identify(token, { id: '', label: '' }).id)
  expect(await closed).toBe(1008)
  expect(sockets.publish('news', {})).toBe(false)
})

test('a session has few sockets, and short frames only', async () => {
  const { token } = sessions.begin(1001, { id: 'phone-5', label: '' })
  const open = async () => {
    const socket = await api.injectWS(`/user/socket-test?token=${token}`)
    return { socket, closed: new Promise(resolve => socket.once('close', resolve)) }
  }
  const first = await open()
  const others = await Promise.all([1, 2, 3, 4, 5].map(open))
  expect(await first.closed).toBe(1006)
  others[0]!.socket.send('x'.repeat(5000))
  expect(await others[0]!.closed).toBe(1009)
  for (const { socket } of others) socket.terminate()
})

test('an uploaded file is read by its signed address, in parts, until that expires', async () => {
  const form = (content: string) => ({
    method: 'POST' as const,
    url: '/upload-test',
    headers: { 'content-type': 'multipart/form-data; boundary=x' },
    payload: [
      '--x\r\nContent-Disposition: form-data; name="durationSec"\r\n\r\n12\r\n',
      `--x\r\nContent-Disposition: form-data; name="file"; filename="../a.M4A"\r\n\r\n${content}\r\n--x--\r\n`,
    ].join(''),
  })
  const { url, fields } = (await api.inject(form('0123456789'))).json()
  expect(fields.durationSec).toBe('12')
  expect(url).toMatch(/^http:\/\/localhost:80\/uploads\/test\/[\w-]+\.m4a\?/)

  const part = await api.inject({ url, headers: { range: 'bytes=2-4' } })
  expect([part.statusCode, part.body, part.headers['content-type']]).toEqual([206, '234', 'audio/mp4'])
  const changed = [url.replace('.m4a', '.mp4'), url.replace('Expires=', 'Expires=9'), url.split('?')[0]]
  for (const each of changed) expect((await api.inject(each)).statusCode, each).toBe(403)
  later(70 * 60_000 + 1000)
  expect((await api.inject(url)).statusCode).toBe(403)

  expect((await api.inject(form('0'.repeat(101)))).json().error).toBe('TOO_LARGE')
  expect(() => media.put('../outside', Buffer.of())).toThrow(ApiProblem)
})

test('broken input is the fault of the caller, not of the server', async () => {
  const form = (type: string, payload: string) =>
    api.inject({ method: 'POST', url: '/upload-test', headers: { 'content-type': type }, payload })
  const cutShort = '--x\r\nContent-Disposition: form-data; name="file"; filename="a.jpg"\r\n\r\n0123'
  const answers = [
    await form('multipart/form-data', cutShort),
    await form('multipart/form-data; boundary=x', cutShort),
    await form('multipart/form-data; boundary=x', cutShort.slice(0, 20)),
    await post('/media/sign', { keys: ['a/\ud83d.jpg'] }),
    await post('/auth/logout', { draft: JSON.parse(`${'['.repeat(1000)}${']'.repeat(1000)}`) }),
  ]
  expect(answers.map(({ statusCode }) => statusCode)).toEqual([400, 400, 400, 400, 400])
})

test('the list of schools comes compressed, and anew after a change of a review', async () => {
  const read = async () => {
    const { rawPayload } = await api.inject({ url: '/institutions/public', headers: { 'accept-encoding': 'gzip' } })
    return (JSON.parse(String(gunzipSync(rawPayload))) as InstitutionListAnswer).list
  }
  const { id } = (await read()).find(school => school.reviewCount)!
  services.db.collection(Reviews).delete({ institutionId: id })
  expect((await read()).find(school => school.id === id)?.reviewCount).toBe(0)
})

test('whoever asks for much makes nobody else wait, at any address', async () => {
  const answered: string[] = []
  const call = async (name: string, remoteAddress: string, headers = {}) => {
    const { statusCode } = await api.inject({ method: 'POST', url: '/work-test', remoteAddress, headers, payload: {} })
    answered.push(`${name} ${statusCode}`)
  }
  const greedy = as('parent')
  const flood = Array.from({ length: 60 }, () => call('greedy', '192.0.2.1', greedy))
  while (answered.filter(each => each === 'greedy 200').length < 2) await new Promise(setImmediate)
  answered.length = 0
  await Promise.all([call('same address', '192.0.2.1', as('merchant')), call('another one', '192.0.2.2')])
  // One call may be under way.
  expect(answered.filter(each => each !== 'greedy 200')).toEqual(['another one 200', 'same address 200'])
  expect(answered.length).toBeLessThan(5)
  await Promise.all(flood)
  expect(answered).toContain('greedy 200')
})

test('nobody has a million values read', async () => {
  const bytes = (count: number) => ({ sent: Array.from({ length: count }, () => []) })
  const statusOf = async (payload: object, account?: 'parent') =>
    (await post('/nowhere', payload, account && as(account))).statusCode
  expect(await statusOf(bytes(40_000))).toBe(413)
  expect(await statusOf(bytes(40_000), 'parent')).toBe(404)
  expect(await statusOf(bytes(400_000), 'parent')).toBe(413)
})
