/** The written feedback of a result: to a parent and their child, or to a grown learner. */
import { ageFromBirthDate } from '../../learners/birth-date'
import { TIME_TIER_LABELS, tierLabelFor, type CefrScoreTier, type CefrTimeTier } from '../grades'
import { CEFR_SECTIONS, cefrSectionTheme } from '../sections'
import { CLOSING_TIPS, overallCommentBank, PRAISES, sectionFeedbackBank, type TonedText } from './comment-texts'
import type {
  AssessmentItemDetail,
  AssessmentResult,
  CommentTone,
  ResultComment,
  SectionFeedbackRow,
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

function buildSectionFeedback(
  sectionScores: Outcome['sectionScores'],
  details: readonly AssessmentItemDetail[],
  tone: CommentTone,
): SectionFeedbackRow[] {
  return CEFR_SECTIONS.map(({ key, label }) => {
    const { correct, total, rawScore } = sectionScores[key]
    const share = correct / total
    const texts = sectionFeedbackBank[key][share >= 0.8 ? 'high' : share >= 0.5 ? 'mid' : 'low']
    return {
      key,
      label,
      emoji: cefrSectionTheme(key).emoji,
      correct,
      total,
      rawScore,
      accuracyPct: Math.round(share * 100),
      wrongCount: details.filter(detail => detail.section === key && !detail.correct).length,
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
  const body = pickByTone(tone, overallCommentBank[scoreTier][timeTier])
  const isExcellent = letterGrade === 'A+' || letterGrade === 'A'
  const grade = letterGrade || tierLabelFor(scoreTier)
  return {
    headline: `本次评测对应 ${level} 阶段，综合评定为「${grade}」水平（${TIME_TIER_LABELS[timeTier]}）。`,
    body,
    praise: pickByTone(tone, PRAISES[isExcellent ? 'excellent' : scoreTier]),
    sectionFeedback: buildSectionFeedback(sectionScores, details, tone),
    parentTip: `${pickByTone(tone, ['家长提示', '学习提示'])}：${body}`,
    childTip: pickByTone(tone, CLOSING_TIPS[isExcellent || scoreTier === 'good' ? 'keepGoing' : 'practise']),
    commentTone: tone,
  }
}
