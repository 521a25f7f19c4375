/** What families see of an institution's classes: seats, students, schedules. */
import { daysSinceMonday } from '@/base/dates'
import { toList, toNumber, toRecord } from '@/base/fields'
import { roundHalfUp } from '@/base/numbers'
import { localText, type AppLocale } from '@/locale/lookup'
import { buildNationalityStats, nationalityFlagImageUrl, type NationalityCount } from '../countries/nationality-flags'
import { pickByLocale } from '../text/bilingual'
import { studentDisplayFlags, studentDisplayName, studentHasName, type ClassStudent } from './class-students'
import { buildTextbookDisplay, type TextbookDisplay } from './class-textbook'
import {
  ageProfileText,
  normalizeEnrollmentConfig,
  type ClassConfig,
  type DemoClassKey,
  type EnrollmentConfig,
} from './classes'
import {
  normalizeSchedule,
  resolveClassSchedule,
  resolveUniversalSchedule,
  scheduleDisplayRows,
  type ScheduleTemplate,
} from './schedules'

/** The institution's record, of which only these fields are read. */
export interface ClassFields {
  id?: unknown
  enrollmentConfig?: unknown
}

interface FreeSeat {
  filled: false
}

/** A student of whom nothing may be shown. */
interface HiddenSeat {
  filled: true
  hidden: true
  studentHidden: true
  nationality: ''
  gender: 'male'
}

/** What may not be shown, and what nobody has stated, is "". */
export interface ShownSeat {
  filled: true
  hidden: false
  studentHidden: false
  name: string
  age: string
  nationality: string
  /** "male" also where it is hidden or unknown. */
  gender: 'male' | 'female'
  flagImgUrl: string
  hiddenInfo: boolean
  hiddenNationality: boolean
}

export type SeatSlot = FreeSeat | HiddenSeat | ShownSeat

interface SeatFields {
  /** One for each place of the class. */
  seatSlots: SeatSlot[]
  nationalityStats: NationalityCount[]
  /** Share of the students from China. */
  chinaPercent: number
}

/** A class as families see it. Its schedule is the one that it shows, be it its own or a linked template. */
export interface ClassEnrollmentView extends SeatFields, Omit<ClassConfig, 'students' | 'textbook' | 'schedule'> {
  key: string
  /** "偏少儿英语" */
  ageProfile: string
  schedule: ReturnType<typeof scheduleDisplayRows>
  textbook: TextbookDisplay
  textbookAdded: boolean
  showTextbook: boolean
}

/** A made-up class for institutions that have entered none. Pages mark it with `demoClassMark`. */
interface DemoClass extends SeatFields {
  key: DemoClassKey
  label: string
  labelEn: string
  maxCount: number
  minEnrolled: number
  maxEnrolled: number
  enrolled: number
  isDemo: true
}

/** A class to choose from, real or made up. */
export type EnrollmentClass = Partial<ClassEnrollmentView> &
  Pick<ClassEnrollmentView, 'key' | 'label' | 'maxCount' | 'enrolled' | keyof SeatFields> & { isDemo?: true }

type EnrollmentDisplay =
  | { showSection: false; classes: [] }
  | {
      showSection: true
      classes: ClassEnrollmentView[]
      config: EnrollmentConfig
      universalSchedule: ScheduleTemplate | null
      hasUniversalSchedule: boolean
    }

const DEMO_CLASSES: readonly Omit<DemoClass, 'enrolled' | 'isDemo' | keyof SeatFields>[] = [
  { key: 'kids', label: '少儿班', labelEn: 'Kids class', maxCount: 6, minEnrolled: 2, maxEnrolled: 6 },
  { key: 'teens', label: '青少年班', labelEn: 'Teen class', maxCount: 8, minEnrolled: 4, maxEnrolled: 8 },
  { key: 'adult', label: '成人班', labelEn: 'Adult class', maxCount: 10, minEnrolled: 6, maxEnrolled: 10 },
]

const DEMO_SEAT_NATIONALITIES = [
  '中国',
  '马来西亚',
  '新加坡',
  '日本',
  '韩国',
  '泰国',
  '印度尼西亚',
  '越南',
  '菲律宾',
  '沙特阿拉伯',
] as const

function describeSeats(seatSlots: SeatSlot[]): SeatFields {
  const taken = seatSlots.filter(seat => seat.filled)
  const fromChina = taken.filter(seat => seat.nationality === '中国').length
  return {
    seatSlots,
    nationalityStats: buildNationalityStats(taken),
    chinaPercent: taken.length ? roundHalfUp((100 * fromChina) / taken.length) : 0,
  }
}

