/** What families see of an institution's classes: seats, students, schedules. */
import { roundHalfUp } from '@/base/numbers'
import { localText } from '@/locale/lookup'
import { buildNationalityStats, nationalityFlagImageUrl, type NationalityCount } from '../countries/nationality-flags'
import { studentDisplayName, studentHasName, type ClassStudent } from './class-students'
import { buildTextbookDisplay, type TextbookDisplay } from './class-textbook'
import { ageProfileText, normalizeEnrollmentConfig, type ClassConfig, type EnrollmentConfig } from './classes'
import {
  normalizeSchedule,
  resolveClassSchedule,
  resolveUniversalSchedule,
  scheduleDisplayRows,
  type ScheduleTemplate,
} from './schedules'

/** The institution's record, of which only these fields are read. */
export interface ClassFields {
  id?: number
  enrollmentConfig?: EnrollmentConfig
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
  /** "male" also where it is hidden. */
  gender: 'male' | 'female' | ''
  flagImgUrl: string
  hiddenInfo: boolean
  hiddenNationality: boolean
}

export type SeatSlot = FreeSeat | HiddenSeat | ShownSeat

export interface SeatFields {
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

export function describeSeats(seatSlots: SeatSlot[]): SeatFields {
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
  const showsInfo = config.showStudentDisplay && config.showStudentInfo
  const showsGender = showsInfo && student.showGender
  const showsNationality = config.showStudentDisplay && config.showStudentNationality && student.showNationality
  if (!showsGender && !showsNationality) {
    return { filled: true, hidden: true, studentHidden: true, nationality: '', gender: 'male' }
  }
  return {
    filled: true,
    hidden: false,
    studentHidden: false,
    name: showsInfo && student.showName ? studentDisplayName(student) : '',
    age: showsInfo && student.showAge ? student.age : '',
    nationality: showsNationality ? student.nationality : '',
    gender: showsGender ? student.gender : 'male',
    flagImgUrl: showsNationality && student.nationality ? nationalityFlagImageUrl(student.nationality) : '',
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
    ...(schedule !== stored && normalizeSchedule(schedule)),
    schedule: scheduleDisplayRows(schedule),
    showTextbook: textbook.showTextbook,
    textbookAdded: textbook.added,
    textbook: buildTextbookDisplay(textbook),
    ...describeSeats(students.map(student => buildSeat(student, stored))),
  }
}

const NO_CLASSES = normalizeEnrollmentConfig(null)

export function buildEnrollmentDisplay(institution: ClassFields | null | undefined): EnrollmentDisplay {
  const config = institution?.enrollmentConfig ?? NO_CLASSES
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
  return (institution?.enrollmentConfig ?? NO_CLASSES).classDefs.length > 0
}

export function buildNationalityRatioRows({
  nationalityStats: stats,
}: Pick<SeatFields, 'nationalityStats'>): { label: string; percent: number }[] {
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
