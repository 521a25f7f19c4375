/** The students of a class, whom families see as seats. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { normalizeSeatCount } from './class-size'

export interface StudentDisplayFlags {
  showName: boolean
  showGender: boolean
  showAge: boolean
  showNationality: boolean
}

/** A seat of a class; without a name it is free. */
export interface ClassStudent extends StudentDisplayFlags {
  nameZh: string
  nameEn: string
  gender: 'male' | 'female' | ''
  /** "7" */
  age: string
  /** A code or a name of the country table. */
  nationality: string
}

/** "3" to "70" */
export const STUDENT_AGE_OPTIONS: readonly string[] = Array.from({ length: 68 }, (_, index) => String(index + 3))

/** For the names of students, which are often typed in small letters. */
export function capitalizeFirstLetter(text: string): string {
  const [first = '', ...rest] = text.trim()
  return first.toUpperCase() + rest.join('')
}

type Named = Pick<ClassStudent, 'nameEn' | 'nameZh'>

export function studentDisplayName({ nameEn, nameZh }: Named): string {
  return nameEn || nameZh
}

export function studentHasName(student: Named): boolean {
  return studentDisplayName(student) !== ''
}

export function countNamedStudents(students: readonly Named[]): number {
  return students.filter(studentHasName).length
}

/** What of a student may be shown. Older entries have one switch, `visible`, for everything. */
export function studentDisplayFlags(student: unknown): StudentDisplayFlags {
  const stored = toRecord(student)
  const isShown = (flag: unknown) => stored.visible !== false && flag !== false
  return {
    showName: isShown(stored.showName),
    showGender: isShown(stored.showGender),
    showAge: isShown(stored.showAge),
    showNationality: isShown(stored.showNationality),
  }
}

function normalizeStudent(raw: unknown): ClassStudent {
  const stored = toRecord(raw)
  return {
    nameZh: toText(stored.nameZh ?? stored.name),
    nameEn: firstText(stored, 'nameEn', 'nameZh', 'name'),
    gender: stored.gender === 'male' || stored.gender === 'female' ? stored.gender : '',
    age: toText(stored.age),
    nationality: toText(stored.nationality),
    ...studentDisplayFlags(stored),
  }
}

/**
 * Exactly as many entries as the class has seats. Whoever sits beyond them takes a free seat as long as there is one: the
 * class got smaller, or two people have added students at the same time.
 */
export function normalizeStudentRoster(students: unknown, maxCount: number): ClassStudent[] {
  const entries = toList(students).map(normalizeStudent)
  const seats = Array.from({ length: normalizeSeatCount(maxCount) }, (_, seat) => entries[seat] ?? normalizeStudent({}))
  const isBlank = (seat: ClassStudent) => !studentHasName(seat) && !(seat.gender || seat.age || seat.nationality)
  for (const student of entries.slice(seats.length).filter(studentHasName)) {
    const free = seats.find(isBlank) ?? seats.find(seat => !studentHasName(seat))
    if (free) seats[seats.indexOf(free)] = student
  }
  return seats
}
