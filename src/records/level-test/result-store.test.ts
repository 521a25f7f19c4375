import { beforeEach, expect, test, vi } from 'vitest'
import { toShownResult } from '@/model/level-test/results/result-record'
import { buildAssessmentResult } from '@/model/level-test/results/scoring'
import { showToast } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { getCefrGuestTicket } from './guest-ticket'
import { fetchWholeResult, readLastResult, saveAssessmentResult, sendUnsentResults } from './result-store'
import { getCefrActiveProfileId, getCefrSessionMode, setCefrActiveProfileId, setCefrSessionMode } from './session-keys'

const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  getUserOwnerKey: () => signedIn.as,
  getCurrentUser: () => ({}),
}))
vi.mock('@/base/log')
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const empty = buildAssessmentResult({ ageKey: '5-6', timeLimitSec: 600, elapsedSec: 1, questions: [], answers: [] })
const finish = (finishedAt: number) => saveAssessmentResult({ ...empty, finishedAt }, '7', 'u1')
const finishedAtOf = (request: { data?: unknown }) => (request.data as typeof empty).finishedAt

beforeEach(() => {
  signedIn.as = 'u1'
  for (const key of storage.keys()) storage.remove(key)
})

test('a learner keeps the result, whoever was chosen or signed in meanwhile in another window', async () => {
  setServer(() => ({ status: 200 }))
  setCefrSessionMode('guest')
  await finish(1)
  signedIn.as = 'u2'
  await finish(2)
  expect(requests.map(finishedAtOf)).toEqual([1])
  signedIn.as = 'u1'
  await sendUnsentResults()
  expect(requests.map(finishedAtOf)).toEqual([1, 2])
})

test('a result that could not be sent waits for its own account, and a refused one holds up no other', async () => {
  setCefrSessionMode('account')
  setServer(noNetwork)
  await finish(1)
  await finish(2)
  expect(readLastResult()?.finishedAt).toBe(2)

  setServer(request => ({ status: finishedAtOf(request) === 1 ? 404 : 200 }))
  signedIn.as = 'u2'
  await sendUnsentResults()
  signedIn.as = 'u1'
  await finish(3)
  await sendUnsentResults()
  expect(requests.map(finishedAtOf)).toEqual([1, 2, 3, 1])
})

test.each([
  [403, 'READ_ONLY', '配偶档案仅可查看'],
  [404, 'NOT_FOUND', '学习档案已不存在'],
])(
  'a result whose profile can’t take it (%i) stays on the phone, and the parent hears so once',
  async (status, error, text) => {
    vi.mocked(showToast).mockClear()
    setCefrSessionMode('account')
    setServer(() => ({ status, data: { error } }))
    await finish(1)
    await sendUnsentResults()
    expect([requests.length, readLastResult()?.finishedAt]).toEqual([1, 1])
    expect(vi.mocked(showToast).mock.calls).toEqual([[expect.stringContaining(text), expect.anything()]])
  },
)

test.each([true, false])(
  'an older result opens as itself where the server sends them all (with ids: %s)',
  async hasIds => {
    const rows = [3, 2, 1].map(at => ({ ...empty, finishedAt: at, details: [{}], ...(hasIds && { id: at }) }))
    setServer(() => ({ data: { list: rows } }))
    const older = toShownResult({ ...rows[1], details: undefined })
    expect(await fetchWholeResult(older, '7')).toMatchObject({ finishedAt: 2, details: [{ index: 0 }] })
  },
)

test('the choice of a profile outlasts a sign-out, and holds for nobody else', () => {
  setCefrSessionMode('account')
  setCefrActiveProfileId('7')
  const choice = () => [getCefrSessionMode(), getCefrActiveProfileId()]
  signedIn.as = 'anonymous'
  expect(choice()).toEqual(['guest', ''])
  signedIn.as = 'u1'
  expect(choice()).toEqual(['account', '7'])
  signedIn.as = 'u2'
  setCefrSessionMode('account')
  expect(choice()).toEqual(['account', ''])
})

test('guests share one ticket until five minutes before its end', async () => {
  setServer(() => ({ data: { ticket: `t${requests.length}`, expiresInSec: requests.length === 1 ? 300 : 360 } }))
  expect(await Promise.all([getCefrGuestTicket(), getCefrGuestTicket()])).toEqual(['t1', 't1'])
  expect([await getCefrGuestTicket(), await getCefrGuestTicket()]).toEqual(['t2', 't2'])
})
