/** How a question is answered: by choosing, by typing the word, or by saying it. */
import { questionTargetWord } from './paper/word-choice'
import { filledTexts, type CefrQuestion } from './questions'

export function isTypedWord(question: CefrQuestion): boolean {
  return !!(question.manualInput || question.examDisplay?.manualInput)
}

/** True for a question that is answered by a recording. */
export function isSpeakingWordRead(question: CefrQuestion): boolean {
  if (question.section !== 'speaking') return false
  const optionCount = filledTexts(question.options).length
  const isAllText = question.examDisplay?.optionMode === 'text' && question.examDisplay.stemMode === 'text'
  return isAllText ? optionCount < 3 : question.type === 'word_read' || optionCount === 0
}

export function speakingReferenceWord(question: CefrQuestion): string {
  return questionTargetWord(question, 'speaking') || question.vocabWord.trim().toLowerCase()
}
