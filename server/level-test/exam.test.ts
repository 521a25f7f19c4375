import { expect, test } from 'vitest'
import { LONGEST_RECORDING_MS, PCM_BYTES_PER_MS } from '@/model/level-test/results/loudness'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { demoLearners } from '../demo/learners'
import { SpouseBindings } from '../learners/records'
import { AssessmentResults } from './result-records'

const { api, as, services } = await openTestServer()

test('speech needs an account or a ticket, speaks both languages, and the judge fails silence', async () => {
  const newTicket = async () => (await api.inject({ method: 'POST', url: '/cefr/guest-ticket' })).json().ticket
  const ticket = await newTicket()
  const speak = (query: Record<string, string>, headers = {}) => api.inject({ url: '/cefr/tts', query, headers })
  expect((await speak({ text: 'apple', guestTicket: `x${ticket}` })).statusCode).toBe(401)
  expect((await speak({ text: '评测完成', lang: 'zh' }, as('parent'))).rawPayload.length).toBeGreaterThan(20_000)
  const part = await speak({ text: 'apple', guestTicket: ticket }, { range: 'bytes=0-3' })
  expect([part.statusCode, part.body]).toEqual([206, 'RIFF'])

  async function judge(samples: Buffer) {
    const payload = { refText: 'apple', audioFormat: 'pcm', audioBase64: samples.toString('base64') }
    const headers = { 'x-cefr-guest-ticket': ticket }
    return (await api.inject({ method: 'POST', url: '/cefr/speech/evaluate-word', headers, payload })).json()
  }
  const voice = (await speak({ text: 'apple', guestTicket: ticket })).rawPayload.subarray(44)
  expect((await judge(voice)).totalScore).toBeGreaterThan(60)
  const aMinute = Buffer.alloc(LONGEST_RECORDING_MS * PCM_BYTES_PER_MS)
  expect(await judge(aMinute)).toMatchObject({ ok: true, totalScore: 0 })

  const wholeClass = await Promise.all(Array.from({ length: 30 }, newTicket))
  const heard = await Promise.all(wholeClass.map(guestTicket => speak({ text: 'apple', guestTicket })))
  expect(new Set(heard.map(({ statusCode }) => statusCode))).toEqual(new Set([200]))
})

test('however many tests a child takes, each is kept, and only the oldest lose their answers', async () => {
  const profileId = demoLearners.mother.id
  const results = services.db.collection(AssessmentResults)
  results.delete({ profileId })
  const details = [{ analysis: '错'.repeat(90_000) }]
  for (let finishedAt = 1; finishedAt <= 20; finishedAt++) {
    const payload = { profileId, finishedAt, score: 50, details }
    const answer = await api.inject({ method: 'POST', url: '/cefr/results', headers: as('parent'), payload })
    expect(answer.statusCode).toBe(200)
  }
  const kept = results.find({ profileId }, { order: 'finishedAt' }).map(({ result }) => result)
  expect([kept.length, kept[0], kept.at(-1)!.details]).toEqual([20, { profileId, finishedAt: 1, score: 50 }, details])
})

test('a result is kept once and goes with its profile; a spouse reads and adds some, and nobody else does', async () => {
  const child = demoLearners.daughter.id
  const { parent, promoter } = demoAccounts
  services.db.collection(SpouseBindings).insert({ id: promoter.id, spouseUid: parent.id })
  type Who = Parameters<typeof as>[0]
  const payload = { profileId: String(child), finishedAt: Date.now(), score: 50, deviceId: 'phone' }
  const send = (who: Who) => api.inject({ method: 'POST', url: '/cefr/results', headers: as(who), payload })
  const read = (who: Who, url = `/cefr/profiles/${child}/results`) => api.inject({ url, headers: as(who) })

  const mistakes = [{ stem: 'apple' }]
  const results = services.db.collection(AssessmentResults)
  const older = results.insert({ profileId: child, finishedAt: 1, result: { score: 40, details: mistakes } }).id
  const { id } = (await send('parent')).json()
  expect((await send('parent')).json()).toEqual({ id })
  expect((await read('promoter')).json().list[0]).toEqual({ ...payload, deviceId: undefined, id })
  const whole = `/cefr/profiles/${child}/results`
  const brief = (await read('parent', `${whole}?brief=1`)).json().list
  expect(brief.at(-1)).toEqual({ score: 40, id: older })
  expect((await read('parent', `${whole}?id=${older}`)).json().list).toEqual([
    { score: 40, details: mistakes, id: older },
  ])

  const managed = `/admin/users/${parent.id}/learner-profiles/${child}`
  const answers = await Promise.all([
    send('promoter'),
    send('agent'),
    read('agent'),
    read('promoter', `/cefr/profiles/${demoLearners.mother.id}/results`),
    read('parent', `${managed}/results`),
    read('admin', `${managed}/results`),
  ])
  expect(answers.map(answer => answer.statusCode)).toEqual([200, 404, 404, 404, 403, 200])

  await api.inject({ method: 'DELETE', url: managed, headers: as('admin') })
  expect(results.count({ profileId: child })).toBe(0)
})
