/** What the level test reads without an account: no token, no device headers. */
import { answerError, readAnswerBody } from '@/api/api-error'
import { buildApiUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { isSuccess } from '@/api/request'
import { atLeastZero, toRecord } from '@/base/fields'
import type { BankQuestionsAnswer } from '@/model/level-test/bank-answers'
import type { BankQuery } from '@/model/level-test/banks/bank-filter'
import { listBankQuestions } from '@/model/level-test/calls'
import { toCefrQuestions, type CefrQuestion } from '@/model/level-test/questions'
import { CEFR_SECTION_KEYS } from '@/model/level-test/sections'
import { sendRequest } from '@/phone/network/http'

const READ_TIMEOUT_MS = 45_000
const WHOLE_BANK_TIMEOUT_MS = 60_000

interface BankRead {
  readonly ok: boolean
  readonly list: readonly CefrQuestion[]
  readonly total: number
  /** The server reported questions but sent none. */
  readonly incomplete?: boolean
  readonly error?: unknown
}

export const FAILED_BANK_READ: BankRead = { ok: false, list: [], total: 0 }

export async function cefrPublicGet<Answer>(path: string, timeout = READ_TIMEOUT_MS): Promise<Answer> {
  const { statusCode, data } = await sendRequest({
    url: buildApiUrl(path),
    timeout,
    headers: { 'Content-Type': 'application/json' },
  })
  const body = readAnswerBody(data)
  if (!isSuccess(statusCode)) throw answerError(statusCode, body)
  return body as Answer
}

function normalizeBankListResponse(body: unknown): BankRead {
  const answer = toRecord(body)
  const list = toCefrQuestions(answer.list)
  const total = atLeastZero(answer.total) || list.length
  if (!list.length && total > 0) return { ok: false, list, total, incomplete: true }
  return { ok: Array.isArray(answer.list), list, total }
}

/** Never rejects. */
async function fetchPublicBankQuestions(
  bankKey: string,
  query: BankQuery,
  { timeout = READ_TIMEOUT_MS } = {},
): Promise<BankRead> {
  if (!bankKey) return FAILED_BANK_READ
  try {
    const { path } = requestOf(listBankQuestions, { bankKey, ...query })
    const read = normalizeBankListResponse(await cefrPublicGet<BankQuestionsAnswer>(path, timeout))
    return read.incomplete ? { ...read, error: new Error('题库列表不完整') } : read
  } catch (error) {
    return { ...FAILED_BANK_READ, error }
  }
}

/** Page by page. What has come before one of them fails still makes a paper. */
async function fetchSection(bankKey: string, query: BankQuery): Promise<CefrQuestion[]> {
  const found: CefrQuestion[] = []
  for (;;) {
    const offset = found.length || undefined
    const { list, total } = await fetchPublicBankQuestions(bankKey, { ...query, offset })
    // A server that knows no offset sends its first page again.
    if (!list.length || list[0]!.poolId === found[0]?.poolId) return found
    found.push(...list)
    if (found.length >= total) return found
  }
}

async function fetchPublicBankQuestionsBySection(bankKey: string, query: BankQuery): Promise<BankRead> {
  const list: CefrQuestion[] = []
  for (const section of CEFR_SECTION_KEYS) list.push(...(await fetchSection(bankKey, { ...query, section })))
  return { ok: list.length > 0, list, total: list.length }
}

/** Small answers first; one large one only when they bring nothing. */
async function fetchBankPool(bankKey: string, filter: BankQuery): Promise<BankRead> {
  const bySection = await fetchPublicBankQuestionsBySection(bankKey, { ...filter, limit: 200 })
  return bySection.ok
    ? bySection
    : fetchPublicBankQuestions(bankKey, { ...filter, limit: 5000 }, { timeout: WHOLE_BANK_TIMEOUT_MS })
}

export function fetchApprovedBankPool(bankKey: string): Promise<BankRead> {
  return fetchBankPool(bankKey, { auditFilter: 'approved', excludePending: true })
}

export function fetchWholeBankPool(bankKey: string): Promise<BankRead> {
  return fetchBankPool(bankKey, { auditFilter: 'all', excludePending: false })
}
