/** When a class meets: a timetable, one time text, or a photo; its own or one of the institution's templates. */
import { toList, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { hasScheduleImage, normalizeScheduleImageFields, type ScheduleImageFields } from './schedule-images'
import { filledScheduleRows, normalizeScheduleRow, type ScheduleRow } from './schedule-rows'

type ScheduleMode = 'detailed' | 'simple'
type ScheduleEntryMode = 'manual' | 'image'

/** The schedule fields that classes and templates share. */
export interface Schedule extends ScheduleImageFields {
  showSchedule: boolean
  scheduleMode: ScheduleMode
  /** Whether the schedule is a photo. */
  scheduleEntryMode: ScheduleEntryMode
  /** All there is to say in simple mode. */
  simpleSchedule: { time: string }
  /** At least one row, be it blank. */
  schedule: ScheduleRow[]
}

/** An entry of an institution's schedule library, which any class may link to. */
export interface ScheduleTemplate extends Schedule {
  key: string
  label: string
  labelEn: string
  /** Shown for classes without a schedule. */
  isUniversal: boolean
}

export interface ScheduleLibrary {
  scheduleLibrary: ScheduleTemplate[]
  /** The universal template; "" for an empty library. */
  universalScheduleKey: string
}

/** A schedule to show. Sample classes have none. */
type ShownSchedule = Partial<Schedule> | null | undefined

/** What the functions below read of an institution's classes section. */
interface ScheduleConfig<C = Schedule> {
  scheduleLibrary: readonly ScheduleTemplate[]
  universalScheduleKey: string
  /** By class key; a class may show a template in place of its own schedule. */
  classes: Readonly<Record<string, C & { linkedScheduleKey?: string }>>
}

const DEFAULT_LABEL = '课程表'

function normalizeScheduleMode(value: unknown): ScheduleMode {
  return value === 'simple' ? 'simple' : 'detailed'
}

export function isSimpleScheduleMode(schedule: ShownSchedule): boolean {
  return schedule?.scheduleMode === 'simple'
}

function normalizeScheduleEntryMode(value: unknown): ScheduleEntryMode {
  return value === 'image' ? 'image' : 'manual'
}

/** The schedule of a class. */
export function normalizeSchedule(raw: unknown): Schedule {
  const stored = toRecord(raw)
  const images = normalizeScheduleImageFields(stored)
  const hasImage = Boolean(images.scheduleImageZh || images.scheduleImageEn)
  const rows = toList(stored.schedule).map(normalizeScheduleRow)
  const simple = { time: toText(toRecord(stored.simpleSchedule).time) }
  if (!simple.time && !hasImage && stored.scheduleMode === 'simple')
    simple.time = rows.find(row => row.time)?.time ?? ''
  return {
    showSchedule: stored.showSchedule !== false,
    scheduleMode: normalizeScheduleMode(stored.scheduleMode),
    scheduleEntryMode: hasImage ? 'image' : 'manual',
    ...images,
    simpleSchedule: simple,
    schedule: rows.length ? rows : [normalizeScheduleRow(null)],
  }
}

function generateScheduleKey(label: string, now = Date.now()): string {
  return `sch_${label.replace(/\s+/g, '_').slice(0, 20)}_${now.toString(36).slice(-4)}`
}

export function normalizeScheduleTemplate(
  raw: unknown,
  defaultLabel = DEFAULT_LABEL,
  defaultLabelEn = '',
): ScheduleTemplate {
  const stored = toRecord(raw)
  const label = toText(stored.label ?? defaultLabel)
  const labelEn = toText(stored.labelEn ?? defaultLabelEn)
  const schedule = normalizeSchedule(stored)
  return {
    key: toText(stored.key) || generateScheduleKey(label || labelEn || defaultLabel || DEFAULT_LABEL),
    label,
    labelEn,
    isUniversal: stored.isUniversal === true,
    ...schedule,
    // Unlike a class, a template may wait for its photo.
    scheduleEntryMode: normalizeScheduleEntryMode(hasScheduleImage(schedule) ? 'image' : stored.scheduleEntryMode),
  }
}

/** An institution's templates; the first is the universal one where none is chosen. */
export function normalizeScheduleLibrary(config: unknown): ScheduleLibrary {
  const stored = toRecord(config)
  const scheduleLibrary = toList(stored.scheduleLibrary).map((template, i) =>
    normalizeScheduleTemplate(template, `${DEFAULT_LABEL}${i + 1}`),
  )
  const chosen = toText(stored.universalScheduleKey)
  const universal = scheduleLibrary.find(template => template.key === chosen) ?? scheduleLibrary[0]
  return { scheduleLibrary, universalScheduleKey: universal?.key ?? '' }
}

export function scheduleShowsImage(schedule: ShownSchedule): boolean {
  const asImage = schedule?.scheduleEntryMode === 'image' || isSimpleScheduleMode(schedule)
  return asImage && hasScheduleImage(schedule)
}

/** The rows to show: of a simple schedule one with its time alone. */
export function scheduleDisplayRows(schedule: ShownSchedule): ScheduleRow[] {
  if (!isSimpleScheduleMode(schedule)) return filledScheduleRows(schedule?.schedule ?? [])
  const time = schedule?.simpleSchedule?.time
  return time ? [normalizeScheduleRow({ time })] : []
}

export function scheduleHasContent(schedule: ShownSchedule): boolean {
  return scheduleShowsImage(schedule) || scheduleDisplayRows(schedule).length > 0
}

const isShown = (schedule: Schedule) => schedule.showSchedule && scheduleHasContent(schedule)

export function findScheduleTemplate(
  config: Pick<ScheduleConfig, 'scheduleLibrary'>,
  key = '',
): ScheduleTemplate | null {
  return config.scheduleLibrary.find(template => template.key === key) ?? null
}

/** The schedule that a class shows: the template it links to, else its own, where there is something to show. */
export function resolveClassSchedule<C extends Schedule>(
  config: ScheduleConfig<C>,
  classKey: string,
): C | ScheduleTemplate | null {
  const own = config.classes[classKey]
  const template = findScheduleTemplate(config, own?.linkedScheduleKey)
  return [template, own].find(schedule => schedule && isShown(schedule)) ?? null
}

export function resolveUniversalSchedule(config: ScheduleLibrary): ScheduleTemplate | null {
  const template = findScheduleTemplate(config, config.universalScheduleKey)
  return template && isShown(template) ? template : null
}

/** Makes one template the universal one; an unknown or empty key leaves none chosen. */
export function setUniversalSchedule<C extends ScheduleLibrary>(config: C, chosen = ''): C {
  const scheduleLibrary = config.scheduleLibrary.map(template => ({
    ...template,
    isUniversal: template.key === chosen,
  }))
  const known = scheduleLibrary.some(template => template.isUniversal)
  return { ...config, scheduleLibrary, universalScheduleKey: known ? chosen : '' }
}

/** The base, or the base and the first number that no template has yet. */
export function uniqueScheduleLabel(
  config: Pick<ScheduleConfig, 'scheduleLibrary'>,
  base = DEFAULT_LABEL,
  field: 'label' | 'labelEn' = 'label',
): string {
  const wanted = base.trim()
  const taken = new Set(config.scheduleLibrary.map(template => template[field]))
  let label = wanted
  for (let n = 1; wanted && taken.has(label); n++) label = `${wanted}${n}`
  return label
}

/** "课程表2", or "课程表" where there is only one. */
export function defaultScheduleLabel(index: number, count: number, locale: AppLocale): string {
  const label = locale === 'en' ? 'TimeTable' : DEFAULT_LABEL
  return count > 1 ? `${label}${Math.max(0, index) + 1}` : label
}
