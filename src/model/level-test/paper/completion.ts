/** Most stored questions are a bare word. Completion gives one its options, pictures and gaps. */
import type { BankCategory } from '../categories'
import { optionPictureHints, pictureHintForQuestion } from '../pictures/picture-hints'
import { filledTexts, READING_STEM, type CefrQuestion, type ExamDisplay } from '../questions'
import { isPictureBand, type CefrSectionParams } from '../section-params'
import { isCefrSection, type CefrSectionKey } from '../sections'
import {
  buildPictureWordChoice,
  buildWordChoice,
  capitalizeWord,
  promptPicture,
  questionTargetWord,
  sameCategoryWords,
} from './word-choice'
import { buildWritingGapQuestion } from './writing-gaps'

type Sketch = Pick<CefrQuestion, 'section' | 'options'> & Partial<CefrQuestion>

/**
 * Three is also the number that buildWordChoice makes, so a question completed with such a choice
 * passes this test and keeps its options on a second pass.
 */
const hasFixedOptions = (question: Sketch) => filledTexts(question.options).length >= 3

/** True when its options are made with the paper. */
export function questionUsesRandomOptions(question: Sketch): boolean {
  // A word_read question counts even with stored options. Any other speaking question counts only
  // when it has none, so one stored option is enough to give false here, while a listening
  // question with one still gives true.
  if (question.section === 'speaking') return question.type === 'word_read' || !filledTexts(question.options).length
  return isCefrSection(question.section) && !hasFixedOptions(question)
}

export function questionNeedsExamCompletion(question: Sketch, ageKey: string): boolean {
  if (!isPictureBand(ageKey)) return questionUsesRandomOptions(question)
  // In a picture band fixed options don't settle it, because completion also sets pictures: a
  // question with three stored options still gives true, provided there is a word to picture.
  return isCefrSection(question.section) && questionTargetWord(question) !== ''
}

function completeSpeakingQuestion(question: CefrQuestion, params: CefrSectionParams['speaking']): CefrQuestion {
  const word = questionTargetWord(question)
  if (!word) return question
  const stem = question.stem.trim() || question.listenText?.trim() || "What's this?"
  const imageHint = promptPicture(question, word, params.promptMode)
  // The new type also keeps a second pass from changing the question, because completeExamQuestion
  // sends only word_read questions here.
  if (hasFixedOptions(question) || params.hasOptions) return { ...question, type: 'single_choice', stem, imageHint }
  // The word is saved in vocabWord because this line overwrites two places it may have been read
  // from, the options and listenText.
  return { ...question, vocabWord: word, stem, listenText: stem, options: [], answer: 0, imageHint }
}

function completeListeningQuestion(question: CefrQuestion, words: readonly string[], optionMode: string): CefrQuestion {
  if (hasFixedOptions(question)) return question
  const choice = buildWordChoice(words, questionTargetWord(question))
  if (!choice) return question
  const { options, answer, targetWord } = choice
  // Pictures are looked up from choice.words, which has the same order as options, so index 1
  // means the same word in both. In other modes the spread of false adds nothing and stored
  // optionImages stay.
  const pictures = optionMode === 'image' && { optionImages: optionPictureHints(choice.words, question.explain) }
  return { ...question, options, answer, ...pictures, listenText: targetWord, vocabWord: targetWord }
}

/** The word asks, pictures answer. */
function completeWordToPicture(question: CefrQuestion, words: readonly string[]): CefrQuestion {
  // Three texts without three pictures are not enough here, so the options are rebuilt. If the
  // pool is too small for that they stay, and fixOptionPictures gives them pictures afterwards.
  if (hasFixedOptions(question) && filledTexts(question.optionImages).length >= 3) return question
  const choice = buildPictureWordChoice(words, questionTargetWord(question) || (words[0] ?? ''), question.explain)
  if (!choice) return question
  const { options, optionImages, answer, targetWord } = choice
  // READING_STEM belongs to questions where a picture asks, so it gives way to a stem that names
  // the word: for the target "cherry" it ends in "(Cherry)".
  const keepsStem = question.stem !== '' && !question.stem.startsWith(READING_STEM)
  return {
    ...question,
    type: 'image_match',
    stem: keepsStem ? question.stem : `Which word matches the meaning? (${capitalizeWord(targetWord)})`,
    options,
    optionImages,
    answer,
    vocabWord: targetWord,
    imageHint: question.imageHint || pictureHintForQuestion(targetWord, question.explain),
  }
}

