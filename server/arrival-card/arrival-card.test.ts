import { afterEach, expect, test, vi } from 'vitest'
import type { MdacCloudTraveler } from '@/model/arrival-card/answers'
import { dayInMalaysia } from '../core/days'
import { DAY_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { AssistRequests } from './records'

const { api, as, services } = await openTestServer()
type Caller = Parameters<typeof as>[0] | null

async function call(
  caller: Caller,
  method: 'GET' | 'PUT' | 'POST' | 'PATCH' | 'DELETE',
  url: string,
  payload?: object,
) {
  const answer = await api.inject({ method, url, payload, headers: caller ? as(caller) : {} })
  return { httpStatus: answer.statusCode, ...answer.json() }
}

const TRAVELERS = '/user/mdac/travelers'
const listOf = async (caller: Caller): Promise<MdacCloudTraveler[]> => (await call(caller, 'GET', TRAVELERS)).travelers
const put = (profileKey: string, updatedAt: number, form: object) =>
  call('agent', 'PUT', TRAVELERS, { travelers: [{ profileKey, updatedAt, form }] })
const { form } = (await listOf('parent'))[0]!

afterEach(() => void vi.useRealTimers())

test("two phones' edits of one traveler both hold, an emptied field included", async () => {
  const first = { name: 'ANN', flightNo: 'MH1', address2: 'UNIT 5' }
  const times = { name: 1, flightNo: 1, address2: 1 }
  await put('a', 1, { ...first, _fieldUpdatedAt: times })
  await put('a', 30, { ...first, address2: '', _fieldUpdatedAt: times })
  const { travelers } = await put('a', 20, { ...first, flightNo: 'MH2', _fieldUpdatedAt: { ...times, flightNo: 20 } })
  expect(travelers).toMatchObject([{ updatedAt: 30, form: { name: 'ANN', flightNo: 'MH2', address2: '' } }])
})

test('a malformed traveler is named and holds up nobody else', async () => {
  const good = { profileKey: 'good', updatedAt: 1, form: { name: 'ANN' } }
  const answer = await call('supervisor', 'PUT', TRAVELERS, {
    travelers: [{ ...good, profileKey: 'bad', form: 5 }, good],
  })
  expect(answer).toMatchObject({ httpStatus: 400, refused: ['bad'] })
  expect(await listOf('supervisor')).toMatchObject([{ id: 'good' }])
  await call('supervisor', 'DELETE', `${TRAVELERS}/good`)
})

test("only its owner deletes a traveler, and a phone that hasn't heard of it doesn't bring them back", async () => {
  await call('merchant', 'DELETE', `${TRAVELERS}/a`)
  expect(await listOf('agent')).toHaveLength(1)
  await call('agent', 'DELETE', `${TRAVELERS}/a`)
  expect((await put('a', 30, { name: 'ANN' })).travelers).toEqual([])
  expect((await put('a', Date.now() + 1000, { name: 'ANNA' })).travelers).toHaveLength(1)
})

test('an invitation takes ten complete travelers from anybody who holds it, for a week', async () => {
  const path = `/user/mdac/invite/${(await call('promoter', 'POST', '/user/mdac/invite')).token}`
  const submit = (passportNo: string, name = passportNo) =>
    call(null, 'POST', `${path}/submit`, { form: { ...form, name, passportNo } })
  expect((await submit('')).httpStatus).toBe(400)
  // Whoever corrects their passport number, or their name, is still one person.
  await submit('E90000000', 'ANN')
  await submit('E10000000', 'ANN')
  for (const last of '0123456789') await submit(`E1000000${last}`)
  expect(await listOf('promoter')).toMatchObject(Array(10).fill({ source: 'invite' }))
  expect((await submit('E20000000')).error).toBe('INVITE_FULL')
  expect((await call(null, 'GET', `${path}x`)).httpStatus).toBe(404)
  vi.useFakeTimers({ now: Date.now() + 7 * DAY_MS, toFake: ['Date'] })
  expect(await call(null, 'GET', path)).toMatchObject({ status: 'expired', canSubmit: false, inviterNick: '吴悠' })
})

test('who corrects what they have sent on an invitation leaves what the inviter has corrected since', async () => {
  const path = `/user/mdac/invite/${(await call('merchant', 'POST', '/user/mdac/invite')).token}/submit`
  const sent = { ...form, name: 'HUANG XIN', passportNo: 'E71234561', flightNo: 'MH1', email: 'a@qq.com' }
  await call(null, 'POST', path, { form: sent })
  const { id, form: stored } = (await listOf('merchant'))[0]!
  const corrected = { passportNo: 'E71234567', flightNo: 'MH2' }
  const enter = (changes: object, updatedAt = Date.now() + 1) => {
    const entered = { ...stored, ...changes, _fieldUpdatedAt: undefined }
    return call('merchant', 'PUT', TRAVELERS, { travelers: [{ profileKey: id, updatedAt, form: entered }] })
  }
  await enter(corrected)
  await call(null, 'POST', path, { form: { ...sent, email: 'b@qq.com' } })
  expect(await listOf('merchant')).toMatchObject([{ form: { ...corrected, email: 'b@qq.com' } }])
  const later = { name: 'HUANG XINYI', flightNo: 'MH3' }
  await call(null, 'POST', path, { form: { ...sent, ...later } })
  expect(await listOf('merchant')).toMatchObject([{ form: { ...corrected, ...later, email: 'a@qq.com' } }])
  // The inviter puts somebody else on the card.
  const other = { name: 'ZHAO YINUO', passportNo: 'E82345678' }
  await enter(other, Date.now() + 1000)
  await call(null, 'POST', path, { form: { ...sent, ...later, email: 'c@qq.com' } })
  const list = await listOf('merchant')
  expect(list).toMatchObject([{ form: { ...other, email: 'a@qq.com' } }, { form: { ...later, email: 'c@qq.com' } }])
  for (const each of list) await call('merchant', 'DELETE', `${TRAVELERS}/${each.id}`)
})

test('a filled form goes to one friend, once, and is gone after a week', async () => {
  const { token } = await call('parent', 'POST', '/user/mdac/prefill-share', { form })
  const refusals = []
  for (const caller of ['parent', null, 'supervisor', 'supervisor', 'merchant'] as const) {
    refusals.push((await call(caller, 'POST', `/user/mdac/prefill-share/${token}/accept`)).error)
  }
  expect(refusals).toEqual(['SELF_SHARE', 'UNAUTHORIZED', undefined, undefined, 'SHARE_GONE'])
  expect(await listOf('supervisor')).toMatchObject([{ source: 'friend_prefill' }])
  vi.useFakeTimers({ now: Date.now() + 7 * DAY_MS, toFake: ['Date'] })
  expect(await listOf('supervisor')).toEqual([])
})

test('whoever deletes a traveler has them back from staff and from earlier links', async () => {
  const [own, twin] = [
    { ...form, name: 'LIN YI', passportNo: 'E7' },
    { ...form, name: 'LIN ER', passportNo: 'E8' },
  ]
  await put('own', Date.now(), own)
  await put('twin', Date.now(), twin)
  // From before the passport was renewed.
  await call('agent', 'POST', '/user/mdac/admin-submit', { form: { ...own, passportNo: 'E1' } })
  await call('agent', 'POST', '/user/mdac/admin-submit', { form: twin })
  const { token } = await call('agent', 'POST', '/user/mdac/prefill-share', { form: own })
  await call('agent', 'DELETE', `${TRAVELERS}/own`)
  expect((await call('merchant', 'POST', `/user/mdac/prefill-share/${token}/accept`)).error).toBe('SHARE_GONE')
  const asked = () => services.db.collection(AssistRequests).find({ uid: demoAccounts.agent.id })
  expect(asked()).toMatchObject([{ form: { name: 'LIN ER' } }])

  await call('admin', 'PATCH', `/admin/mdac/submits/${asked()[0]!.id}`, { status: 'done' })
  services.expiry.endOverdue()
  expect(asked()).toHaveLength(1)
  vi.useFakeTimers({ now: Date.now() + 31 * DAY_MS, toFake: ['Date'] })
  services.expiry.endOverdue()
  expect(asked()).toEqual([])
})

const remind = (caller: Caller) => call(caller, 'POST', '/user/notifications/mdac-stay-reminder')

test('the stay reminder comes once a day, to those with a trip', async () => {
  const answers = [await remind('parent'), await remind('parent'), await remind('merchant')]
  expect(answers).toMatchObject([{ created: true }, { skipped: 'ALREADY_TODAY' }, { skipped: 'NO_ARRIVAL' }])
})

test('who has left by plan is reminded once more, and a person who is listed twice is one', async () => {
  const trip = { name: 'ANN', passportNo: 'E1', arrivalDate: '2027-03-01' }
  const reminders: string[] = []
  const remindOn = async (day: string) => {
    vi.useFakeTimers({ now: new Date(`${day}T12:00:00+08:00`), toFake: ['Date'] })
    const { created } = await remind('sportAgent')
    const { latest } = await call('sportAgent', 'GET', '/user/notifications/summary')
    reminders.push(created ? latest.body : '')
  }
  const store = (key: string, updatedAt: number, form: object) =>
    call('sportAgent', 'PUT', TRAVELERS, { travelers: [{ profileKey: key, updatedAt, form: { ...trip, ...form } }] })
  await store('copy', 1, {})
  await store('own', 2, { departureDate: '2027-03-29' })
  for (const day of ['2027-03-29', '2027-03-30', '2027-03-31']) await remindOn(day)
  await store('own', 3, { departureDate: '2027-04-02' })
  for (const day of ['2027-04-01', '2027-04-03', '2027-04-04']) await remindOn(day)
  expect(reminders).toEqual([
    'ANN：建议在 2027-03-30 前离境（还剩 1 天）',
    expect.stringMatching(/^ANN：今天须离境（2027-03-30）。如已离境.*此后不再提醒$/),
    '',
    'ANN：已超过建议离境日（2027-03-30）',
    expect.stringMatching(/此后不再提醒$/),
    '',
  ])
})

test('each morning the server tells of stays that end soon, and of shared travelers on the day before they are deleted', async () => {
  const trip = (daysFromNow: number) => ({ ...form, arrivalDate: dayInMalaysia(Date.now() + daysFromNow * DAY_MS) })
  const travelers = [{ profileKey: 'later', updatedAt: 1, form: { ...trip(3), passportNo: 'E3' } }]
  await call('supervisor', 'PUT', TRAVELERS, { travelers })
  const { token } = await call('parent', 'POST', '/user/mdac/prefill-share', { form: trip(-21) })
  await call('supervisor', 'POST', `/user/mdac/prefill-share/${token}/accept`)
  vi.useFakeTimers({ now: Date.now(), toFake: ['Date', 'setInterval', 'clearInterval'] })
  await api.listen({ port: 0 })
  const { expiresAt } = (await listOf('supervisor')).find(each => each.expiresAt)!
  // Noon in Malaysia, whenever this test runs.
  vi.setSystemTime(Date.parse(`${dayInMalaysia(Date.parse(expiresAt!))}T12:00+08:00`) - 3 * DAY_MS)
  const told: string[][] = []
  for (let day = 0; day < 2; day++) {
    await vi.advanceTimersByTimeAsync(DAY_MS)
    const { list } = await call('supervisor', 'GET', '/user/notifications/system-messages')
    told.push(list.map(({ title, body }: { title: string; body: string }) => `${title} ${body}`))
  }
  const [deletion, leaveIn] = [
    expect.stringContaining('将于'),
    (days: number) => expect.stringContaining(`还剩 ${days} 天`),
  ]
  expect(told).toEqual([[leaveIn(3)], [deletion, leaveIn(2)]])
})

test('only administrators see assisted requests, and settle each once', async () => {
  await call('merchant', 'POST', '/user/mdac/admin-submit', { form, label: '林晓雯' })
  expect((await call('supervisor', 'GET', '/admin/mdac/submits')).httpStatus).toBe(403)
  const path = `/admin/mdac/submits/${(await call('admin', 'GET', '/admin/mdac/submits')).items[0].id}`
  await call('admin', 'PATCH', path, { status: 'done', mdacPin: 'X1' })
  expect((await call('admin', 'PATCH', path, { status: 'cancelled' })).httpStatus).toBe(409)
  expect((await call('merchant', 'GET', '/user/notifications/summary')).latest.body).toContain('PIN：X1')
})

test('a request for assistance that nobody settles is gone a month after the arrival', async () => {
  const requests = services.db.collection(AssistRequests)
  const { id, form } = requests.first({ uid: demoAccounts.promoter.id, status: 'pending' })!
  const isThere = [29, 31].map(days => {
    vi.useFakeTimers({ now: Date.parse(form.arrivalDate) + days * DAY_MS, toFake: ['Date'] })
    services.expiry.endOverdue()
    return requests.count({ id }) > 0
  })
  expect(isThere).toEqual([true, false])
})
