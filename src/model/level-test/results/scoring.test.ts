import { afterEach, expect, test, vi } from 'vitest'
import { toCefrQuestions } from '../questions'
import { CEFR_SECTION_KEYS } from '../sections'
import { commentToneFor } from './comments'
import { buildAssessmentResult, scoreAnswers, type FinishedTest } from './scoring'

const paper = toCefrQuestions(
  CEFR_SECTION_KEYS.flatMap(section => Array(10).fill({ section, options: ['Cat', 'Dog', 'Pig'], answer: 1 })),
)
const said = (totalScore: number) => {
  return { totalScore, accuracyScore: totalScore, passed: totalScore >= 60, refText: 'dog', phones: [], rawXml: '' }
}

function resultWith(right: number, more: Partial<FinishedTest> = {}) {
  const answers = paper.map((_, at) => (at < right ? 1 : 0))
  return buildAssessmentResult({
    ageKey: '5-6',
    timeLimitSec: 600,
    elapsedSec: 700,
    questions: paper,
    answers,
    ...more,
  })
}

afterEach(() => void vi.useRealTimers())

test.each([
  [0, { score: 0, scoreTier: 'weak', combinedLevel: 'Pre-A1 · F' }],
  [23, { score: 57.5, accuracy: 57, combinedLevel: 'B1 · E+' }],
  [29, { score: 72.5, accuracy: 73, scoreTier: 'pass', combinedLevel: 'B2 · C' }],
  [35, { score: 87.5, scoreTier: 'good', combinedLevel: 'C1 · B+' }],
  [40, { score: 100, combinedLevel: 'C2 · A+', wrongDetails: [] }],
])('%i right answers', (right, expected) => {
  expect(resultWith(right)).toMatchObject(expected)
})

test.each([
  ['Pre-A1（进阶）', 14, 'Pre-A1'],
  ['Pre-A1~A1', 34, 'A1'],
  ['A2+', 40, 'A2'],
  ['A2+', 8, 'A1'],
  ['C1 C2', 40, 'C2'],
])('a paper of level %s with %i right answers shows %s, never more than it asks for', (cefr, right, shown) => {
  expect(resultWith(right, { band: { cefr, cefrNote: '' } }).cefr).toBe(shown)
})

test('the judge decides a spoken question, and only a full score earns its bonus', () => {
  const speakingResults = Object.fromEntries(Array.from({ length: 10 }, (_, at) => [10 + at, said(95)]))
  expect(resultWith(40, { speakingResults }).combinedLevel).toBe('C2 · A+ · SS')
  expect(resultWith(39, { speakingResults }).speakingBonus).toBe('')
  expect(resultWith(40, { speakingResults: { 10: said(59.9) } }).sectionScores.speaking).toMatchObject({
    correct: 9,
    chartScore: 90,
  })
})

test.each([
  ['5-6', 599, 'fast'],
  ['5-6', 1200, 'normal'],
  ['5-6', 1201, 'overtime'],
  ['10-11', 899, 'fast'],
  ['10-11', 1800, 'normal'],
])('the pace of %s in %i s is %s', (ageKey, elapsedSec, timeTier) => {
  expect(resultWith(20, { ageKey, elapsedSec }).timeTier).toBe(timeTier)
})

test('a wrong answer is explained by its kind', () => {
  const [word] = toCefrQuestions([{ section: 'writing', vocabWord: 'dog', explain: '动物' }])
  const typed = { ...word!, manualInput: true }
  const listening = { ...paper[0]!, listenText: 'dog' }
  const { details } = scoreAnswers([listening, typed, typed, listening], {
    answers: [-1, 0, 0, listening.options.length],
    textAnswers: { 1: ' DOG ', 2: '' },
  })
  const notChosen = {
    correct: false,
    userAnswerText: '未作答',
    analysis: '听力原文：dog。你选择了「未选择」，正确答案是「Dog」。',
  }
  expect(details).toMatchObject([
    notChosen,
    { correct: true, analysis: '动物' },
    { correct: false, analysis: '你输入了「未输入」，正确答案是「dog」。动物' },
    notChosen,
  ])
})

test('a skipped section is not praised for its effort, and a skipped test not at all', () => {
  const skipped = paper.map(({ options }) => options.length)
  const praisesOf = (answers: readonly number[]) => {
    const { comment } = resultWith(0, { answers })
    return [comment.praise, comment.body, ...comment.sectionFeedback.map(row => row.praise)]
  }
  const effort = /认真|坚持|耐心|完成|敢于/
  expect(praisesOf(skipped).filter(text => effort.test(text))).toEqual([])
  expect(praisesOf(skipped.with(0, 0)).map(text => effort.test(text))).toEqual([true, false, true, false, false, false])
})

test.each([
  ['child', '2010-03-08', '6-7', 'child'],
  ['child', '2010-03-07', '6-7', 'adult'],
  ['adult', '', '5-6', 'adult'],
  ['', '', '15-plus', 'adult'],
  ['child', '2012-03-07', '15-plus', 'child'],
])('a profile "%s" born "%s" in band %s is addressed as %s', (profileType, birthDate, ageKey, tone) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 7) })
  expect(commentToneFor({ profileType, birthDate, ageKey })).toBe(tone)
})
