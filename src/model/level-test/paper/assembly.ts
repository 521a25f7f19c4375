/** Draws a paper from the approved questions of a bank, and of the bank that it borrows from. */
import { shuffleArrayCopy } from '@/base/lists'
import type { CefrBank } from '../banks/built-in-banks'
import type { BankCategory } from '../categories'
import { isSpeakingWordRead, isTypedWord } from '../question-kinds'
import { cleanQuestionStem, listeningTargetText } from '../question-texts'
import { byPoolSeq, filledTexts, isLegacySectionQuestion, isUsableBankQuestion, type CefrQuestion } from '../questions'
import type { CefrSectionParams } from '../section-params'
import { CEFR_SECTIONS, isCefrSection, type CefrSectionKey } from '../sections'
import { completeExamQuestion } from './completion'

export const FULL_PAPER_SIZE = 40

export interface CefrPaperQuestion extends CefrQuestion {
  readonly section: CefrSectionKey
  /** Its place in the paper, from 1. `examId` says the same. */
  readonly id: number
  readonly examId: number
}

interface AssembledPaper {
  readonly questions: readonly CefrPaperQuestion[]
  readonly isFullPaper: boolean
  readonly missingCount: number
}

/** What is known of a bank's pool after it was read. */
export interface PoolReport {
  readonly poolSize: number
  /** Also true when the cache stood in for the server. */
  readonly serverReachable: boolean
  readonly serverApprovedCount: number
  readonly serverReportedTotal: number
  readonly sectionApproved: Readonly<Record<CefrSectionKey, number>>
}

/** Its `ageKey` holds the bank key. */
export interface CefrPaper extends Omit<CefrBank, 'questions'>, AssembledPaper, PoolReport {
  readonly bankKey: string
  readonly cefrLevel: string
  /** "" with any question; else "network", "approved_empty", "section_missing:speaking,writing" or "paper_empty". */
  readonly loadError: string
  readonly examSeed: number
}

interface CappedPool {
  readonly questions: readonly CefrQuestion[]
  /** Only so many of each section can be drawn, the lowest numbers first. 0: all. */
  readonly cap: number
}

export interface PaperSources {
  readonly own: CappedPool
  /** `share` is in percent of each section. */
  readonly linked?: CappedPool & { readonly share: number }
  readonly categories: readonly BankCategory[]
  readonly params: CefrSectionParams
}

function duplicateKeyOf(question: CefrQuestion): string {
  const { section, options } = question
  if (!isCefrSection(section) || filledTexts(options).length) {
    return [section, question.stem, ...options.map(option => option.trim()), question.answer].join('|')
  }
  const category = question.subCategoryId || question.categoryId || question.category
  return [section, question.vocabWord.trim() || question.poolId, category].join('|')
}

/** Where questions are equal, the first one stays. */
export function cleanAndDedupeQuestions(questions: readonly CefrQuestion[]): CefrQuestion[] {
  const byKey = new Map<string, CefrQuestion>()
  for (const question of questions) {
    if (isLegacySectionQuestion(question)) continue
    const cleaned = { ...question, stem: cleanQuestionStem(question.stem) }
    const key = duplicateKeyOf(cleaned)
    if (byKey.has(key)) continue
    const listenText = question.listenText?.trim() || listeningTargetText(cleaned)
    byKey.set(key, { ...cleaned, listenText, poolId: question.poolId || `u-${key.slice(0, 12)}` })
  }
  return [...byKey.values()]
}

export function usableQuestionsOf(questions: readonly CefrQuestion[]): CefrQuestion[] {
  return cleanAndDedupeQuestions(questions.filter(isUsableBankQuestion))
}

function shuffleQuestionOptions(question: CefrQuestion): CefrQuestion {
  const correct = question.options[question.answer]
  if (question.options.length < 2 || correct === undefined) return question
  const order = shuffleArrayCopy([...question.options.keys()])
  const options = order.map(index => question.options[index]!)
  const optionImages = order.map(index => question.optionImages?.[index] ?? '')
  return { ...question, options, answer: options.indexOf(correct), ...(optionImages.some(Boolean) && { optionImages }) }
}

/** The word of a very small sub-category gets no options, and could only be skipped. */
function canBeAnswered(question: CefrQuestion): boolean {
  return isSpeakingWordRead(question) || isTypedWord(question) || filledTexts(question.options).length > 0
}

export function assembleCefrPaper({ own, linked, categories, params }: PaperSources): AssembledPaper {
  const ownPool = usableQuestionsOf(own.questions)
  const linkedPool = usableQuestionsOf(linked?.questions ?? [])
  const completionPool = cleanAndDedupeQuestions([...ownPool, ...linkedPool])

  function pickFromPool(candidates: CefrQuestion[], cap: number, count: number): CefrQuestion[] {
    const picked: CefrQuestion[] = []
    for (const candidate of shuffleArrayCopy(candidates.sort(byPoolSeq).slice(0, cap > 0 ? cap : undefined))) {
      if (picked.length === count) break
      const completed = completeExamQuestion(candidate, completionPool, categories, params)
      if (canBeAnswered(completed)) picked.push(shuffleQuestionOptions(completed))
    }
    return picked
  }

  /** Neither bank makes up for what the other lacks. */
  function pickSectionQuestions(section: CefrSectionKey, count: number): CefrQuestion[] {
    const ofSection = (pool: readonly CefrQuestion[]) => pool.filter(question => question.section === section)
    if (!linked || !linkedPool.length) return pickFromPool(ofSection(ownPool), own.cap, count)
    const linkedCount = Math.min(count, Math.round((linked.share * count) / 100))
    const ownPicks = pickFromPool(ofSection(ownPool), own.cap, count - linkedCount)
    const others = ofSection(linkedPool).filter(question => !ownPicks.some(pick => pick.poolId === question.poolId))
    return shuffleArrayCopy([...ownPicks, ...pickFromPool(others, linked.cap, linkedCount)])
  }

  const questions = CEFR_SECTIONS.flatMap(({ key, count }) =>
    pickSectionQuestions(key, count).map(question => ({ ...question, section: key })),
  ).map((question, index) => ({ ...question, id: index + 1, examId: index + 1 }))
  const missingCount = Math.max(0, FULL_PAPER_SIZE - questions.length)
  return { questions, isFullPaper: missingCount === 0, missingCount }
}

/** Why a paper has no question. */
export function emptyPaperError(pool: PoolReport): string {
  if (!pool.serverReachable) return 'network'
  if (!pool.poolSize) return 'approved_empty'
  const missing = CEFR_SECTIONS.map(section => section.key).filter(key => !pool.sectionApproved[key])
  return missing.length ? `section_missing:${missing.join(',')}` : 'paper_empty'
}
