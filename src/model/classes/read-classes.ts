/** Reads what a school's record says of its classes. Older forms of these fields are settled here. */
import { readGivenFields, type LooseRecord } from '@/base/fields'
import { normalizeClassSizeRange, type ClassSizeRange } from './class-size'
import { classesOf, readClassKeys } from './class-list'
import { normalizeEnrollmentConfig, type EnrollmentConfig } from './classes'

interface ClassRecordFields extends Partial<ClassSizeRange> {
  enrollmentConfig?: EnrollmentConfig
  homeShowcaseClassKeys?: string[]
}

/**
 * A class section that is null or undefined adds no `enrollmentConfig`, so the caller can tell
 * "not given" from defaults. One of the three size names is enough to normalise the range, even if
 * it holds undefined, because `in` looks at the key alone; otherwise spreading `false` adds
 * nothing.
 */
export function readClassFields(stored: LooseRecord): ClassRecordFields {
  const classes = classesOf(stored)
  return {
    ...readGivenFields<ClassRecordFields>(stored, { homeShowcaseClassKeys: readClassKeys }),
    ...(classes === undefined || classes === null ? {} : { enrollmentConfig: normalizeEnrollmentConfig(classes) }),
    ...(['classMinCount', 'classMaxCount', 'classSize'].some(name => name in stored) &&
      normalizeClassSizeRange(stored)),
  }
}
