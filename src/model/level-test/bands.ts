/** The age bands of the level test. Lookups that follow the server's list are in `records/level-test/bands`. */
import { isRecord, toList, toNumber, toText, type LooseRecord } from '@/base/fields'
import {
  normalizeLinkedBankRatio,
  normalizeSectionParams,
  type CefrSectionParams,
  type LinkedBankRatio,
} from './section-params'

export interface CefrBand {
  readonly ageKey: string
  readonly bankKey: string
  /** Its place on the dial, 1 to 12. */
  readonly hour: number
  readonly rangeLabel: string
  readonly hourLabel: string
  readonly ageYears: number
  readonly cefr: string
  readonly cefrDisplay: string
  readonly cefrNote: string
  /** The size of the band's vocabulary. Each of the two stands for the other when it is missing. */
  readonly poolCap?: number
  readonly vocabCap?: number
  readonly timeLimitMin: number
  readonly cambridgeExam: string
  readonly adaptScenario?: string
  readonly txtFile?: string
  readonly ageLabel?: string
  /** Carried along; it restricts no paper. */
  readonly categoryRanges?: LooseRecord
  /** Missing until an administrator has saved them; the bank's questions decide then. */
  readonly sectionParams?: CefrSectionParams
  readonly linkedBankKey?: string
  readonly linkedBankRatio?: LinkedBankRatio
  /** For administrators, of whom several may be at work on it. */
  readonly revision?: number
}

// prettier-ignore
const BAND_ROWS = [
  // hour, key, range, age, level, level as shown, note, words, minutes, exam, source file
  [12, '5-below', '5岁以下', 4, 'Pre-A1', 'Pre-A1', '启蒙前', 150, 10, 'YLE Starters', '5岁以下Pre-A1'],
  [1, '5-6', '5-6岁', 5, 'Pre-A1（进阶）', 'Pre-A1(进阶)', '启蒙进阶', 300, 10, 'YLE Starters', '5-6岁Pre-A1(进阶)'],
  [2, '6-7', '6-7岁', 6, 'Pre-A1~A1', 'Pre-A1~A1', '启蒙过渡', 450, 15, 'YLE Starters', '6-7岁Pre-A1~A1'],
  [3, '7-8', '7-8岁', 7, 'A1', 'A1', '入门基础', 600, 15, 'YLE Movers', '7-8岁A1'],
  [4, '8-9', '8-9岁', 8, 'A1+', 'A1+', '入门进阶', 800, 15, 'YLE Movers', '8-9岁A1+'],
  [5, '9-10', '9-10岁', 9, 'A2', 'A2', '初级', 1200, 20, 'YLE Flyers', '9-10岁A2'],
  [6, '10-11', '10-11岁', 10, 'A2+', 'A2+', '初级进阶', 1500, 20, 'YLE Flyers / KET', '10-11岁A2+'],
  [7, '11-12', '11-12岁', 11, 'B1', 'B1', '中级', 2500, 25, 'KET', '11-12岁B1'],
  [8, '12-13', '12-13岁', 12, 'B1+', 'B1+', '中级进阶', 3500, 25, 'KET / PET', '12-13岁B1+'],
  [9, '13-14', '13-14岁', 13, 'B2', 'B2', '中高级', 5000, 30, 'PET', '13-14岁B2'],
  [10, '14-15', '14-15岁', 14, 'B2+', 'B2+', '中高级进阶', 6000, 30, 'FCE', '14-15岁B2+'],
  [11, '15-plus', '15岁以上', 15, 'C1', 'C1 C2', '高阶', 8000, 35, 'FCE / CAE', '15岁以上'],
] as const

/** In the dial's order, which also decides ties. */
export const CEFR_BAND_TABLE: readonly CefrBand[] = BAND_ROWS.map(
  ([
    hour,
    ageKey,
    rangeLabel,
    ageYears,
    cefr,
    cefrDisplay,
    cefrNote,
    poolCap,
    timeLimitMin,
    cambridgeExam,
    txtFile,
  ]) => ({
    ageKey,
    bankKey: ageKey,
    hour,
    rangeLabel,
    hourLabel: rangeLabel,
    ageYears,
    cefr,
    cefrDisplay,
    cefrNote,
    poolCap,
    timeLimitMin,
    cambridgeExam,
    txtFile,
  }),
)

/** These have pace tiers of their own. */
export const CEFR_YOUNG_AGE_KEYS: readonly string[] = ['5-below', '5-6', '6-7', '7-8', '8-9', '9-10']
export const CEFR_WRITING_REFERENCE_AGE_KEYS: readonly string[] = ['11-12', '12-13', '13-14', '14-15', '15-plus']

