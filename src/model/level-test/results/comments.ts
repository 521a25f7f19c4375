/** The written feedback of a result: to a parent and their child, or to a grown learner. */
import { ageFromBirthDate } from '../../learners/birth-date'
import { TIME_TIER_LABELS, tierLabelFor, type CefrScoreTier, type CefrTimeTier } from '../grades'
import { CEFR_SECTIONS, cefrSectionTheme } from '../sections'
import {
  CLOSING_TIPS,
  overallCommentBank,
  PRAISES,
  sectionFeedbackBank,
  SKIPPED_SECTION,
  SKIPPED_TEST,
  type TonedText,
} from './comment-texts'
import {
  NOT_ANSWERED,
  NOT_TYPED,
  type AssessmentItemDetail,
  type AssessmentResult,
  type CommentTone,
  type ResultComment,
  type SectionFeedbackRow,
} from './result-record'

const ADULT_FROM_AGE = 16

interface Learner {
  readonly profileType: string
  readonly birthDate: string
  readonly ageKey: string
}

interface Outcome {
  /** That of the band, not the one that the score stands for. */
  readonly level: string
  readonly scoreTier: CefrScoreTier
  readonly timeTier: CefrTimeTier
  readonly letterGrade: string
  readonly sectionScores: AssessmentResult['sectionScores']
}

export function commentToneFor({ profileType, birthDate, ageKey }: Learner): CommentTone {
  const isGrown = (ageFromBirthDate(birthDate) ?? 0) >= ADULT_FROM_AGE || (ageKey === '15-plus' && !birthDate)
  return profileType === 'adult' || isGrown ? 'adult' : 'child'
}

function pickByTone(tone: CommentTone, text: TonedText): string {
  return typeof text === 'string' ? text : text[tone === 'adult' ? 1 : 0]
}

function wasSkipped({ correct, speakingScore, userAnswerText }: AssessmentItemDetail): boolean {
  if (correct) return false
  return speakingScore
    ? !speakingScore.totalScore && !speakingScore.phones.length
    : userAnswerText === NOT_ANSWERED || userAnswerText === NOT_TYPED
}

function buildSectionFeedback(
  sectionScores: Outcome['sectionScores'],
  details: readonly AssessmentItemDetail[],
  tone: CommentTone,
): SectionFeedbackRow[] {
  return CEFR_SECTIONS.map(({ key, label }) => {
    const { correct, total, rawScore } = sectionScores[key]
    const share = correct / total
    const own = details.filter(detail => detail.section === key)
    const texts = {
      ...sectionFeedbackBank[key][share >= 0.8 ? 'high' : share >= 0.5 ? 'mid' : 'low'],
      ...(own.length && own.every(wasSkipped) && SKIPPED_SECTION),
    }
    return {
      key,
      label,
      emoji: cefrSectionTheme(key).emoji,
      correct,
      total,
      rawScore,
      accuracyPct: Math.round(share * 100),
      wrongCount: own.filter(detail => !detail.correct).length,
      praise: pickByTone(tone, texts.praise),
      improve: pickByTone(tone, texts.improve),
      action: pickByTone(tone, texts.action),
    }
  })
}

export function buildResultComment(
  { level, scoreTier, timeTier, letterGrade, sectionScores }: Outcome,
  details: readonly AssessmentItemDetail[],
  learner: Learner,
): ResultComment {
  const tone = commentToneFor(learner)
  const isExcellent = letterGrade === 'A+' || letterGrade === 'A'
  const texts = details.every(wasSkipped)
    ? SKIPPED_TEST
    : {
        body: overallCommentBank[scoreTier][timeTier],
        praise: PRAISES[isExcellent ? 'excellent' : scoreTier],
        childTip: CLOSING_TIPS[isExcellent || scoreTier === 'good' ? 'keepGoing' : 'practise'],
      }
  const body = pickByTone(tone, texts.body)
  const grade = letterGrade || tierLabelFor(scoreTier)
  return {
    headline: `本次评测对应 ${level} 阶段，综合评定为「${grade}」水平（${TIME_TIER_LABELS[timeTier]}）。`,
    body,
    praise: pickByTone(tone, texts.praise),
    sectionFeedback: buildSectionFeedback(sectionScores, details, tone),
    parentTip: `${pickByTone(tone, ['家长提示', '学习提示'])}：${body}`,
    childTip: pickByTone(tone, texts.childTip),
    commentTone: tone,
  }
}
