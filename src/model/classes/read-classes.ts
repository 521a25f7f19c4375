/** Reads what a school's record says of its classes. Older forms of these fields are settled here. */
import { readGivenFields, toList, toText, type LooseRecord } from '@/base/fields'
import { readTuitionFields } from '../tuition/read-tuition'
import { normalizeClassSizeRange, type ClassSizeRange } from './class-size'
import { normalizeEnrollmentConfig, readClassList, type EnrollmentConfig } from './classes'

interface ClassRecordFields extends Partial<ClassSizeRange> {
  enrollmentConfig?: EnrollmentConfig
  homeShowcaseClassKeys?: string[]
}

export function readClassFields(stored: LooseRecord): ClassRecordFields {
  const classes = classesOf(stored)
  return {
    ...readGivenFields<ClassRecordFields>(stored, { homeShowcaseClassKeys: readKeys }),
    ...(classes === undefined || classes === null ? {} : { enrollmentConfig: normalizeEnrollmentConfig(classes) }),
    ...(['classMinCount', 'classMaxCount', 'classSize'].some(name => name in stored) &&
      normalizeClassSizeRange(stored)),
  }
}

export type ClassRow = ReturnType<typeof readClassRow>

/** For a row of a list: names, sizes and prices of its classes, without what only their page shows. */
export function readClassRow(stored: LooseRecord) {
  return {
    ...readTuitionFields(stored),
    enrollmentConfig: readClassList(classesOf(stored)),
    homeShowcaseClassKeys: readKeys(stored.homeShowcaseClassKeys),
  }
}

/** Some answers have the classes under another name. */
const classesOf = ({ enrollmentConfig, enrollmentConfigList }: LooseRecord) => enrollmentConfig ?? enrollmentConfigList

const readKeys = (keys: unknown) => toList(keys).map(toText).filter(Boolean)
