/** The classes of an institution, as its record holds them and the editor changes them. */
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import { localText } from '@/locale/lookup'
import { normalizeClassDefs, readClassBasics, type ClassBasics, type ClassDef } from './class-list'
import { countNamedStudents, normalizeStudentRoster, studentHasName, type ClassStudent } from './class-students'
import { normalizeTextbook, type ClassTextbook } from './class-textbook'
import { normalizeSchedule, normalizeScheduleLibrary, type Schedule, type ScheduleLibrary } from './schedules'

export interface ClassConfig extends ClassBasics, Schedule {
  /** Students with a name; follows the roster. */
  enrolled: number
  showEnrolledCount: boolean
  textbook: ClassTextbook
  /** What families see of the students: anything at all, facts such as name and age, nationalities. */
  showStudentDisplay: boolean
  showStudentInfo: boolean
  showStudentNationality: boolean
  /** One for each seat. */
  students: ClassStudent[]
  /** A template of the schedule library that the class shows in place of its own schedule. */
  linkedScheduleKey: string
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

export function createDefaultClassConfig(label?: string, maxCount = 8): ClassConfig {
  return normalizeClassConfig({ maxCount }, label)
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
