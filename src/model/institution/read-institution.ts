/**
 * The front door of a school's record: whoever gets one from the server, a cache or a link reads it here, once. Older
 * forms of its fields are settled here and nowhere else, so what lies behind takes and gives the types of
 * `InstitutionRecord`.
 */
import { readGivenFields, scalarTextOrEmpty, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { readCalendarFields } from '../calendar/read-calendar'
import { readClassFields } from '../classes/read-classes'
import { readTuitionFields } from '../tuition/read-tuition'
import { readFacultyFields } from '../faculty/read-faculty'
import { readGalleryFields } from '../gallery/read-gallery'
import { normalizeCertTagList } from './certificates'
import type { InstitutionRecord } from './institution'
import { normalizeIntroImageRefs } from './intro-images'
import { normalizeOperatingYearsValue } from './operating-years'
import { bilingualOptionKey } from './options'

/** One for each subject. Gives the fields that it has read anew; a field that the record leaves out stays out. */
const FIELD_READERS: readonly ((stored: LooseRecord) => Partial<InstitutionRecord>)[] = [
  readOwnFields,
  readCalendarFields,
  readClassFields,
  readTuitionFields,
  readGalleryFields,
  readFacultyFields,
]

export function readInstitution(value: unknown): InstitutionRecord {
  const stored = toRecord(value)
  return Object.assign({}, stored, ...FIELD_READERS.map(read => read(stored)))
}

/** What it says of itself, on its card and on its page. */
function readOwnFields(stored: LooseRecord): Partial<InstitutionRecord> {
  return readGivenFields<InstitutionRecord>(stored, {
    name: toText,
    nameZh: toText,
    region: scalarTextOrEmpty,
    address: toText,
    operatingYears: normalizeOperatingYearsValue,
    homeSlogan: toText,
    homeSloganEn: toText,
    // In older records some are whole options.
    homeSloganTags: tags => toList(tags).map(bilingualOptionKey).filter(Boolean),
    certTags: normalizeCertTagList,
    certTagLibrary: normalizeCertTagList,
    intro: toText,
    introEn: toText,
    introImages: normalizeIntroImageRefs,
  })
}
