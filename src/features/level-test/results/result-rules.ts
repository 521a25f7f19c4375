/** What the result and history pages work out of a stored result, whose written comments are Chinese. */
import type { LooseRecord } from '@/base/fields'
import { getAppLocale, localText, t, type MessageKey } from '@/locale/lookup'
import { bandTextByLocale } from '@/model/level-test/bands'
import { isTimeTier, joinGradeAndBonus, letterGradeForScore } from '@/model/level-test/grades'
import {
  feedbackWithoutComment,
  HEADLINE_WITHOUT_COMMENT,
  NOT_ANSWERED,
  NOT_TYPED,
  type ShownDetail,
  type ShownFeedbackRow,
  type ShownResult,
} from '@/model/level-test/results/result-record'
import { POINTS_PER_ITEM } from '@/model/level-test/results/scoring'
import { CEFR_SECTIONS, cefrSectionLabel, cefrSectionTheme, type CefrSectionKey } from '@/model/level-test/sections'
import { sectionLabel } from '../exam/exam-texts'

const PRACTICE_TIPS: Readonly<Record<CefrSectionKey, readonly MessageKey[]>> = {
  listening: ['cefrResult.tipListenToSongs', 'cefrResult.tipRepeatSentences', 'cefrResult.tipListeningExercise'],
  speaking: ['cefrResult.tipCopyRhythm', 'cefrResult.tipLearnPhrases', 'cefrResult.tipChat'],
  reading: ['cefrResult.tipGradedReader', 'cefrResult.tipMainSentence', 'cefrResult.tipAnswerQuestions'],
  writing: ['cefrResult.tipWriteSentences', 'cefrResult.tipRewriteText', 'cefrResult.tipShortExercise'],
}

export const practiceTipsFor = (key: CefrSectionKey): string[] => PRACTICE_TIPS[key].map(tip => t(tip))

export function sectionTitle(key: string): string {
  return `${cefrSectionTheme(key).emoji} ${sectionLabel(key)}`
}

export const bandText = (text: string) => bandTextByLocale(text, getAppLocale())

/** Stored with the comment in Chinese, and put together anew for whoever reads English. */
export function headlineOf({ comment, selectedCefr, letterGrade, timeTier }: ShownResult): string {
  if (getAppLocale() !== 'en' || !selectedCefr || !isTimeTier(timeTier)) return comment?.headline ?? ''
  const pace = t(`cefrResult.${timeTier}`)
  return t('cefrResult.headline', { level: bandText(selectedCefr), grade: letterGrade, pace })
}

export function withoutLeadingTag(stem: string): string {
  return stem.replace(/^\[[^\]]*\]\s*/, '')
}

export function cleanStem(stem: string): string {
  return withoutLeadingTag(stem)
    .replace(/^listen:\s*/i, '')
    .trim()
}

export function mistakesOf({ details = [] }: ShownResult): ShownDetail[] {
  return details.filter(detail => !detail.correct)
}

export function wrongListOf(result: ShownResult): readonly ShownDetail[] {
  return result.wrongDetails ?? mistakesOf(result)
}

/** The server keeps only the scores of the oldest tests. */
export function hasLostAnswers(result: ShownResult): boolean {
  return !result.details?.length && !wrongListOf(result).length && (result.score ?? 0) < result.maxScore
}

export function sectionStatsOf(result: ShownResult) {
  const { sectionScores, details } = result
  if (!sectionScores && !details) return []
  return CEFR_SECTIONS.map(({ key }) => {
    const items = details?.filter(detail => detail.section === key) ?? []
    const right = items.filter(detail => detail.correct).length
    const counted = { correct: right, total: items.length || 10, rawScore: right * POINTS_PER_ITEM }
    const { correct = 0, total = 10, rawScore = 0 } = sectionScores ? (sectionScores[key] ?? {}) : counted
    const accuracyPct = Math.round((correct / (total || 10)) * 100)
    const wrongCount = wrongListOf(result).filter(detail => detail.section === key).length
    return {
      key,
      label: sectionLabel(key),
      emoji: cefrSectionTheme(key).emoji,
      correct,
      total,
      rawScore,
      accuracyPct,
      wrongCount,
    }
  })
}

export function sectionCommentRowsOf(result: ShownResult): readonly ShownFeedbackRow[] {
  if (result.comment?.sectionFeedback.length) return result.comment.sectionFeedback
  return sectionStatsOf(result).map(({ key, label, emoji, ...counts }) => ({
    key,
    label,
    emoji,
    ...feedbackWithoutComment(cefrSectionLabel(key), counts),
  }))
}

/** A spoken question has no options, so the record calls both of its answers "未作答". The judge's verdict says more. */
export function answerTextsOf(detail: ShownDetail) {
  if (!detail.speakingScore) {
    const { userAnswerText: given, rightAnswerText, analysis } = detail
    const isMissing = given === NOT_ANSWERED || given === NOT_TYPED
    return { userAnswerText: isMissing ? localText([given, 'None']) : given, rightAnswerText, analysis }
  }
  const { totalScore, refText, phones } = detail.speakingScore
  const wasSkipped = totalScore === 0 && phones.length === 0
  const userAnswerText = wasSkipped
    ? t('cefrResult.notAnswered')
    : t('cefrResult.pronunciation', { n: totalScore.toFixed(1) })
  return { userAnswerText, rightAnswerText: refText, analysis: detail.explain }
}

/** Its place among the listening questions, from 1. */
export function listeningNumberOf({ details = [] }: ShownResult, { index }: ShownDetail): number {
  return details.filter(detail => detail.section === 'listening').findIndex(detail => detail.index === index) + 1 || 1
}

export function durationText(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds))
  const h = Math.floor(whole / 3600)
  const m = Math.floor((whole % 3600) / 60)
  const s = String(whole % 60).padStart(2, '0')
  return h ? t('cefrResult.hours', { h, m: String(m).padStart(2, '0'), s }) : t('cefrResult.minutes', { m, s })
}

export function historyGradeLabel({ letterGradeLabel, letterGrade, score = 0, speakingBonus }: ShownResult): string {
  return joinGradeAndBonus(letterGradeLabel || letterGrade || letterGradeForScore(score), speakingBonus)
}

/** An entry of the history for the result page, with what an older record may lack. */
export function completeHistoryEntry(entry: ShownResult): LooseRecord {
  const gradeOfScore = letterGradeForScore(entry.score ?? 0)
  const letterGradeLabel = entry.letterGradeLabel || gradeOfScore
  const grade = joinGradeAndBonus(letterGradeLabel, entry.speakingBonus)
  return {
    ...entry.record,
    details: entry.record.details ?? [],
    wrongDetails: mistakesOf(entry),
    comment: entry.record.comment ?? { headline: HEADLINE_WITHOUT_COMMENT, body: '', childTip: '' },
    elapsedText: entry.elapsedSec ? durationText(entry.elapsedSec) : '',
    letterGrade: entry.letterGrade || gradeOfScore,
    letterGradeLabel,
    speakingBonus: entry.speakingBonus,
    combinedLevel: entry.cefr ? `${entry.cefr} · ${grade}` : grade,
  }
}
