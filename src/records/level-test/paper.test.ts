/*
 * Builds papers against a mocked `sendRequest` and checks the pool, the missing questions and the
 * error code. Most cases take their questions from the real built-in bank "5-6", either as server
 * answers or through cached approved ids. Together they separate a server that can't be reached, a
 * bank with nothing approved and a bank that comes in pages.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { sendRequest } from '@/phone/network/http'
import { storage } from '@/phone/storage/storage'
import { cacheApprovedPoolIds } from './approved-ids'
import { buildCefrPaper } from './paper'

vi.mock('@/phone/network/http')
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const { questions } = BUILT_IN_BANK_BY_KEY.get('5-6')!
const send = vi.mocked(sendRequest)
const answerWith = (dataFor: (url: string) => object) =>
  send.mockImplementation(async ({ url }) => ({ statusCode: 200, data: dataFor(url), headers: new Headers() }))

beforeEach(() => {
  // Approved ids are kept in storage and would let a later test build a paper offline. Unless a
  // test sets an answer, each request fails.
  storage.remove('cefr_exam_approved_cache_v1')
  send.mockReset().mockRejectedValue(new Error('offline'))
})

test('a chosen level names the bank, and the second paper needs no server', async () => {
  answerWith(url => ({
    list: questions.filter(each => url.endsWith(each.section)).map(each => ({ ...each, auditApproved: true })),
  }))
  // The age alone would lead to another bank; the level text wins and leads to "5-6".
  expect(await buildCefrPaper('9-10', 'pre-a1（进阶）')).toMatchObject({
    bankKey: '5-6',
    isFullPaper: true,
    poolSize: 492,
  })
  expect(await buildCefrPaper('5-6')).toMatchObject({ isFullPaper: true, loadError: '' })
  // Counted over both papers: the second one added no request.
  expect(send).toHaveBeenCalledTimes(4)
})

test('without the server a few cached ids still give a short paper', async () => {
  // With no cached ids either, there is nothing to build from.
  expect((await buildCefrPaper('5-6'))?.loadError).toBe('network')
  cacheApprovedPoolIds(
    '5-6',
    questions.slice(0, 12).map(question => question.poolId),
  )
  // The 12 cached ids and the 28 missing questions add up to a full paper of 40.
  expect(await buildCefrPaper('5-6')).toMatchObject({ missingCount: 28, loadError: '' })
})

// An empty list is believed only if the total is 0 as well; with a total of 12 it counts as a
// failed read.
test.each([
  [{ list: [], total: 0 }, 'approved_empty'],
  [{ list: [], total: 12 }, 'network'],
])('the answer %o ends in "%s"', async (answer, loadError) => {
  answerWith(() => answer)
  expect(await buildCefrPaper('7-8')).toMatchObject({ questions: [], loadError, serverReportedTotal: answer.total })
})

test.each([true, false])('a large bank is read to its end (by a server that pages: %s)', async pages => {
  const ofSection = (url: string) =>
    Array.from({ length: 450 }, (_, at) => {
      const section = /section=(\w+)/.exec(url)![1]!
      // Each question has an id and a word of its own, so the pool size shows how many different
      // ones were read.
      return { ...questions[0]!, section, poolId: `x-${section}-${at}`, vocabWord: `word${at}`, auditApproved: true }
    })
  answerWith(url => {
    // The server that doesn't page ignores the offset and gives the same first 200 each time.
    const offset = pages ? Number(/offset=(\d+)/.exec(url)?.[1] ?? 0) : 0
    return { list: ofSection(url).slice(offset, offset + 200), total: 450 }
  })
  // Four sections of 450, read as 200, 200 and 50, make 1800. Without paging only 200 of each are
  // distinct, which makes 800.
  expect((await buildCefrPaper('9-10'))?.poolSize).toBe(pages ? 1800 : 800)
})

test('a bank that waits for its audit is no fault of the network', async () => {
  // Only addresses with "approved" in them get the empty answer; others get the whole bank.
  answerWith(url => (url.includes('approved') ? { list: [], total: 0 } : { list: questions, total: questions.length }))
  expect((await buildCefrPaper('5-6'))?.loadError).toBe('approved_empty')
})
