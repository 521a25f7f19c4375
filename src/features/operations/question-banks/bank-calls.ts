/** The administrator's calls about bands and the server's copies of the question banks. */
import { atLeastZero, toList, toNumber } from '@/base/fields'
import { toCefrBands, type CefrBand } from '@/model/level-test/bands'
import type { BankStatusAnswer, BulkApprovalAnswer } from '@/model/level-test/bank-answers'
import type { BankQuery } from '@/model/level-test/banks/bank-filter'
import type { CefrBank } from '@/model/level-test/banks/built-in-banks'
import {
  approveQuestions,
  changeQuestion,
  checkSeed,
  listBandsForStaff,
  listBankCategories,
  listBankQuestionsForStaff,
  readBankStatus,
  saveBand,
  seedBank,
  type BandSettings,
  type QuestionChanges,
  type SeedFields,
} from '@/model/level-test/calls'
import type { BankCategory } from '@/model/level-test/categories'
import { toCefrQuestions, type CefrQuestion } from '@/model/level-test/questions'
import { send } from '@/session/auth-request'

export interface QuestionPage {
  readonly list: readonly CefrQuestion[]
  readonly total: number
  /** 0 when the server has no copy of the bank. */
  readonly poolSize: number
}

/**
 * Rows from the server become bands through `toCefrBands`, the same conversion that `patchBand`
 * uses, so a saved band can take the place of a listed one.
 */
export async function fetchAdminBands(): Promise<CefrBand[]> {
  return toCefrBands((await send(listBandsForStaff)).list)
}

/**
 * The answer holds one `item`, which is wrapped in a list to pass through `toCefrBands` and then
 * unwrapped. The result is undefined when the conversion yields no band, so callers have to allow
 * for that.
 */
export async function patchBand(
  ageKey: string,
  settings: BandSettings & { revision?: number },
): Promise<CefrBand | undefined> {
  return toCefrBands([(await send(saveBand, { ageKey, ...settings })).item])[0]
}

export async function fetchAdminBankCategories(): Promise<readonly BankCategory[]> {
  return toList((await send(listBankCategories)).list)
}

export async function fetchBankStatus(bankKey: string): Promise<BankStatusAnswer> {
  const status = await send(readBankStatus, { bankKey })
  // Only these two fields are handed on, each through its number helper, and not the raw answer.
  return { poolSize: atLeastZero(status.poolSize), bankRevision: toNumber(status.bankRevision) }
}

/**
 * `countLostApprovals` and `seedLocalBank` both send what is built here, so the count is about
 * exactly the copy that the seeding would store. Fields are picked by name: a new field of a bank
 * reaches the server only once it is added to both lists.
 */
function seedOf(bankKey: string, bank: CefrBank): SeedFields {
  const { ageKey, ageLabel, cefr, cefrNote, timeLimitMin, poolCap, bankRevision, questions } = bank
  const sent = { ageKey, ageLabel, cefr, cefrNote, timeLimitMin, poolCap, bankRevision, questions }
  return { bankKey, ...sent, forceReplace: true }
}

/** Replaces the server's copy, and with it every approval, unless the server keeps those of unchanged questions. */
export function seedLocalBank(bankKey: string, bank: CefrBank): Promise<unknown> {
  return send(seedBank, seedOf(bankKey, bank))
}

/** How many approvals a seeding would end, those of questions that it removes included. Rejects where the server can't tell. */
export async function countLostApprovals(bankKey: string, bank: CefrBank): Promise<number> {
  return (await send(checkSeed, seedOf(bankKey, bank))).lostApprovals
}

/**
 * Flags are sent as numbers, and only where they depart from the server's default. `{ pendingOnly:
 * true, excludePending: false }` sends 1 and 0, whereas an empty query sends undefined for both. A
 * `seq` of 0 counts as no filter.
 */
export async function listLocalBankQuestions(bankKey: string, query: BankQuery = {}): Promise<QuestionPage> {
  const { section, seq, keyword, poolId, offset, limit, auditFilter, category, categoryId, subCategoryId } = query
  const answer = await send(listBankQuestionsForStaff, {
    bankKey,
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
  return {
    list: toCefrQuestions(answer.list),
    total: atLeastZero(answer.total),
    poolSize: atLeastZero(answer.poolSize),
  }
}

/**
 * Callers name the questions by id or describe them by a query. The query travels nested and
 * unchanged, without the flag conversion of `listLocalBankQuestions`.
 */
export function approveLocalBankQuestionsBulk(
  bankKey: string,
  which: { poolIds: readonly string[] } | { query: BankQuery },
): Promise<BulkApprovalAnswer> {
  return send(approveQuestions, { bankKey, ...which })
}

/**
 * The changes lie beside the two keys in one flat body. Pass only what was edited, since a field
 * that is sent may overwrite a colleague's newer value.
 */
export function updateLocalBankQuestion(bankKey: string, poolId: string, changes: QuestionChanges): Promise<unknown> {
  return send(changeQuestion, { bankKey, poolId, ...changes })
}
