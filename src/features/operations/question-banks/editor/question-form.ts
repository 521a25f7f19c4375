/** A question as the editor's inputs hold it. */
import { isRecord } from '@/base/fields'
import type { QuestionChanges } from '@/model/level-test/calls'
import {
  findBankCategoryById,
  joinCategoryLabel,
  resolveQuestionCategoryId,
  resolveQuestionSubCategoryId,
  type BankCategory,
} from '@/model/level-test/categories'
import { questionNeedsExamCompletion } from '@/model/level-test/paper/completion'
import { questionTargetWord } from '@/model/level-test/paper/word-choice'
import { vocabImagePathForWord } from '@/model/level-test/pictures/picture-hints'
import { editsBetween } from '@/ui/forms/kept/form-edits'
import { LISTENING_STEM, READING_STEM, type CefrQuestion } from '@/model/level-test/questions'
import {
  dictionaryPictureOf,
  displayAdminWord,
  questionEnglishPrompt,
  type QuestionCardRecord,
} from '../questions/question-cards'

interface Placement {
  categoryId: string
  mainName: string
  subCategoryId: string
  subName: string
}

export interface QuestionForm extends Placement {
  readonly poolId: string
  readonly seq?: number
  readonly section: string
  stem: string
  options: string[]
  answer: number
  explain: string
  listenText: string
  vocabWord: string
  imageHint: string
}

/** A question as it was left unsaved, and as it was before. */
export interface KeptQuestion {
  readonly form: QuestionForm
  readonly before: QuestionForm
}

export function readKeptQuestion(stored: unknown): KeptQuestion | null {
  return isRecord(stored) && isRecord(stored.form) && isRecord(stored.before)
    ? (stored as unknown as KeptQuestion)
    : null
}

/** What was edited. Another preview has other options, so the right answer is kept together with its own. */
export function keptEditsOf({ form, before }: KeptQuestion): Partial<QuestionForm> {
  const fields = editsBetween(before, form)?.fields ?? {}
  const { options, answer } = form
  return 'options' in fields || 'answer' in fields ? { ...fields, options, answer } : fields
}

/** It can change with every keystroke in an option or in the word. */
export function hasNoFixedOptions(
  { section, vocabWord, options }: Pick<CefrQuestion, 'section' | 'vocabWord' | 'options'>,
  ageKey: string,
): boolean {
  return questionNeedsExamCompletion({ section, vocabWord, options }, ageKey)
}

/** Listening and writing without options are nothing but their word, which stands in the stem field. */
export function stemHoldsWord(form: QuestionForm, ageKey: string): boolean {
  return (form.section === 'listening' || form.section === 'writing') && hasNoFixedOptions(form, ageKey)
}

export function editStemLabel(form: QuestionForm, ageKey: string): string {
  if (form.section === 'speaking') return '英文提问'
  if (stemHoldsWord(form, ageKey)) return '单词'
  return hasNoFixedOptions(form, ageKey) ? '阅读任务' : '题干'
}

export function placementIn(category?: BankCategory, sub = category?.subs[0]): Placement {
  return {
    categoryId: category?.id ?? '',
    mainName: category?.name ?? '',
    subCategoryId: sub?.id ?? '',
    subName: sub?.name ?? '',
  }
}

function placementOf(question: CefrQuestion, categories: readonly BankCategory[]): Placement {
  const categoryId = resolveQuestionCategoryId(question, categories) || question.categoryId
  if (!categoryId) return placementIn(categories[0])
  const subCategoryId = resolveQuestionSubCategoryId(question, categories) || question.subCategoryId
  const category = findBankCategoryById(categories, categoryId)
  const subName = category?.subs.find(sub => sub.id === subCategoryId)?.name ?? question.subCategory
  return { categoryId, mainName: category?.name ?? '', subCategoryId, subName }
}

/** Judged as the editor will show it: the stem of a preview must not be taken for the word and saved as that. */
function editStemFromQuestion(card: QuestionCardRecord, ageKey: string): string {
  if (!hasNoFixedOptions(card, ageKey)) return card.stem
  if (card.section === 'speaking') return questionEnglishPrompt(card) || card.stem
  return card.section === 'reading' ? card.storedStem || READING_STEM : displayAdminWord(card)
}

export function questionFormOf(
  card: QuestionCardRecord,
  ageKey: string,
  categories: readonly BankCategory[],
): QuestionForm {
  const { poolId, seq, section, answer, explain } = card
  const word = questionTargetWord(card)
  return {
    poolId,
    seq,
    section,
    answer,
    explain,
    stem: editStemFromQuestion(card, ageKey),
    options: Array.from({ length: Math.max(3, card.options.length) }, (_, index) => card.options[index] ?? ''),
    listenText: card.listenText || word,
    vocabWord: card.vocabWord || word,
    imageHint: vocabImagePathForWord(word) || card.imageHint || dictionaryPictureOf(word, explain),
    ...placementOf(card, categories),
  }
}

/** The word as it stands in the editor now. */
export function editedWordOf(form: QuestionForm, ageKey: string): string {
  return (stemHoldsWord(form, ageKey) && form.stem.trim().toLowerCase()) || questionTargetWord(form)
}

function textsOf(form: QuestionForm, ageKey: string): QuestionChanges {
  const { section, stem, options, answer, listenText } = form
  if (!hasNoFixedOptions(form, ageKey)) return { stem, options, answer, ...(section === 'listening' && { listenText }) }
  const bare = { stem, options: [], answer: 0 }
  if (section === 'speaking') return { ...bare, stem: stem.trim(), listenText: stem.trim() }
  if (section !== 'listening') return bare
  return {
    ...bare,
    stem: LISTENING_STEM,
    listenText: (stem.trim() || form.vocabWord.trim()).toLowerCase() || undefined,
  }
}

/** What is left undefined stays as the server has it. */
function questionFieldsOf(form: QuestionForm, ageKey: string): QuestionChanges {
  return {
    ...textsOf(form, ageKey),
    explain: form.explain,
    category: joinCategoryLabel(form.mainName, form.subName),
    categoryId: form.categoryId || undefined,
    subCategory: form.subName || undefined,
    subCategoryId: form.subCategoryId || undefined,
    vocabWord: editedWordOf(form, ageKey) || form.stem.trim().toLowerCase() || undefined,
    imageHint: form.imageHint || undefined,
  }
}

/** Options that were not edited may be a preview's, and a colleague may have changed the other fields meanwhile. */
export function questionChangesOf(form: QuestionForm, before: QuestionForm, ageKey: string): QuestionChanges {
  const edited = editsBetween(questionFieldsOf(before, ageKey), questionFieldsOf(form, ageKey))?.fields ?? {}
  const isNewBareWord = 'vocabWord' in edited && hasNoFixedOptions(form, ageKey)
  // With options that are drawn anew each time, a listening question reads out its word and nothing else. The options on
  // the screen don't fit another word.
  const isReadOtherwise = form.section === 'listening' && 'listenText' in edited && !('vocabWord' in edited)
  const hasNewOptions = 'options' in edited || 'answer' in edited || isNewBareWord || isReadOtherwise
  return hasNewOptions ? { ...textsOf(form, ageKey), ...edited } : edited
}
