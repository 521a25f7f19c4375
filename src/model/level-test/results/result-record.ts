/** The result of one test, as the phone and the server keep it. */
import { isRecord, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import type { CefrScoreTier, CefrTimeTier } from '../grades'
import type { CefrQuestion } from '../questions'
import { CEFR_SECTION_KEYS, type CefrSectionKey } from '../sections'
import { toPhoneMarks, type SpeakingScore } from './pronunciation'

export type CefrSessionMode = 'guest' | 'account'
export type CommentTone = 'child' | 'adult'

/** What a result says in place of an answer that was not given. */
export const NOT_ANSWERED = '未作答'
export const NOT_TYPED = '未输入'

/** For a result that was stored without a comment: Chinese like the comments themselves. */
export const HEADLINE_WITHOUT_COMMENT = '历史评测'

export function feedbackWithoutComment(section: string, { correct, total, accuracyPct }: CountedAnswers) {
  return {
    praise: section + (correct >= 0.8 * total ? '表现不错，继续保持！' : '还有提升空间，加油！'),
    improve: `当前答对 ${correct}/${total} 题，正确率 ${accuracyPct}%。`,
    action: '建议查看下方错题解析，针对性巩固。',
  }
}

interface CountedAnswers {
  correct: number
  total: number
  accuracyPct: number
}

export interface AssessmentItemDetail {
  /** Its place in the paper, from 0. */
  readonly index: number
  readonly section: string
  readonly correct: boolean
  /** -1 when it was not answered. */
  readonly userAnswer: number
  readonly rightAnswer: number
  readonly explain: string
  readonly grammarTip: string
  readonly stem: string
  readonly fillDisplay: string
  readonly imageHint: string
  readonly options: readonly string[]
  readonly listenText: string
  readonly userAnswerText: string
  readonly rightAnswerText: string
  readonly analysis: string
  readonly speakingScore: SpeakingScore | null
}

export interface SectionScore {
  readonly key: CefrSectionKey
  readonly label: string
  readonly correct: number
  /** 10 for a section without questions. */
  readonly total: number
  readonly rawScore: number
  readonly maxRaw: number
  /** 0 to 100. */
  readonly chartScore: number
}

export interface SectionFeedbackRow {
  readonly key: string
  readonly label: string
  readonly emoji: string
  readonly correct: number
  readonly total: number
  readonly rawScore: number
  readonly accuracyPct: number
  readonly wrongCount: number
  readonly praise: string
  readonly improve: string
  readonly action: string
}

export interface ResultComment {
  readonly headline: string
  readonly body: string
  readonly praise: string
  readonly sectionFeedback: readonly SectionFeedbackRow[]
  readonly parentTip: string
  readonly childTip: string
  readonly commentTone: CommentTone
}

export interface AssessmentResult {
  readonly ageKey: string
  readonly ageLabel: string
  /** The level that the score stands for. `inferredCefr` says the same. */
  readonly cefr: string
  readonly inferredCefr: string
  /** The level that the paper was made for. */
  readonly selectedCefr: string
  readonly cefrNote: string
  readonly score: number
  readonly maxScore: number
  readonly correct: number
  readonly accuracy: number
  readonly elapsedSec: number
  readonly elapsedText: string
  readonly timeLimitSec: number
  readonly scoreTier: CefrScoreTier
  readonly scoreTierLabel: string
  readonly letterGrade: string
  readonly letterGradeLabel: string
  readonly speakingTotalScore: number
  readonly speakingBonus: string
  readonly timeTier: CefrTimeTier
  /** As in "C2 · A+ · SS". */
  readonly combinedLevel: string
  readonly comment: ResultComment
  readonly details: readonly AssessmentItemDetail[]
  readonly sectionScores: Readonly<Record<CefrSectionKey, SectionScore>>
  readonly wrongDetails: readonly AssessmentItemDetail[]
  readonly questions: readonly (CefrQuestion & { readonly examId: number })[]
  readonly writingRefsShown: boolean
  readonly finishedAt: number
  readonly sessionMode: CefrSessionMode
  readonly profileId: string
  readonly profileType: string
  readonly profileBirthDate: string
}

export interface SavedResultAnswer {
  readonly id: number
}

export interface ResultListAnswer {
  /** Read each with `toShownResult`. */
  readonly list: readonly (LooseRecord & { readonly id: number })[]
}

export type ShownSectionScores = Partial<Record<CefrSectionKey, Partial<Omit<SectionScore, 'key' | 'label'>>>>
export type ShownFeedbackRow = Pick<SectionFeedbackRow, 'key' | 'label' | 'emoji' | 'praise' | 'improve' | 'action'>
export type ShownDetail = Omit<AssessmentItemDetail, 'userAnswer' | 'rightAnswer' | 'options'>

interface ShownComment extends Pick<ResultComment, 'headline' | 'body' | 'praise' | 'childTip'> {
  readonly sectionFeedback: readonly ShownFeedbackRow[]
}

/** What the result and history pages read of a stored result. Older ones may lack any of it. */
export interface ShownResult {
  /** All of it, as it was stored. */
  readonly record: LooseRecord
  /** The server's; "" for a result that only this phone has. */
  readonly id: string
  readonly ageKey: string
  readonly ageLabel: string
  readonly cefr: string
  readonly inferredCefr: string
  readonly selectedCefr: string
  readonly cefrNote: string
  readonly timeTier: string
  /** Undefined when the record has no score to draw. */
  readonly score: number | undefined
  readonly maxScore: number
  readonly elapsedSec: number
  readonly elapsedText: string
  readonly letterGrade: string
  readonly letterGradeLabel: string
  readonly speakingBonus: string
  readonly combinedLevel: string
  readonly comment: ShownComment | undefined
  readonly details: readonly ShownDetail[] | undefined
  readonly wrongDetails: readonly ShownDetail[] | undefined
  readonly sectionScores: ShownSectionScores | undefined
  readonly finishedAt: number
  readonly sessionMode: string
  readonly profileId: string
}

export function toShownResult(result: LooseRecord): ShownResult {
  return {
    record: result,
    ...textsOf(result, 'id', 'ageKey', 'ageLabel', 'cefr', 'inferredCefr', 'selectedCefr', 'cefrNote', 'timeTier'),
    ...textsOf(result, 'elapsedText', 'sessionMode', 'profileId'),
    ...textsOf(result, 'letterGrade', 'letterGradeLabel', 'speakingBonus', 'combinedLevel'),
    score: result.score === null ? 0 : numberIn(result.score),
    maxScore: numberIn(result.maxScore) || 100,
    elapsedSec: numberIn(result.elapsedSec) ?? 0,
    comment: isRecord(result.comment) ? toShownComment(result.comment) : undefined,
    details: toShownDetails(result.details),
    wrongDetails: toShownDetails(result.wrongDetails),
    sectionScores: isRecord(result.sectionScores) ? toShownSectionScores(result.sectionScores) : undefined,
    finishedAt: numberIn(result.finishedAt) ?? 0,
  }
}

const numberIn = (value: unknown) => toNumber(value) ?? undefined

function textsOf<Name extends string>(record: LooseRecord, ...names: Name[]): Record<Name, string> {
  return Object.fromEntries(names.map(name => [name, toText(record[name])])) as Record<Name, string>
}

function toShownComment(comment: LooseRecord): ShownComment {
  return {
    ...textsOf(comment, 'headline', 'body', 'praise', 'childTip'),
    sectionFeedback: toList(comment.sectionFeedback)
      .filter(isRecord)
      .map(row => textsOf(row, 'key', 'label', 'emoji', 'praise', 'improve', 'action')),
  }
}

function toShownDetails(details: unknown): ShownDetail[] | undefined {
  if (!Array.isArray(details)) return undefined
  return details.filter(isRecord).map(detail => ({
    ...textsOf(detail, 'section', 'stem', 'listenText', 'imageHint', 'fillDisplay'),
    ...textsOf(detail, 'userAnswerText', 'rightAnswerText', 'analysis', 'explain', 'grammarTip'),
    index: numberIn(detail.index) ?? 0,
    correct: !!detail.correct,
    speakingScore: isRecord(detail.speakingScore) ? toSpeakingScore(detail.speakingScore) : null,
  }))
}

function toSpeakingScore(score: LooseRecord): SpeakingScore {
  return {
    totalScore: numberIn(score.totalScore) ?? 0,
    accuracyScore: numberIn(score.accuracyScore) ?? 0,
    refText: toText(score.refText),
    phones: toPhoneMarks(score.phones),
  }
}

function toShownSectionScores(scores: LooseRecord): ShownSectionScores {
  const read = ({ correct, total, rawScore, chartScore }: LooseRecord) => ({
    correct: numberIn(correct),
    total: numberIn(total),
    rawScore: numberIn(rawScore),
    chartScore: numberIn(chartScore),
  })
  return Object.fromEntries(CEFR_SECTION_KEYS.map(key => [key, read(toRecord(scores[key]))]))
}
