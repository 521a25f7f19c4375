import { normalizeEnrollmentConfig, type EnrollmentConfig } from '@/model/classes/classes'
import type { Currency } from '@/model/money'
import { normalizeTuitionDiscount, type TuitionDiscount } from '@/model/tuition/discounts'
import { composeTuitionTable, type TuitionTable } from '@/model/tuition/tuition-table'
import type { Texts } from '../../core/problem'
import { day } from './days'
import { paper, type Paper } from './pictures'
import { pupilsFrom } from './pupils'
import { textbook, type SeriesName } from './textbooks'
import { timetables } from './timetables'

interface ClassPlan {
  readonly names: Texts
  readonly ages: readonly [min: number, max: number]
  readonly size: readonly [min: number, max: number]
  /** How many seats are taken, and where in the list of pupils they begin. */
  readonly pupils?: readonly [count: number, start: number]
  /** What families see of the pupils; everything when it is left out. */
  readonly shows?: 'nationalities' | 'nothing'
  readonly timetable?: keyof typeof timetables
  /** In place of it: photos of one, in Chinese and in English, or the key of one that several classes share. */
  readonly photos?: readonly [zh: Paper, en: Paper]
  readonly linkedTimetable?: string
  /** Or no more than when it meets: "14:30-16:00". */
  readonly time?: string
  readonly textbook?: readonly [series: SeriesName, level?: number]
  /** Its own prices; else those of the school. */
  readonly tuition?: TuitionTable
  readonly discount?: TuitionDiscount
  readonly isHidden?: true
}

export function classes(
  plans: Readonly<Record<string, ClassPlan>>,
  sharedTimetables: Readonly<Record<string, Required<Pick<ClassPlan, 'names' | 'photos'>>>> = {},
): EnrollmentConfig {
  const entries = Object.entries(plans)
  return normalizeEnrollmentConfig({
    scheduleLibrary: Object.entries(sharedTimetables).map(([key, { names, photos }]) => ({
      key,
      label: names[0],
      labelEn: names[1],
      ...photoFields(photos),
    })),
    classDefs: entries.map(([key, { names }]) => ({ key, label: names[0], labelEn: names[1] })),
    classes: Object.fromEntries(entries.map(([key, plan]) => [key, classOf(plan)])),
  })
}

function classOf({ ages, size, pupils: [count, start] = [0, 0], shows, timetable, isHidden, ...plan }: ClassPlan) {
  return {
    minAge: ages[0],
    maxAge: ages[1],
    minCount: size[0],
    maxCount: size[1],
    students: pupilsFrom(start, count, ...ages),
    showStudentDisplay: shows !== 'nothing',
    showStudentInfo: shows !== 'nationalities',
    showClass: !isHidden,
    schedule: timetable && timetables[timetable],
    ...(plan.photos && photoFields(plan.photos)),
    ...(plan.time && { scheduleMode: 'simple', simpleSchedule: { time: plan.time } }),
    linkedScheduleKey: plan.linkedTimetable,
    textbook: plan.textbook && textbook(...plan.textbook),
    tuitionTable: plan.tuition,
    discount: plan.discount,
  }
}

function photoFields([zh, en]: readonly [Paper, Paper]) {
  return { scheduleImageZh: paper(zh), scheduleImageEn: paper(en) }
}

/** Prices by the number of weeks, then by the number of months. */
export function tuition(
  currency: Currency,
  byWeeks: Readonly<Record<number, number>>,
  byMonths: Readonly<Record<number, number>> = {},
): TuitionTable {
  const table = (prices: Readonly<Record<number, number>>, unit: string) =>
    Object.fromEntries(Object.entries(prices).map(([length, price]) => [length + unit, String(price)]))
  return composeTuitionTable({ weeks: table(byWeeks, '周'), months: table(byMonths, '月') }, currency)
}

/** `zhe` 8.5 is 15 % off, from the first of these days to the last, counted from today. */
export function discount(zhe: number, [from, to]: readonly [number, number], tagId: string): TuitionDiscount {
  return normalizeTuitionDiscount({ enabled: true, zhe, tagId, startDate: day(from), endDate: day(to) })
}
