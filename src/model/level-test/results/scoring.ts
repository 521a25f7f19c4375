/** Judges the answers of a paper and makes the result of them. */
import { CEFR_YOUNG_AGE_KEYS } from '../bands'
import {
  formatElapsedMinSec,
  gradeWithSpeakingBonus,
  joinGradeAndBonus,
  letterGradeForScore,
  sectionChartScore,
  tierLabelFor,
  type CefrScoreTier,
  type CefrTimeTier,
} from '../grades'
import { isTypedWord } from '../question-kinds'
import { listeningPassageText } from '../question-texts'
import type { CefrQuestion } from '../questions'
import { bySection, cefrSectionLabel } from '../sections'
import { buildResultComment } from './comments'
import type { SpokenWordEvaluation } from './pronunciation'
import {
  NOT_ANSWERED,
  NOT_TYPED,
  type AssessmentItemDetail,
  type AssessmentResult,
  type CefrSessionMode,
  type SectionScore,
} from './result-record'

/** Whatever the paper's length: a short paper can't reach 100. */
export const POINTS_PER_ITEM = 2.5
const MAX_SCORE = 100

const LEVEL_FROM_SCORE = [
  [89, 'C2'],
  [76, 'C1'],
  [61, 'B2'],
  [46, 'B1'],
  [31, 'A2'],
  [16, 'A1'],
  [0, 'Pre-A1'],
] as const

type ScoredQuestion = CefrQuestion & { readonly id?: number; readonly examId?: number; readonly grammarTip?: string }

/** All by the question's place in the paper. */
interface GivenAnswers {
  /**
   * The chosen option; -1 for none yet, and the number after the last option for a skipped question.
   * A typed word has 0; a spoken one 0 when it passed, else 1.
   */
  readonly answers: readonly number[]
  readonly speakingResults?: Readonly<Record<number, SpokenWordEvaluation>>
  readonly textAnswers?: Readonly<Record<number, string>>
}

export interface FinishedTest extends GivenAnswers {
  readonly ageKey: string
  /** What `findCefrBandSlot` gives for the age key. */
  readonly band?: { readonly label?: string; readonly cefr: string; readonly cefrNote: string }
  readonly timeLimitSec: number
  readonly cefrLevel?: string
  readonly cefrNote?: string
  readonly questions: readonly ScoredQuestion[]
  readonly elapsedSec: number
  readonly writingRefsShown?: boolean
  readonly sessionMode?: CefrSessionMode
  readonly profileId?: string
  readonly profileType?: string
  readonly profileBirthDate?: string
}

export function optionTextAt(options: readonly string[], index: number): string {
  return options[index] ?? NOT_ANSWERED
}

interface Comparison {
  readonly isCorrect: boolean
  readonly userAnswerText: string
  readonly rightAnswerText: string
  /** "" when both say the same. */
  readonly correction: string
}

function compareTypedWord(question: CefrQuestion, typedWord = ''): Comparison {
  const typed = typedWord.trim()
  const expected = (question.vocabWord || question.correctWord || '').trim()
  const isSame = typed.toLowerCase() === expected.toLowerCase()
  const userAnswerText = typed || NOT_TYPED
  return {
    isCorrect: isSame && typed !== '',
    userAnswerText,
    rightAnswerText: expected,
    correction: isSame ? '' : `你输入了「${userAnswerText}」，正确答案是「${expected}」。`,
  }
}

function compareChoice({ options, answer }: CefrQuestion, chosen: number): Comparison {
  const userAnswerText = optionTextAt(options, chosen)
  const rightAnswerText = optionTextAt(options, answer)
  const told = options[chosen] ?? '未选择'
  return {
    isCorrect: chosen === answer,
    userAnswerText,
    rightAnswerText,
    correction: chosen === answer ? '' : `你选择了「${told}」，正确答案是「${rightAnswerText}」。`,
  }
}

function judgeItem(question: ScoredQuestion, index: number, given: GivenAnswers): AssessmentItemDetail {
  const userAnswer = given.answers[index] ?? -1
  const spoken = question.section === 'speaking' ? given.speakingResults?.[index] : undefined
  const { isCorrect, userAnswerText, rightAnswerText, correction } = isTypedWord(question)
    ? compareTypedWord(question, given.textAnswers?.[index])
    : compareChoice(question, userAnswer)
  const listenText = listeningPassageText(question)
  return {
    index,
    section: question.section,
    correct: spoken?.passed ?? isCorrect,
    userAnswer,
    rightAnswer: question.answer,
    explain: question.explain,
    grammarTip: question.grammarTip ?? '',
    stem: question.stem,
    fillDisplay: question.fillDisplay ?? '',
    imageHint: question.imageHint ?? '',
    options: question.options,
    listenText,
    userAnswerText,
    rightAnswerText,
    analysis: `${listenText && `听力原文：${listenText}。`}${correction}${question.explain.trim()}`,
    speakingScore: spoken
      ? {
          totalScore: spoken.totalScore,
          accuracyScore: spoken.accuracyScore,
          refText: spoken.refText,
          phones: spoken.phones,
        }
      : null,
  }
}

