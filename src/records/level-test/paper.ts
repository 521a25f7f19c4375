/** Builds a test paper. This brings the built-in banks along, so only the exam and the bank manager import it. */
import type { CefrBand } from '@/model/level-test/bands'
import { BUILT_IN_BANK_BY_KEY, type CefrBank } from '@/model/level-test/banks/built-in-banks'
import { defaultBankCategories } from '@/model/level-test/categories'
import {
  assembleCefrPaper,
  cleanAndDedupeQuestions,
  emptyPaperError,
  FULL_PAPER_SIZE,
  usableQuestionsOf,
  type CefrPaper,
  type PaperSources,
  type PoolReport,
} from '@/model/level-test/paper/assembly'
import type { CefrQuestion } from '@/model/level-test/questions'
import {
  effectiveLinkedBankKey,
  inferSectionParamsFromQuestions,
  normalizeLinkedBankRatio,
  sectionParamsForAgeKey,
} from '@/model/level-test/section-params'
import { bySection } from '@/model/level-test/sections'
import { cacheApprovedPoolIds, readApprovedPoolIds } from './approved-ids'
import { cefrBankKeyForAge, cefrBankKeyForLevel, findRuntimeCefrBand, resolveCefrBankKey } from './bands'
import { FAILED_BANK_READ, fetchApprovedBankPool, fetchWholeBankPool } from './public-reads'

interface ExamPool extends PoolReport {
  readonly merged: readonly CefrQuestion[]
}

export function getBuiltInCefrBank(key: string): (CefrBank & { readonly bankKey: string }) | undefined {
  const bankKey = cefrBankKeyForAge(key)
  const bank = BUILT_IN_BANK_BY_KEY.get(bankKey)
  return bank && { ...bank, ageKey: key, bankKey }
}

function approved(question: CefrQuestion, auditPassAt: string): CefrQuestion {
  return { ...question, auditApproved: true, auditPassAt, pendingCorrection: false }
}

function poolOf(
  merged: readonly CefrQuestion[],
  serverReachable: boolean,
  approvedCount: number,
  reportedTotal: number,
): ExamPool {
  return {
    merged,
    poolSize: merged.length,
    serverReachable: serverReachable || merged.length > 0,
    serverApprovedCount: approvedCount,
    serverReportedTotal: reportedTotal,
    sectionApproved: bySection(section => merged.filter(question => question.section === section).length),
  }
}

/** The built-in questions that are approved, and those that only the server has. */
async function loadCefrExamPool(bankKey: string, bank: CefrBank): Promise<ExamPool> {
  const cachedIds = readApprovedPoolIds(bankKey)
  const cached = cleanAndDedupeQuestions(
    bank.questions.filter(question => cachedIds.has(question.poolId)).map(each => approved(each, 'cache-approved')),
  )
  if (cached.length >= FULL_PAPER_SIZE) return poolOf(cached, true, cached.length, cached.length)

  const approvedRead = await fetchApprovedBankPool(bankKey)
  const wholeRead = approvedRead.list.length ? FAILED_BANK_READ : await fetchWholeBankPool(bankKey)
  const fromServer = usableQuestionsOf([...approvedRead.list, ...wholeRead.list]).map(question =>
    approved(question, question.auditPassAt || 'server-approved'),
  )
  const passTimes = new Map(fromServer.map(question => [question.poolId, question.auditPassAt]))
  const builtIn = bank.questions.flatMap(question => {
    const passTime = passTimes.get(question.poolId)
    return passTime ? [approved(question, passTime)] : []
  })
  const builtInIds = new Set(builtIn.map(question => question.poolId))
  const merged = cleanAndDedupeQuestions([...builtIn, ...fromServer.filter(each => !builtInIds.has(each.poolId))])
  cacheApprovedPoolIds(bankKey, [...passTimes.keys()])

  const reportedTotal = Math.max(...[approvedRead, wholeRead].flatMap(read => [read.total, read.list.length]))
  return poolOf(merged.length ? merged : cached, approvedRead.ok || wholeRead.ok, fromServer.length, reportedTotal)
}

const poolCapOf = (band: CefrBand | undefined, bank: CefrBank) => band?.poolCap ?? band?.vocabCap ?? bank.poolCap

async function loadLinkedPool(bankKey: string, band: CefrBand | undefined): Promise<PaperSources['linked']> {
  const key = effectiveLinkedBankKey(bankKey, band?.linkedBankKey)
  const share = normalizeLinkedBankRatio(band?.linkedBankRatio).linked
  const bank = getBuiltInCefrBank(key)
  if (!bank || !share) return undefined
  const { merged } = await loadCefrExamPool(key, bank)
  return { questions: merged, cap: poolCapOf(findRuntimeCefrBand(key), bank), share }
}

/** Undefined for a key that names no bank. A failed read never rejects: it ends in `loadError`. */
export async function buildCefrPaper(ageKey: string, cefrLevel = ''): Promise<CefrPaper | undefined> {
  const bankKey = resolveCefrBankKey(ageKey, cefrLevel)
  const bank = getBuiltInCefrBank(bankKey)
  if (!bank) return undefined
  const { merged, ...report } = await loadCefrExamPool(bankKey, bank)
  const band = [bankKey, cefrBankKeyForLevel(cefrLevel), ageKey, cefrBankKeyForAge(ageKey)]
    .map(findRuntimeCefrBand)
    .find(Boolean)
  const paper = assembleCefrPaper({
    own: { questions: merged, cap: poolCapOf(band, bank) },
    linked: merged.length < FULL_PAPER_SIZE ? await loadLinkedPool(bankKey, band) : undefined,
    categories: defaultBankCategories(),
    params: sectionParamsForAgeKey(bankKey, band?.sectionParams ?? inferSectionParamsFromQuestions(merged)),
  })
  return {
    ...bank,
    ...report,
    ...paper,
    bankKey,
    cefrLevel: cefrLevel || bank.cefr,
    loadError: paper.questions.length ? '' : emptyPaperError(report),
    examSeed: Date.now(),
  }
}
