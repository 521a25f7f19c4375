/** The classes of an institution, as its record holds them and the editor changes them. */
import { firstText, isRecord, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { localText, type AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { normalizeTuitionDiscount, type TuitionDiscount } from '../tuition/discounts'
import { readTuitionTable } from '../tuition/read-tuition'
import { normalizeTuitionDisplayMode, type TuitionPeriodKind } from '../tuition/tuition-periods'
import type { TuitionTable } from '../tuition/tuition-table'
import { normalizeClassCount, normalizeSeatCount } from './class-size'
import { countNamedStudents, normalizeStudentRoster, studentHasName, type ClassStudent } from './class-students'
import { normalizeTextbook, type ClassTextbook } from './class-textbook'
import { normalizeSchedule, normalizeScheduleLibrary, type Schedule, type ScheduleLibrary } from './schedules'

export interface ClassDef {
  key: string
  label: string
  labelEn: string
}

export interface ClassConfig extends Schedule {
  label: string
  labelEn: string
  /** Ages that the class is for, 3 to 99. */
  minAge: number | null
  maxAge: number | null
  /** Students that the class needs and takes, 1 to 30. */
  minCount: number | null
  maxCount: number
  /** Students with a name; follows the roster. */
  enrolled: number
  showEnrolledCount: boolean
  /** Whether families see the class. */
  showClass: boolean
  textbook: ClassTextbook
  /** What families see of the students: anything at all, facts such as name and age, nationalities. */
  showStudentDisplay: boolean
  showStudentInfo: boolean
  showStudentNationality: boolean
  /** One for each seat. */
  students: ClassStudent[]
  /** Prices of its own; null: those of the institution. */
  tuitionTable: TuitionTable | null
  tuitionPriceDisplayMode: TuitionPeriodKind
  /** A template of the schedule library that the class shows in place of its own schedule. */
  linkedScheduleKey: string
  /** Once enabled, the discount of the institution no longer applies to the class. */
  discount: TuitionDiscount
}

/** The classes section of an institution's record. */
export interface EnrollmentConfig extends ScheduleLibrary {
  /** False hides all classes from families. */
  showSection: boolean
  /** In the order in which families see them. */
  classDefs: ClassDef[]
  /** One entry for each definition. */
  classes: Record<string, ClassConfig>
  /** Of a row in a list: the classes have neither timetables nor textbooks, and taken seats no students. */
  isBrief?: boolean
}

const DEFAULT_LABEL = '班级'

/** The keys of the classes that a new institution starts with. Sample classes have them too. */
export const DEMO_CLASS_KEYS = ['kids', 'teens', 'adult'] as const
export type DemoClassKey = (typeof DEMO_CLASS_KEYS)[number]

export function generateCustomClassKey(label: string, now: Date | number = new Date()): string {
  const name = firstCodePoints(label.trim().replace(/\s+/g, '_'), 24) || 'class'
  return `custom_${name}_${Number(now).toString(36).slice(-4)}`
}

export function normalizeAgeValue(value: unknown): number | null {
  const age = Math.floor(toNumber(value) ?? 0)
  return age < 3 ? null : Math.min(age, 99)
}

/** The minimum, held to the maximum where there is one. */
function atMost(min: number | null, max: number | null): number | null {
  return min === null || max === null ? min : Math.min(min, max)
}

export function createDefaultClassConfig(label?: string, maxCount = 8): ClassConfig {
  return normalizeClassConfig({ maxCount }, label)
}

/** What cards tell of a class. */
type ClassBasics = Pick<
  ClassConfig,
  | ('label' | 'labelEn' | 'minAge' | 'maxAge' | 'minCount' | 'maxCount' | 'showClass')
  | ('tuitionTable' | 'tuitionPriceDisplayMode' | 'discount')
>

/** The classes as a row of a list has them, whose card needs no more. */
export interface ClassList {
  classDefs: readonly ClassDef[]
  classes: Readonly<Record<string, ClassBasics>>
}

/** `def` names the class where the stored one has no name. */
function readClassBasics(raw: unknown, def: Partial<ClassDef>): ClassBasics {
  const stored = toRecord(raw)
  const maxCount = normalizeSeatCount(stored.maxCount)
  const maxAge = normalizeAgeValue(stored.maxAge)
  return {
    label: firstText(stored, 'label') || firstText(def, 'label') || firstText(stored, 'labelEn') || DEFAULT_LABEL,
    labelEn: firstText(stored, 'labelEn') || firstText(def, 'labelEn'),
    minAge: atMost(normalizeAgeValue(stored.minAge), maxAge),
    maxAge,
    minCount: atMost(normalizeClassCount(stored.minCount), maxCount),
    maxCount,
    showClass: stored.showClass !== false,
    tuitionTable: isRecord(stored.tuitionTable) ? readTuitionTable(stored.tuitionTable) : null,
    tuitionPriceDisplayMode: normalizeTuitionDisplayMode(stored.tuitionPriceDisplayMode),
    discount: normalizeTuitionDiscount(stored.discount),
  }
}

export function normalizeClassConfig(raw: unknown, label?: string): ClassConfig {
  return normalizeDefinedClass(raw, { label })
}

function normalizeDefinedClass(raw: unknown, def: Partial<ClassDef>): ClassConfig {
  const stored = toRecord(raw)
  const basics = readClassBasics(stored, def)
  const students = normalizeStudentRoster(stored.students, basics.maxCount)
  return {
    enrolled: countNamedStudents(students),
    showEnrolledCount: stored.showEnrolledCount !== false,
    textbook: normalizeTextbook(stored.textbook),
    showStudentInfo: showsStudentInfo(stored),
    showStudentNationality: stored.showStudentNationality !== false,
    showStudentDisplay: resolveShowStudentDisplay(stored, students),
    students,
    linkedScheduleKey: toText(stored.linkedScheduleKey),
    ...basics,
    ...normalizeSchedule(stored),
  }
}

/** Older classes have a switch for the names and one for the genders instead. */
function showsStudentInfo(stored: LooseRecord): boolean {
  const { showStudentInfo, showStudentName, showStudentGender } = stored
  if (showStudentInfo !== undefined) return showStudentInfo !== false
  return showStudentName !== false && showStudentGender !== false
}

/** Older classes have no such switch; whoever had entered something about the students wanted it shown. */
function resolveShowStudentDisplay(stored: LooseRecord, students: readonly ClassStudent[]): boolean {
  if (stored.showStudentDisplay !== undefined) return stored.showStudentDisplay !== false
  const isBlank = (student: ClassStudent) =>
    !studentHasName(student) &&
    !(student.gender || student.age || student.nationality) &&
    student.showName &&
    student.showGender &&
    student.showAge &&
    student.showNationality
  return stored.showStudentInfo === false || stored.showStudentNationality === false || !students.every(isBlank)
}

export function normalizeClassDefs(classDefs: unknown): ClassDef[] {
  return toList(classDefs).map(raw => {
    const stored = toRecord(raw)
    return {
      key: toText(stored.key) || generateCustomClassKey(toText(stored.label)),
      // A class may be named in English alone.
      label: firstText(stored, 'label', 'labelEn') || DEFAULT_LABEL,
      labelEn: toText(stored.labelEn),
    }
  })
}

export function readClassList(raw: unknown): ClassList {
  const stored = toRecord(raw)
  const classDefs = normalizeClassDefs(stored.classDefs)
  const classes = toRecord(stored.classes)
  return {
    classDefs,
    classes: Object.fromEntries(classDefs.map(def => [def.key, readClassBasics(classes[def.key], def)])),
  }
}

export function normalizeEnrollmentConfig(raw: unknown): EnrollmentConfig {
  const stored = toRecord(raw)
  const classDefs = normalizeClassDefs(stored.classDefs)
  const classes = toRecord(stored.classes)
  return {
    showSection: stored.showSection !== false,
    ...normalizeScheduleLibrary(stored),
    ...(stored.isBrief === true && { isBrief: true }),
    classDefs,
    classes: Object.fromEntries(classDefs.map(def => [def.key, normalizeDefinedClass(classes[def.key], def)])),
  }
}

/** The fields that a form changes; `name` is another name of `label`. */
export type ClassPatch = Partial<Omit<ClassConfig, 'students'>> & {
  name?: string
  students?: readonly Partial<ClassStudent>[]
}

/** A copy with one class changed. A blank `label` leaves the name as it is, a blank `labelEn` removes the English one. */
export function updateClassConfig(enrollment: EnrollmentConfig, classKey: string, patch: ClassPatch): EnrollmentConfig {
  const current = Object.hasOwn(enrollment.classes, classKey) && enrollment.classes[classKey]
  if (!current) return enrollment

  const changes = Object.fromEntries(Object.entries(patch).filter(([, value]) => value !== undefined))
  const label = (patch.label ?? patch.name)?.trim() || current.label
  const changed = normalizeClassConfig({ ...current, ...changes, label })
  const isLinkKnown = enrollment.scheduleLibrary.some(template => template.key === changed.linkedScheduleKey)
  if (!isLinkKnown) changed.linkedScheduleKey = ''
  const { labelEn } = changed
  return {
    ...enrollment,
    classDefs: enrollment.classDefs.map(def => (def.key === classKey ? { ...def, label, labelEn } : def)),
    classes: { ...enrollment.classes, [classKey]: changed },
  }
}

/** For whom the class is, in words: "偏少儿英语". Ages that are not both known say nothing. */
export function ageProfileText(min: number | null, max: number | null): string {
  if (min === null || max === null) return ''
  if (min <= 12 && max >= 18) return localText(['兼顾少儿英语和成人英语', 'For children and adults'])
  if (min <= 12) return localText(['偏少儿英语', 'For children'])
  return localText(max <= 17 ? ['偏青少年英语', 'For teens'] : ['偏成人英语', 'For adults'])
}

/** A class that was named in English alone is stored with the default as its Chinese name, which tells no two apart. */
export function classEnrollmentLabel(
  { label, labelEn = '' }: { label: string; labelEn?: string },
  locale: AppLocale,
): string {
  return pickByLocale(label === DEFAULT_LABEL && labelEn ? '' : label, labelEn, locale)
}
