/** A band's settings: how each section shows its questions, and the bank that it borrows from. */
import { toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { clamp } from '@/base/numbers'
import { filledTexts, type CefrQuestion, type WritingCaseMode, type WritingFillMode } from './questions'
import { bySection, type CefrSectionKey } from './sections'

/** A mode is a text and not a choice of two: one that this version does not know is kept. */
export interface CefrSectionParams {
  readonly listening: { readonly hasOptions: boolean; readonly optionMode: string }
  readonly speaking: { readonly hasOptions: boolean; readonly promptMode: string }
  readonly reading: { readonly hasOptions: boolean; readonly formatMode: string }
  readonly writing: {
    readonly hasOptions: boolean
    readonly promptMode: string
    readonly fillModes: readonly WritingFillMode[]
    /** The word is typed, not chosen. */
    readonly manualInput: boolean
    readonly caseMode: WritingCaseMode
  }
}

const PROMPT_MODES = {
  field: 'promptMode',
  default: 'image',
  options: [
    { value: 'text', label: '文字出题' },
    { value: 'image', label: '图片出题' },
  ],
} as const

export const CEFR_SECTION_MODES = {
  listening: {
    field: 'optionMode',
    default: 'text',
    options: [
      { value: 'text', label: '文字选项' },
      { value: 'image', label: '图片选项' },
    ],
  },
  speaking: PROMPT_MODES,
  reading: {
    field: 'formatMode',
    default: 'image_text',
    options: [
      { value: 'text_image', label: '题文图答' },
      { value: 'image_text', label: '题图文答' },
    ],
  },
  writing: PROMPT_MODES,
} as const

export const WRITING_FILL_MODE_OPTIONS = [
  { value: 'single', label: '单字母补全' },
  { value: 'double', label: '双字母补全' },
  { value: 'multi', label: '多字母补全' },
] as const

/** What `imageTarget: "answer"` of earlier versions means. */
const PICTURE_ANSWER_MODES = { listening: 'image', speaking: 'text', reading: 'text_image', writing: 'text' }

export function sectionModeField(section: CefrSectionKey) {
  return CEFR_SECTION_MODES[section].field
}

export function normalizeCaseMode(value: unknown): WritingCaseMode {
  return value === 'capitalize' ? 'capitalize' : 'lower'
}

const isOn = (value: unknown) => value === true || value === 'true' || value === 1

const isFillMode = (value: unknown): value is WritingFillMode =>
  WRITING_FILL_MODE_OPTIONS.some(mode => mode.value === value)

/** The value of a section's mode field. */
export function sectionModeOf(value: unknown, section: CefrSectionKey): string {
  const entry = toRecord(value)
  const fallback = entry.imageTarget === 'answer' ? PICTURE_ANSWER_MODES[section] : CEFR_SECTION_MODES[section].default
  return toText(entry[sectionModeField(section)]) || fallback
}

function writingFieldsOf(entry: LooseRecord) {
  const fillModes = (Array.isArray(entry.fillModes) ? toList(entry.fillModes) : [entry.fillMode]).filter(isFillMode)
  return {
    fillModes: fillModes.length ? fillModes : ['single'],
    manualInput: isOn(entry.manualInput),
    caseMode: normalizeCaseMode(entry.caseMode),
  }
}

export function normalizeSectionParam<S extends CefrSectionKey>(value: unknown, section: S): CefrSectionParams[S] {
  const entry = toRecord(value)
  return {
    hasOptions: isOn(entry.hasOptions),
    [sectionModeField(section)]: sectionModeOf(entry, section),
    ...(section === 'writing' && writingFieldsOf(entry)),
  } as CefrSectionParams[S]
}

export function normalizeSectionParams(value: unknown): CefrSectionParams {
  return bySection(section => normalizeSectionParam(toRecord(value)[section], section)) as CefrSectionParams
}

/** The two youngest bands can't read yet, so they always answer by pictures. */
export function isPictureBand(key: string): boolean {
  return ['5-below', '5-6'].includes(key.trim())
}

export function sectionParamsForAgeKey(key: string, value: unknown): CefrSectionParams {
  const params = normalizeSectionParams(value)
  if (!isPictureBand(key)) return params
  return {
    ...params,
    listening: { ...params.listening, optionMode: 'image' },
    reading: { ...params.reading, formatMode: 'text_image' },
  }
}

/** For a band without saved settings: what most of its questions look like. */
export function inferSectionParamsFromQuestions(questions: readonly CefrQuestion[]): CefrSectionParams {
  return normalizeSectionParams(
    bySection(section => {
      const items = questions.filter(question => question.section === section)
      if (!items.length) return {}
      const share = (holds: (item: CefrQuestion) => boolean) => items.filter(holds).length / items.length
      const isSpoken = (item: CefrQuestion) => section === 'speaking' && item.type === 'word_read'
      const withPictureOptions = share(item => filledTexts(item.optionImages).length > 0)
      return {
        hasOptions: share(item => !isSpoken(item) && filledTexts(item.options).length >= 3) > 1 / 2,
        optionMode: withPictureOptions > 1 / 3 ? 'image' : 'text',
        formatMode: withPictureOptions > 1 / 2 ? 'text_image' : 'image_text',
        promptMode: share(item => !!item.imageHint) > 1 / 2 ? 'image' : 'text',
      }
    }),
  )
}

/** The shares, in percent, that a section takes from the band's own bank and from the linked one. */
export interface LinkedBankRatio {
  readonly current: number
  readonly linked: number
}

export function normalizeLinkedBankRatio(value: unknown): LinkedBankRatio {
  const percent = (share: unknown, fallback: number) =>
    clamp(Math.round(Number.isFinite(Number(share)) ? Number(share) : fallback), 0, 100)
  const current = percent(toRecord(value).current, 100)
  const linked = percent(toRecord(value).linked, 0)
  if (!linked) return { current: 100, linked: 0 }
  const sum = current + linked
  return { current: Math.round((current * 100) / sum), linked: Math.round((linked * 100) / sum) }
}

export function linkedBankRatioFromInputs(current: string, linked: string): LinkedBankRatio {
  return normalizeLinkedBankRatio({ current, linked })
}

/** A band can't borrow from itself. */
export function effectiveLinkedBankKey(ownKey: string, linkedKey = ''): string {
  return linkedKey.trim() === ownKey.trim() ? '' : linkedKey.trim()
}
