import { readFileSync } from 'node:fs'
import sharp from 'sharp'
import { afterEach, expect, test, vi } from 'vitest'
import { openTestServer } from '../core/test-server'
import { Reviews } from '../reviews/records'
import { translate } from '../reviews/translations'
import { SAMPLE_TEXTS } from '../translation/review-samples'
import { addUse, useOf } from './usage'

const { api, as, services } = await openTestServer()
const imageBase64 = (await sharp('server/demo/media/scenes/school-lake.svg').png().toBuffer()).toString('base64')

async function call(route: string, payload?: object, by: Parameters<typeof as>[0] = 'admin') {
  const [method, url] = route.split(' ') as ['GET', string]
  const answer = await api.inject({ method, url, payload, headers: as(by) })
  return { status: answer.statusCode, ...answer.json() }
}
const save = (settings: object) => call('PUT /admin/system-settings', settings)

afterEach(() => void vi.useRealTimers())

test('a key is kept, but is in no answer and nowhere in the clear', async () => {
  await save({ baiduOcrApiKey: 'open-sesame' })
  const answer = await save({ baiduOcrApiKey: '' })
  expect(answer.settings).toMatchObject({ baiduOcrApiKeyConfigured: true, baiduOcrSecretKeyConfigured: false })
  expect(answer.settings).not.toHaveProperty('baiduOcrApiKey')
  const { file } = services.db
  expect([file, `${file}-wal`].some(part => readFileSync(part).includes('open-sesame'))).toBe(false)
})

test.each([{ imgUserDaily: '' }, { smsPerDay: '1.5' }, { smsCodeTtlSec: 0 }, { passportOcrProviderOrder: 'other' }])(
  '%j is refused, and with it the whole save',
  async wrong => {
    expect(await save({ ...wrong, enrollmentOrderEnabled: false })).toMatchObject({ status: 400 })
    expect(await call('GET /app/config')).toMatchObject({ enrollmentOrderEnabled: true })
  },
)

test('each of the two public switches is set by itself', async () => {
  await save({ levelTestOpen: false })
  await save({ enrollmentOrderEnabled: false })
  expect(await call('GET /app/config')).toMatchObject({ enrollmentOrderEnabled: false, levelTestOpen: false })
  await save({ enrollmentOrderEnabled: true, levelTestOpen: true })
})

test('scans are limited by kind and class of user, and counted for the first provider that is on', async () => {
  const scan = async (kind: string, by: 'parent' | 'agent') =>
    (await call(`POST /mdac/${kind}-ocr-json`, { imageBase64 }, by)).status
  await save({ passportUserDaily: 1, passportOcrProviderOrder: 'tencent,aliyun,baidu', tencentOcrEnabled: false })
  expect([await scan('passport', 'parent'), await scan('passport', 'parent')]).toEqual([200, 429])
  expect([await scan('passport', 'agent'), await scan('idcard', 'parent')]).toEqual([200, 200])
  await save({ passportRateLimitEnabled: false })
  expect(await scan('passport', 'parent')).toBe(200)
  expect((await call('GET /admin/passport-ocr-quota')).items).toMatchObject([
    { totalUsed: 0 },
    { totalUsed: 0 },
    { id: 'aliyun', monthUsed: 3, totalUsed: 3 },
  ])
})

test('the uses of a day and a month begin at midnight in Malaysia', () => {
  const useAt = (now: string, amount: number) => {
    vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] })
    addUse(services.db, 'midnight', amount)
  }
  useAt('2026-06-30T23:00+08:00', 5)
  useAt('2026-07-01T01:00+08:00', 1)
  expect(useOf(services.db, 'midnight')).toEqual({ today: 1, month: 1, total: 6 })
})

test('pictures in a chat are limited', async () => {
  await save({ imgUserPerMinute: 1 })
  const { conversation } = await call('GET /cs/conversation/mine', undefined, 'parent')
  const send = () => call(`POST /cs/conversations/${conversation.id}/messages/image-json`, { imageBase64 }, 'parent')
  expect([await send(), await send()]).toMatchObject([{ status: 200 }, { error: 'MEDIA_LIMIT' }])
})

test.each([
  [{ dailyCharLimit: 30 }, 'ready'],
  [{}, 'quota_paused'],
  [{ paidEnabled: true }, 'ready'],
  [{ autoEnabled: false }, 'pending'],
])('after the change %j a translation is %s', async (change, translationStatus) => {
  await call('PUT /admin/translate-settings', change)
  expect(translate(services.db, SAMPLE_TEXTS.friends[0])).toMatchObject({ translationStatus })
})

test('clearing the audits takes reviews and submissions, and leaves what is published', async () => {
  const published = async () => (await call('GET /institutions/public')).list.map(({ id }: { id: number }) => id)
  const before = await published()
  const userReviews = services.db.collection(Reviews).count()
  expect(await call('POST /admin/clear-all-audit-records', {})).toMatchObject({ status: 400 })
  expect(await call('POST /admin/clear-all-audit-records', { confirm: true })).toMatchObject({
    counts: { userReviews },
  })
  expect(await call('GET /admin/institutions/pending')).toMatchObject({ list: [] })
  expect(await published()).toEqual(before)
  const { counts } = await call('POST /admin/clear-all-audit-records', { confirm: true })
  expect(new Set(Object.values(counts))).toEqual(new Set([0]))
})