/** A picture asks, words answer. */
function completePictureToWord(question: CefrQuestion, words: readonly string[]): CefrQuestion {
  if (hasFixedOptions(question)) return question
  const choice = buildWordChoice(words, questionTargetWord(question) || (words[0] ?? ''))
  if (!choice) return question
  const { options, answer, targetWord } = choice
  // Replaces any stored imageHint: the picture is what asks here, so it must show the word that
  // answer points to.
  const imageHint = pictureHintForQuestion(targetWord, question.explain)
  return { ...question, type: 'image_match', stem: READING_STEM, options, answer, vocabWord: targetWord, imageHint }
}

function examDisplayOf(
  section: CefrSectionKey,
  { listening, speaking, reading, writing }: CefrSectionParams,
): ExamDisplay {
  const pictureIf = (isPicture: boolean) => (isPicture ? 'image' : 'text')
  switch (section) {
    case 'listening':
      return { stemMode: 'audio', optionMode: pictureIf(listening.optionMode === 'image') }
    case 'speaking':
      return { stemMode: pictureIf(speaking.promptMode === 'image'), optionMode: speaking.hasOptions ? 'text' : 'none' }
    case 'reading':
      return {
        stemMode: pictureIf(reading.formatMode === 'image_text'),
        optionMode: pictureIf(reading.formatMode === 'text_image'),
      }
    case 'writing':
      return {
        stemMode: pictureIf(writing.promptMode === 'image'),
        optionMode: writing.manualInput ? 'none' : 'text',
        manualInput: writing.manualInput,
      }
  }
}

/** Options that show as pictures each get one, and different ones where their words allow it. */
function fixOptionPictures(question: CefrQuestion, display: ExamDisplay): CefrQuestion {
  if (question.section === 'reading' && display.stemMode === 'image') {
    return question.optionImages?.length ? { ...question, optionImages: [] } : question
  }
  const showsPictures = display.optionMode === 'image' || question.examDisplay?.optionMode === 'image'
  if (!showsPictures || !hasFixedOptions(question)) return question
  const pictures = filledTexts(question.optionImages)
  // Too few pictures or too many repeats lead to new ones: 🐱 🐱 🐶 for three options has the count
  // but only two different pictures.
  if (pictures.length >= question.options.length && new Set(pictures).size >= 3) return question
  return { ...question, optionImages: optionPictureHints(question.options, question.explain) }
}

/** Wrong words come from `pool`. Where it has too few, the question keeps what it had. */
export function completeExamQuestion(
  question: CefrQuestion,
  pool: readonly CefrQuestion[],
  categories: readonly BankCategory[],
  params: CefrSectionParams,
): CefrQuestion {
  const { section } = question
  if (!isCefrSection(section)) return question
  // A function, so that the pool is searched here only for listening and reading.
  const words = () => sameCategoryWords(question, pool, categories)
  const completeReadingQuestion =
    params.reading.formatMode === 'text_image' ? completeWordToPicture : completePictureToWord
  const completions = {
    listening: () => completeListeningQuestion(question, words(), params.listening.optionMode),
    speaking: () => (question.type === 'word_read' ? completeSpeakingQuestion(question, params.speaking) : question),
    reading: () => completeReadingQuestion(question, words()),
    // Gaps are drawn at random, so a question that already has a fillDisplay keeps it; otherwise
    // its blanks would move on each pass.
    writing: () => (question.fillDisplay ? question : buildWritingGapQuestion(question, pool, categories, params)),
  }
  const examDisplay = examDisplayOf(section, params)
  // Pictures come after completion because they are matched to the options it made. The new
  // examDisplay goes on last, since fixOptionPictures still reads the one the question had.
  return { ...fixOptionPictures(completions[section](), examDisplay), examDisplay }
}
