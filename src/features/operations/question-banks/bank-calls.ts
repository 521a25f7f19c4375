/** The administrator's calls about bands and the server's copies of the question banks. */
import { appendQueryParams } from '@/api/query'
import { atLeastZero, toList, toNumber, type LooseRecord } from '@/base/fields'
import { toCefrBands, type CefrBand } from '@/model/level-test/bands'
import type {
  AdminBankQuestionsAnswer,
  BandListAnswer,
  BankCategoriesAnswer,
  BankStatusAnswer,
  BulkApprovalAnswer,
  SavedBandAnswer,
  SeedCheckAnswer,
} from '@/model/level-test/bank-answers'
import type { BankQuery } from '@/model/level-test/banks/bank-filter'
import type { CefrBank } from '@/model/level-test/banks/built-in-banks'
import type { BankCategory } from '@/model/level-test/categories'
import { toCefrQuestions, type CefrQuestion } from '@/model/level-test/questions'
import { authApiRequest } from '@/session/auth-request'

export interface QuestionPage {
  readonly list: readonly CefrQuestion[]
  readonly total: number
  /** 0 when the server has no copy of the bank. */
  readonly poolSize: number
}

const bankPath = (bankKey: string) => `/admin/cefr/local-bank/${encodeURIComponent(bankKey)}`
const questionPath = (bankKey: string, poolId: string) => `${bankPath(bankKey)}/questions/${encodeURIComponent(poolId)}`

export async function fetchAdminBands(): Promise<CefrBand[]> {
  return toCefrBands((await authApiRequest<BandListAnswer>({ path: '/admin/cefr/bands' })).list)
}

export async function patchBand(ageKey: string, data: LooseRecord): Promise<CefrBand | undefined> {
  const path = `/admin/cefr/bands/${encodeURIComponent(ageKey)}`
  return toCefrBands([(await authApiRequest<SavedBandAnswer>({ path, method: 'PATCH', data })).item])[0]
}

export async function fetchAdminBankCategories(): Promise<readonly BankCategory[]> {
  return toList((await authApiRequest<BankCategoriesAnswer>({ path: '/admin/cefr/bank-categories' })).list)
}

export async function fetchBankStatus(bankKey: string): Promise<BankStatusAnswer> {
  const status = await authApiRequest<BankStatusAnswer>({ path: `${bankPath(bankKey)}/status` })
  return { poolSize: atLeastZero(status.poolSize), bankRevision: toNumber(status.bankRevision) }
}

function seedBodyOf({ ageKey, ageLabel, cefr, cefrNote, timeLimitMin, poolCap, bankRevision, questions }: CefrBank) {
  return { ageKey, ageLabel, cefr, cefrNote, timeLimitMin, poolCap, bankRevision, questions, forceReplace: true }
}

/** Replaces the server's copy, and with it every approval, unless the server keeps those of unchanged questions. */
export function seedLocalBank(bankKey: string, bank: CefrBank): Promise<unknown> {
  return authApiRequest<unknown>({ path: `${bankPath(bankKey)}/seed`, method: 'POST', data: seedBodyOf(bank) })
}

/** How many questions a seeding would send back to the audit. Rejects where the server can't tell. */
export async function countLostApprovals(bankKey: string, bank: CefrBank): Promise<number> {
  const path = `${bankPath(bankKey)}/seed-check`
  return (await authApiRequest<SeedCheckAnswer>({ path, method: 'POST', data: seedBodyOf(bank) })).lostApprovals
}

export function clearLocalBank(bankKey: string, confirmText: string): Promise<unknown> {
  return authApiRequest<unknown>({ path: `${bankPath(bankKey)}/clear`, method: 'POST', data: { confirmText } })
}

export async function listLocalBankQuestions(bankKey: string, query: BankQuery = {}): Promise<QuestionPage> {
  const { section, seq, keyword, poolId, offset, limit, auditFilter, category, categoryId, subCategoryId } = query
  const path = appendQueryParams(`${bankPath(bankKey)}/questions`, {
    section,
    seq: seq || undefined,
    keyword,
    poolId,
    offset,
    limit,
    pendingOnly: query.pendingOnly ? 1 : undefined,
    excludePending: query.excludePending === false ? 0 : undefined,
    auditFilter,
    category,
    categoryId,
    subCategoryId,
  })
  const answer = await authApiRequest<AdminBankQuestionsAnswer>({ path })
  return {
    list: toCefrQuestions(answer.list),
    total: atLeastZero(answer.total),
    poolSize: atLeastZero(answer.poolSize),
  }
}

export function approveLocalBankQuestionsBulk(
  bankKey: string,
  data: { poolIds: readonly string[] } | { query: BankQuery },
): Promise<BulkApprovalAnswer> {
  return authApiRequest<BulkApprovalAnswer>({ path: `${bankPath(bankKey)}/approve-bulk`, method: 'POST', data })
}

export function auditLocalBankQuestion(
  bankKey: string,
  poolId: string,
  step: 'approve' | 'mark-pending' | 'restore',
): Promise<unknown> {
  return authApiRequest<unknown>({ path: `${questionPath(bankKey, poolId)}/${step}`, method: 'POST' })
}

/** The server keeps every field that is left out. */
export function updateLocalBankQuestion(
  bankKey: string,
  poolId: string,
  data: Partial<CefrQuestion>,
): Promise<unknown> {
  return authApiRequest<unknown>({ path: questionPath(bankKey, poolId), method: 'PUT', data })
}

export function deleteLocalBankQuestion(bankKey: string, poolId: string): Promise<unknown> {
  return authApiRequest<unknown>({ path: questionPath(bankKey, poolId), method: 'DELETE' })
}
