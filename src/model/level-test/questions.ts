/** A question of the level test, as banks store it and as a paper shows it. */
import { firstText, isRecord, toList, toNumber, toText } from '@/base/fields'

export type WritingFillMode = 'single' | 'double' | 'multi'
export type WritingCaseMode = 'lower' | 'capitalize'

export interface ExamDisplay {
  readonly stemMode: 'audio' | 'image' | 'text'
  readonly optionMode: 'image' | 'text' | 'none'
  /** Writing only. */
  readonly manualInput?: boolean
}

export interface CefrQuestion {
  /** One of the four sections; a server may still hold the retired "grammar" and "vocabulary". */
  readonly section: string
  /** "single_choice", "word_read", "image_match", "letter_fill", and in a paper also "word_fill". */
  readonly type: string
  readonly stem: string
  readonly explain: string
  /** "main · sub" */
  readonly category: string
  readonly categoryId: string
  readonly subCategory: string
  readonly subCategoryId: string
  /** The target word, in lower case. */
  readonly vocabWord: string
  readonly listenText?: string
  readonly listenPassage?: string
  /** An emoji, a "/static/" path or a web address. */
  readonly imageHint?: string
  /** Empty when they are made with the paper. */
  readonly options: readonly string[]
  readonly optionImages?: readonly string[]
  readonly answer: number
  /** As in "prea1-listening-12". The four questions of a word share the number. */
  readonly poolId: string

  // Only the server's copy has these.
  readonly auditApproved?: boolean
  readonly auditPassAt?: string | null
  readonly pendingCorrection?: boolean
  /** The number under which the manager lists it. */
  readonly seq?: number

  // Completion adds these.
  readonly examDisplay?: ExamDisplay
  /** The word with "_" in every gap. */
  readonly fillDisplay?: string
  readonly fillMode?: WritingFillMode
  readonly gapIndices?: readonly number[]
  readonly gapIndex?: number
  readonly gapLetter?: string
  readonly gapLetters?: readonly string[]
  readonly correctWord?: string
  readonly manualInput?: boolean
  readonly caseMode?: WritingCaseMode
}

export const LISTENING_STEM = 'Listen and choose the right word.'
export const READING_STEM = '请选择图片对应的英语单词'

/** The questions of a server's answer. */
export function toCefrQuestions(list: unknown): CefrQuestion[] {
  return toList(list)
    .filter(isRecord)
    .map(item => ({
      section: toText(item.section),
      type: toText(item.type),
      stem: toText(item.stem),
      explain: toText(item.explain),
      category: firstText(item, 'category', 'sub_category'),
      categoryId: toText(item.categoryId),
      subCategory: firstText(item, 'subCategory', 'sub_category'),
      subCategoryId: firstText(item, 'subCategoryId', 'sub_category_id'),
      vocabWord: toText(item.vocabWord),
      listenText: toText(item.listenText) || undefined,
      listenPassage: toText(item.listenPassage) || undefined,
      imageHint: toText(item.imageHint) || undefined,
      options: toList(item.options).map(toText),
      optionImages: Array.isArray(item.optionImages) ? item.optionImages.map(toText) : undefined,
      answer: toNumber(item.answer) ?? 0,
      poolId: toText(item.poolId),
      auditApproved: !!item.auditApproved,
      auditPassAt: toText(item.auditPassAt) || null,
      pendingCorrection: !!item.pendingCorrection,
      seq: toNumber(item.seq) ?? undefined,
      fillDisplay: toText(item.fillDisplay) || undefined,
    }))
}

export function filledTexts(texts: readonly string[] = []): string[] {
  return texts.map(text => text.trim()).filter(Boolean)
}

export function poolSeqFromId(poolId: string): number | undefined {
  const digits = /-(\d+)$/.exec(poolId)?.[1]
  return digits ? Number(digits) : undefined
}

export function byPoolSeq(a: CefrQuestion, b: CefrQuestion): number {
  return (poolSeqFromId(a.poolId) ?? 0) - (poolSeqFromId(b.poolId) ?? 0)
}

export function isLegacySectionQuestion(question: CefrQuestion): boolean {
  return question.section === 'grammar' || question.section === 'vocabulary'
}

export function isAuditApproved(question: CefrQuestion): boolean {
  return !!(question.auditPassAt || question.auditApproved)
}

export function isUsableBankQuestion(question: CefrQuestion): boolean {
  return !question.pendingCorrection && !isLegacySectionQuestion(question) && isAuditApproved(question)
}
