/** The levels of a textbook series: for which age, which English level and which exam each one is. */
import { isRecord, toList, toRecord, toText } from '@/base/fields'
import { clamp, roundHalfUp } from '@/base/numbers'
import { clipDomesticStage, clipTeachingLevelName, sliceCodePoints } from '../text/text-limits'

export interface TeachingMaterialLevel {
  /** Tells the levels apart in the editor; never saved. */
  _key: string
  /** May be empty: it is then shown as "Level 2". */
  name: string
  /** "6 - 8" or "" */
  suggestedAge: string
  /** "A1", "A1 - A2", "至 A2" or "" */
  cefr: string
  cambridgeExam: string
  /** The stage of a Chinese school that it corresponds to. */
  domesticStage: string
  units: string[]
}

export type TeachingLevelPayload = Omit<TeachingMaterialLevel, '_key'>

/** What is left out is still empty. */
export type TeachingLevelFields = Partial<TeachingMaterialLevel>

const MIN_AGE = 5
const MAX_AGE = 15

export const TEACHING_LEVEL_AGE_VALUES: readonly string[] = Array.from({ length: MAX_AGE - MIN_AGE + 1 }, (_, index) =>
  String(MIN_AGE + index),
)

export const CEFR_LEVEL_OPTIONS: readonly string[] = 'Pre-A1 Pre-A1+ A1 A1+ A2 A2+ B1 B1+ B2 B2+ C1 C2'.split(' ')

/** "No" of the pickers. */
const NONE = '无'

export const CAMBRIDGE_EXAM_OPTIONS: readonly string[] = [
  NONE,
  'YLE Starters（预备）',
  'YLE Starters',
  'YLE Movers',
  'YLE Flyers',
  'YLE Flyers / KET',
  'KET',
  'PET',
  'FCE',
]

export const MAX_MATERIAL_UNITS = 40

const CEFR_ALIASES: Readonly<Record<string, string>> = {
  'Pre A1': 'Pre-A1',
  PreA1: 'Pre-A1',
  'Pre A1+': 'Pre-A1+',
  'PreA1+': 'Pre-A1+',
  'B1-': 'B1',
}

/** The level as the pickers write it, "" for what is none. */
function toCefrLevel(text: string): string {
  const level = text.trim()
  const known = CEFR_ALIASES[level] ?? level
  return CEFR_LEVEL_OPTIONS.includes(known) ? known : ''
}

export function parseCefrRange(text: string): { min: string; max: string } {
  const range = text.trim()
  const upperEnd = /^至\s+(.+)$/.exec(range)?.[1]
  if (upperEnd) return { min: '', max: toCefrLevel(upperEnd) }
  const [min = '', max, ...more] = range.split(/\s+[-–—~至到]\s+/)
  if (max !== undefined && !more.length) return { min: toCefrLevel(min), max: toCefrLevel(max) }
  return { min: toCefrLevel(range), max: '' }
}

export function formatCefrRange(min: string, max: string): string {
  const [lower, upper] = [toCefrLevel(min), toCefrLevel(max)]
  if (!upper || lower === upper) return lower
  return lower ? `${lower} - ${upper}` : `至 ${upper}`
}

/** 1 to 12. */
export function cefrLevelOrdinal(level: string, fallback = 0): number {
  return CEFR_LEVEL_OPTIONS.indexOf(toCefrLevel(level)) + 1 || fallback
}

export function normalizeCefrRangeText(text: unknown): string {
  const { min, max } = parseCefrRange(sliceCodePoints(text, 40))
  return formatCefrRange(min, max)
}

export function parseSuggestedAgeRange(text: string): { min: number; max: number } | null {
  const range = text.trim()
  // The one label of the old list that didn't say what it meant.
  if (range === '10-12 岁') return { min: 10, max: 11 }
  const [, first, second] = /^(\d{1,2})\s*[-–—~至到]\s*(\d{1,2})\s*(?:岁|年龄)?$/.exec(range) ?? []
  const min = Math.min(Number(first), Number(second))
  const max = Math.max(Number(first), Number(second))
  return min >= MIN_AGE && max <= MAX_AGE ? { min, max } : null
}

export function formatSuggestedAgeRange(first: number, second: number): string {
  const [min, max] = [first, second].map(age => clamp(roundHalfUp(age), MIN_AGE, MAX_AGE)).sort((a, b) => a - b)
  return `${min} - ${max}`
}

export function normalizeSuggestedAge(text: unknown): string {
  const range = parseSuggestedAgeRange(sliceCodePoints(text, 24))
  return range ? formatSuggestedAgeRange(range.min, range.max) : ''
}

export function normalizeCambridgeExam(text: unknown): string {
  const exam = toText(text)
  return exam !== NONE && CAMBRIDGE_EXAM_OPTIONS.includes(exam) ? exam : ''
}

export function normalizeMaterialUnitTitles(units: unknown): string[] {
  const titles = toList(units).map(unit => sliceCodePoints(isRecord(unit) ? unit.title || unit.name : unit, 80))
  return [...new Set(titles.filter(toText))].slice(0, MAX_MATERIAL_UNITS)
}

/** "Level 1" for the first. */
export function defaultTeachingLevelName(index: number): string {
  return `Level ${index + 1}`
}

export function teachingLevelDisplayName(level: TeachingLevelFields | undefined, index: number): string {
  return clipTeachingLevelName(level?.name) || defaultTeachingLevelName(index)
}

/** "m_1790000000000_k3x9q2": what an editor tells new entries apart by. */
export function createEditorKey(prefix: string, randomLength: number, now = Date.now()): string {
  const random = Array.from({ length: randomLength }, () => Math.floor(Math.random() * 36).toString(36))
  return `${prefix}_${now}_${random.join('')}`
}

export function readTeachingLevel(value: unknown): TeachingLevelPayload {
  const stored = toRecord(value)
  return {
    name: clipTeachingLevelName(stored.name),
    suggestedAge: normalizeSuggestedAge(stored.suggestedAge),
    cefr: normalizeCefrRangeText(stored.cefr),
    cambridgeExam: normalizeCambridgeExam(stored.cambridgeExam),
    domesticStage: clipDomesticStage(stored.domesticStage),
    units: normalizeMaterialUnitTitles(stored.units),
  }
}

export function normalizeTeachingLevel(
  level: TeachingLevelFields,
  index = 0,
  withDefaultName = false,
): TeachingMaterialLevel {
  const read = readTeachingLevel(level)
  const name = withDefaultName ? teachingLevelDisplayName(read, index) : read.name
  return { _key: level._key || createEditorKey('lv', 4), ...read, name }
}

/** The level as the server keeps it. */
export function teachingLevelPayload(level: TeachingLevelFields, index: number): TeachingLevelPayload {
  const read = readTeachingLevel(level)
  return { ...read, name: teachingLevelDisplayName(read, index) }
}

/** Whether it says more than its name. */
export function hasTeachingLevelDetails(level: TeachingLevelFields): boolean {
  const { suggestedAge, cefr, cambridgeExam, domesticStage, units = [] } = level
  return [suggestedAge, cefr, cambridgeExam, domesticStage].some(text => text?.trim()) || units.length > 0
}

export function hasTeachingLevelContent(level: TeachingLevelFields): boolean {
  return Boolean(level.name?.trim()) || hasTeachingLevelDetails(level)
}