/** A seat with what both the class and the student allow to be shown. */
function buildSeat(student: ClassStudent, config: ClassConfig): SeatSlot {
  if (!studentHasName(student)) return { filled: false }
  const flags = studentDisplayFlags(student)
  const showsInfo = config.showStudentDisplay && config.showStudentInfo
  const showsGender = showsInfo && flags.showGender
  const showsNationality = config.showStudentDisplay && config.showStudentNationality && flags.showNationality
  if (!showsGender && !showsNationality) {
    return { filled: true, hidden: true, studentHidden: true, nationality: '', gender: 'male' }
  }
  return {
    filled: true,
    hidden: false,
    studentHidden: false,
    name: showsInfo && flags.showName ? studentDisplayName(student) : '',
    age: flags.showAge ? student.age : '',
    nationality: showsNationality ? student.nationality : '',
    gender: (showsGender && student.gender) || 'male',
    flagImgUrl: showsNationality ? nationalityFlagImageUrl(student.nationality) : '',
    hiddenInfo: !showsGender,
    hiddenNationality: !showsNationality,
  }
}

function buildClassView(config: EnrollmentConfig, key: string, stored: ClassConfig): ClassEnrollmentView {
  const { textbook, students, ...fields } = stored
  const schedule = resolveClassSchedule(config, key) ?? stored
  return {
    key,
    ...fields,
    ageProfile: ageProfileText(stored.minAge, stored.maxAge),
    ...normalizeSchedule(schedule),
    schedule: scheduleDisplayRows(schedule),
    showTextbook: textbook.showTextbook,
    textbookAdded: textbook.added,
    textbook: buildTextbookDisplay(textbook),
    ...describeSeats(students.map(student => buildSeat(student, stored))),
  }
}

export function buildEnrollmentDisplay(institution: ClassFields | null | undefined): EnrollmentDisplay {
  const config = normalizeEnrollmentConfig(institution?.enrollmentConfig)
  if (!config.showSection) return { showSection: false, classes: [] }
  const universalSchedule = resolveUniversalSchedule(config)
  return {
    showSection: true,
    classes: config.classDefs.flatMap(({ key }) => {
      const stored = config.classes[key]
      return stored?.showClass ? buildClassView(config, key, stored) : []
    }),
    config,
    universalSchedule,
    hasUniversalSchedule: universalSchedule !== null,
  }
}

/** Whether the institution has entered classes, be they visible or not. */
export function hasOwnClasses(institution: ClassFields | null | undefined): boolean {
  return toList(toRecord(institution?.enrollmentConfig).classDefs).length > 0
}

/** The classes that a family can choose from: made-up ones where there is none to see, unless they are hidden. */
export function resolveEnrollmentClasses(
  institution: ClassFields | null | undefined,
  now: Date = new Date(),
): EnrollmentClass[] {
  const { showSection, classes } = buildEnrollmentDisplay(institution)
  if (classes.length || (!showSection && hasOwnClasses(institution))) return classes
  return buildDemoEnrollmentClasses(institution, startOfWeekMonday(now))
}

/** Three classes whose seats depend on the institution and the date: with a Monday, they change week by week. */
export function buildDemoEnrollmentClasses(
  institution: Pick<ClassFields, 'id'> | null | undefined,
  date: Date,
): DemoClass[] {
  const id = Math.floor(Math.abs(toNumber(institution?.id) ?? 0))
  const seed = id + 37 * (date.getMonth() + 1) + 11 * date.getDate()
  return DEMO_CLASSES.map((demo, index) => {
    const enrolled = demo.minEnrolled + ((seed + index) % (demo.maxEnrolled - demo.minEnrolled + 1))
    const seats = Array.from({ length: demo.maxCount }, (_, seat) =>
      seat < enrolled ? buildDemoSeat(seed + 7 * index + seat) : ({ filled: false } as const),
    )
    return { ...demo, enrolled, ...describeSeats(seats), isDemo: true }
  })
}

function buildDemoSeat(seed: number): ShownSeat {
  const nationality = DEMO_SEAT_NATIONALITIES[seed % DEMO_SEAT_NATIONALITIES.length]!
  return {
    filled: true,
    hidden: false,
    studentHidden: false,
    name: '',
    age: '',
    nationality,
    gender: seed % 2 ? 'female' : 'male',
    flagImgUrl: nationalityFlagImageUrl(nationality),
    hiddenInfo: false,
    hiddenNationality: false,
  }
}

/** The mark that a page puts beside a made-up class; "" for a real one. */
export function demoClassMark(
  classView: { isDemo?: boolean } | null | undefined,
  locale: AppLocale = 'zh-Hans',
): string {
  return classView?.isDemo ? pickByLocale('示例', 'Sample', locale) : ''
}

/** Midnight at the start of the week, which ends with its Sunday. */
export function startOfWeekMonday(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - daysSinceMonday(date))
}

export function buildNationalityRatioRows(
  classView: { nationalityStats?: readonly NationalityCount[] } | null | undefined,
): { label: string; percent: number }[] {
  const stats = toList(classView?.nationalityStats)
  const total = stats.reduce((sum, { count }) => sum + count, 0)
  return stats
    .map(({ nationality, count }) => ({ label: nationality, percent: roundHalfUp((100 * count) / total) }))
    .filter(({ percent }) => percent > 0)
}

/** For whom the visible classes are, in words. */
export function institutionAgeProfileSummary(institution: ClassFields | null | undefined): string {
  const profiles = buildEnrollmentDisplay(institution).classes.map(view => view.ageProfile)
  return [...new Set(profiles)].filter(Boolean).join(localText(['、', ', ']))
}