export function scoreAnswers(questions: readonly ScoredQuestion[], given: GivenAnswers) {
  const details = questions.map((question, index) => judgeItem(question, index, given))
  const sectionScores = bySection((key): SectionScore => {
    const items = details.filter(detail => detail.section === key)
    const correct = items.filter(detail => detail.correct).length
    const rawScore = correct * POINTS_PER_ITEM
    const label = cefrSectionLabel(key)
    return {
      key,
      label,
      correct,
      total: items.length || 10,
      rawScore,
      maxRaw: 25,
      chartScore: sectionChartScore(rawScore),
    }
  })
  const correct = details.filter(detail => detail.correct).length
  const score = correct * POINTS_PER_ITEM
  return { score, correct, accuracy: Math.round((score / MAX_SCORE) * 100), details, sectionScores }
}

function scoreTierForScore(score: number): CefrScoreTier {
  const grade = letterGradeForScore(score)
  return /^[AB]/.test(grade) ? 'good' : grade.startsWith('C') ? 'pass' : 'weak'
}

/** These marks don't follow the band's own time limit. */
function timeTierFor(ageKey: string, elapsedSec: number): CefrTimeTier {
  const [fastBelow, overtimeAbove] = CEFR_YOUNG_AGE_KEYS.includes(ageKey) ? [600, 1200] : [900, 1800]
  return elapsedSec > overtimeAbove ? 'overtime' : elapsedSec < fastBelow ? 'fast' : 'normal'
}

/** Never above the paper's own level, which may be a span such as "Pre-A1~A1": easy questions prove no more. */
function inferCefrLevel(score: number, paperLevel: string): string {
  const highest = paperLevel.match(/Pre-A1|[ABC][12]/g)?.at(-1) ?? 'C2'
  const reachable = LEVEL_FROM_SCORE.slice(LEVEL_FROM_SCORE.findIndex(([, level]) => level === highest))
  return reachable.find(([lowest]) => score >= lowest)?.[1] ?? 'Pre-A1'
}

export function buildAssessmentResult(test: FinishedTest): AssessmentResult {
  const { ageKey, band, questions, elapsedSec, profileType = '', profileBirthDate = '' } = test
  const { score, correct, accuracy, details, sectionScores } = scoreAnswers(questions, test)
  const speakingTotalScore = details.reduce((sum, detail) => sum + (detail.speakingScore?.totalScore ?? 0), 0)
  const { letterGrade, speakingBonus } = gradeWithSpeakingBonus(score, speakingTotalScore)
  const scoreTier = scoreTierForScore(score)
  const timeTier = timeTierFor(ageKey, elapsedSec)
  const selectedCefr = test.cefrLevel || band?.cefr || ''
  const cefr = inferCefrLevel(score, selectedCefr)
  const learner = { profileType, birthDate: profileBirthDate, ageKey }
  return {
    ageKey,
    ageLabel: band?.label || ageKey,
    cefr,
    inferredCefr: cefr,
    selectedCefr,
    cefrNote: test.cefrNote || band?.cefrNote || '',
    score,
    maxScore: MAX_SCORE,
    correct,
    accuracy,
    elapsedSec,
    elapsedText: formatElapsedMinSec(elapsedSec),
    timeLimitSec: test.timeLimitSec,
    scoreTier,
    scoreTierLabel: tierLabelFor(scoreTier),
    letterGrade,
    letterGradeLabel: letterGrade,
    speakingTotalScore,
    speakingBonus,
    timeTier,
    combinedLevel: `${cefr} · ${joinGradeAndBonus(letterGrade, speakingBonus)}`,
    comment: buildResultComment(
      { level: band?.cefr ?? '', scoreTier, timeTier, letterGrade, sectionScores },
      details,
      learner,
    ),
    details,
    sectionScores,
    wrongDetails: details.filter(detail => !detail.correct),
    questions: questions.map((question, index) => ({
      ...question,
      examId: question.examId ?? question.id ?? index + 1,
    })),
    writingRefsShown: test.writingRefsShown ?? false,
    finishedAt: Date.now(),
    sessionMode: test.sessionMode ?? 'guest',
    profileId: test.profileId ?? '',
    profileType,
    profileBirthDate,
  }
}
