import { expect, test, vi } from 'vitest'
import { toCefrQuestions } from '@/model/level-test/questions'
import { toShownResult } from '@/model/level-test/results/result-record'
import { isCefrSection } from '@/model/level-test/sections'
import { showToast } from '@/phone/layers/feedback'
import { createAnswerSheet } from './exam/answer-sheet'
import { createExamMoves } from './exam/exam-moves'
import { examLoadErrorText } from './exam/exam-texts'
import { growthPoints, starFills } from './results/chart-rules'
import { completeHistoryEntry, hasLostAnswers, sectionCommentRowsOf } from './results/result-rules'

vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

test('on a short paper skipping chooses no option, leads back to what is open, and passes a locked chip', () => {
  const sections = ['listening', 'listening', 'reading', 'reading'].filter(isCefrSection)
  const [choice] = toCefrQuestions([{ options: ['a', 'b', 'c'] }])
  const sheet = createAnswerSheet()
  const moves = createExamMoves(sheet, () => {})
  sheet.begin(sections.map((section, at) => ({ ...choice!, section, answer: at % 2, id: at, examId: at })))

  moves.next()
  expect(showToast).toHaveBeenLastCalledWith('先选一个答案吧～')
  sheet.index.value = 2
  moves.skipCurrentSection()
  expect([sheet.index.value, sheet.answers.value]).toEqual([0, [-1, -1, 3, 3]])

  sheet.choose(0)
  moves.skipCurrentSection()
  expect([sheet.allAnswered.value, sheet.answers.value]).toEqual([true, [0, 3, 3, 3]])
  moves.jumpToSection('reading')
  expect(showToast).toHaveBeenLastCalledWith('请按顺序先完成「口语」')
})

test.each([
  ['network', 12, '题库拉取异常（服务端12题），请检查网络后重试'],
  ['section_missing:speaking,writing', 0, '口语、写作板块暂无已通过题'],
  ['paper_empty', 0, '已通过题不足，听力10 口语0 阅读20 写作0'],
  ['section_missing:', 0, '试卷加载失败'],
])('a paper that fails with "%s" says why', (loadError, serverReportedTotal, text) => {
  const sectionApproved = { listening: 10, speaking: 0, reading: 20, writing: 0 }
  expect(examLoadErrorText({ loadError, serverReportedTotal, sectionApproved })).toBe(text)
})

test('the charts fill stars in eighths, and draw each test with a score once', () => {
  expect(starFills(72.5)).toEqual([1, 1, 1, 0.625, 0])
  const history = [{ score: 80, finishedAt: 3 }, { score: null, finishedAt: 1 }, { finishedAt: 2 }].map(toShownResult)
  expect(growthPoints(history, history[0]).map(point => point.score)).toEqual([0, 80])
})

test('an old record without grade, comment or section scores still makes a result page', () => {
  const details = Array.from({ length: 10 }, (_, index) => ({ index, section: 'listening', correct: index < 7 }))
  const shown = toShownResult(
    completeHistoryEntry(toShownResult({ score: 72.5, cefr: 'B2', elapsedSec: 3725, details })),
  )
  expect(shown).toMatchObject({
    combinedLevel: 'B2 · C',
    elapsedText: '1时02分05秒',
    comment: { headline: '历史评测' },
  })
  expect(sectionCommentRowsOf(shown)[0]).toMatchObject({
    praise: '听力还有提升空间，加油！',
    improve: '当前答对 7/10 题，正确率 70%。',
  })
})

test('a test whose answers are gone is not called faultless, unless its score says so', () => {
  const shownLater = (record: object) => toShownResult(completeHistoryEntry(toShownResult({ ...record })))
  const answered = { score: 97.5, details: [{ correct: true }, { correct: false }] }
  expect([{ score: 97.5 }, { score: 100 }, answered].map(shownLater).map(hasLostAnswers)).toEqual([true, false, false])
})
