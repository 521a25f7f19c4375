/*
 * Cleans the teachers and teaching materials of a stored record, passing each list entry through
 * the reader of its own kind.
 */
import { readGivenFields, toList, type LooseRecord } from '@/base/fields'
import type { InstitutionRecord } from '../institution/institution'
import { readTeachingMaterial } from './materials'
import { readTeacher } from './teachers'

export function readFacultyFields(stored: LooseRecord): Partial<InstitutionRecord> {
  return readGivenFields<InstitutionRecord>(stored, {
    teachers: list => toList(list).map(readTeacher),
    teachingMaterials: list => toList(list).map(readTeachingMaterial),
  })
}