/** The bands of a server's answer or of the stored copy. */
export function toCefrBands(list: unknown): CefrBand[] {
  return toList(list)
    .filter(isRecord)
    .map(band => ({
      ageKey: toText(band.ageKey),
      bankKey: toText(band.bankKey),
      hour: toNumber(band.hour) ?? 0,
      rangeLabel: toText(band.rangeLabel),
      hourLabel: toText(band.hourLabel),
      ageYears: toNumber(band.ageYears) ?? 0,
      cefr: toText(band.cefr),
      cefrDisplay: toText(band.cefrDisplay),
      cefrNote: toText(band.cefrNote),
      poolCap: toNumber(band.poolCap) ?? undefined,
      vocabCap: toNumber(band.vocabCap) ?? undefined,
      timeLimitMin: toNumber(band.timeLimitMin) ?? 0,
      cambridgeExam: toText(band.cambridgeExam),
      adaptScenario: toText(band.adaptScenario),
      txtFile: toText(band.txtFile),
      ageLabel: toText(band.ageLabel),
      categoryRanges: isRecord(band.categoryRanges) ? band.categoryRanges : undefined,
      sectionParams: hasFields(band.sectionParams) ? normalizeSectionParams(band.sectionParams) : undefined,
      linkedBankKey: toText(band.linkedBankKey),
      linkedBankRatio: normalizeLinkedBankRatio(band.linkedBankRatio),
      revision: toNumber(band.revision) ?? undefined,
    }))
}

const hasFields = (value: unknown) => isRecord(value) && Object.keys(value).length > 0

export function displayLevelOf(band: CefrBand): string {
  return band.cefrDisplay || band.cefr
}

/** An age as results store it, for a key that no band names. */
export function ageLabelOfKey(ageKey: string): string {
  return ageKey === '5-below' ? '5岁以下' : `${ageKey}岁`
}

/** The server names ages and levels in Chinese alone: "5岁以下", "Pre-A1(进阶)". */
export function bandTextByLocale(text: string, locale: string): string {
  if (locale !== 'en') return text
  return text
    .replace(/(\d+)岁以下/, 'Under $1')
    .replace(/(\d+)岁以上/, '$1+')
    .replace('岁', '')
    .replace(/[（(]进阶[）)]/, ' (advanced)')
}

/** Makes levels comparable that differ only in brackets, blanks and letter case. */
export function normalizeCefrLevelText(text: string | undefined): string {
  return (text ?? '').replaceAll('（', '(').replaceAll('）', ')').replace(/\s+/g, ' ').trim().toLowerCase()
}

export interface CefrLevelSlot {
  readonly hour: number
  /** The level as it is shown. */
  readonly cefr: string
  readonly cefrNote: string
}

export interface CefrBandSlot extends CefrLevelSlot, Omit<CefrBand, 'ageKey' | 'sectionParams'> {
  readonly key: string
  readonly label: string
  readonly adaptScenario: string
  readonly sectionParams?: Partial<CefrSectionParams>
}

function plainSlotOf(band: CefrBand): CefrBandSlot {
  const { hour, hourLabel, ageYears, rangeLabel, cefrNote, cefrDisplay, bankKey, timeLimitMin, cambridgeExam } = band
  return {
    hour,
    key: band.ageKey,
    label: rangeLabel,
    hourLabel,
    ageYears,
    rangeLabel,
    cefr: displayLevelOf(band),
    cefrNote,
    cefrDisplay,
    bankKey,
    vocabCap: band.vocabCap ?? band.poolCap,
    poolCap: band.poolCap ?? band.vocabCap,
    timeLimitMin,
    cambridgeExam,
    adaptScenario: band.adaptScenario ?? '',
  }
}

export function toCefrBandSlots(bands: readonly CefrBand[] = CEFR_BAND_TABLE): CefrBandSlot[] {
  return bands.map(band => ({
    ...plainSlotOf(band),
    categoryRanges: band.categoryRanges ?? {},
    sectionParams: band.sectionParams ?? {},
    linkedBankKey: band.linkedBankKey ?? '',
    linkedBankRatio: band.linkedBankRatio ?? { current: 100, linked: 0 },
  }))
}

export function toCefrLevelSlots(bands: readonly CefrBand[] = CEFR_BAND_TABLE): CefrLevelSlot[] {
  return bands.map(band => ({ hour: band.hour, cefr: displayLevelOf(band), cefrNote: band.cefrNote }))
}

export const CEFR_BUILTIN_BAND_SLOTS: readonly CefrBandSlot[] = CEFR_BAND_TABLE.map(plainSlotOf)
