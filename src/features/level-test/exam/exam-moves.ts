/** From one question to another. Only a jump by a section's chip heeds the locks. */
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import { isSpeakingWordRead, isTypedWord } from '@/model/level-test/question-kinds'
import type { CefrQuestion } from '@/model/level-test/questions'
import { cefrSectionLabelByLocale, type CefrSectionKey } from '@/model/level-test/sections'
import { showToast } from '@/phone/layers/feedback'
import type { AnswerSheet } from './answer-sheet'

function stillToDo(question: CefrQuestion): MessageKey {
  if (isSpeakingWordRead(question)) return 'cefrPage.speakScoreFirst'
  return isTypedWord(question) ? 'cefrPage.enterWord' : 'cefrPage.pickAnswer'
}

/** `leaveQuestion` ends whatever plays or records for the shown question. */
export function createExamMoves(sheet: AnswerSheet, leaveQuestion: () => void) {
  const { questions, question, index, sections, openIndexes, allAnswered } = sheet
  const tell = (key: MessageKey) => showToast(t(key))
  const isLast = () => index.value >= questions.value.length - 1

  function show(at: number): void {
    leaveQuestion()
    index.value = at
  }

  function prev(): void {
    if (index.value > 0) show(index.value - 1)
  }

  function next(): void {
    if (!question.value) return
    if (!sheet.isAnswered(index.value)) tell(stillToDo(question.value))
    else if (!isLast()) show(index.value + 1)
    else if (!allAnswered.value) tell('cefrPage.finishAllBeforeSubmit')
  }

  function jumpToSection(key: CefrSectionKey): void {
    if (!question.value) return
    const at = sections.value.findIndex(section => section.key === key)
    if (sections.value[at]?.isLocked) {
      const section = cefrSectionLabelByLocale(sections.value[at - 1]?.key, getAppLocale())
      return showToast(t('cefrPage.completeSectionFirst', { section }))
    }
    const indexes = sheet.indexesOf(key)
    const target = indexes.find(each => !sheet.isAnswered(each)) ?? indexes[0]
    if (target === undefined) tell('cefrPage.sectionEmpty')
    else if (target !== index.value) show(target)
  }

  function skipCurrentQuestion(): void {
    leaveQuestion()
    sheet.applySkipAtIndex(index.value)
    if (!isLast()) index.value++
    else if (allAnswered.value) tell('cefrPage.allDoneSubmit')
  }

  function skipCurrentSection(): void {
    leaveQuestion()
    sheet.indexesOf(question.value?.section).forEach(sheet.applySkipAtIndex)
    const [firstOpen] = openIndexes.value
    if (firstOpen === undefined) tell('cefrPage.allDoneSubmit')
    else index.value = firstOpen
  }

  return { prev, next, jumpToSection, skipCurrentQuestion, skipCurrentSection }
}
