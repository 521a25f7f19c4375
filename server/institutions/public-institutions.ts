/** What families see of an institution. */
import { toRecord } from '@/base/fields'
import { studentDisplayFlags, type ClassStudent } from '@/model/classes/class-students'
import { buildEnrollmentDisplay, type SeatSlot } from '@/model/classes/class-views'
import { normalizeClassDefs } from '@/model/classes/class-list'
import {
  createDefaultClassConfig,
  normalizeEnrollmentConfig,
  type ClassConfig,
  type EnrollmentConfig,
} from '@/model/classes/classes'
import { hasTeachingMaterialEntries } from '@/model/faculty/materials'
import { readFacultyFields } from '@/model/faculty/read-faculty'
import { hasTeacherEntries } from '@/model/faculty/teachers'
import { buildHeroGallerySlides } from '@/model/gallery/gallery-slides'
import { pickHomeCoverImages, resolveInstitutionCover } from '@/model/gallery/cover'
import { hasGalleryIntroVideo } from '@/model/institution/home/card-readers'
import { scoreInstitutionCompleteness } from '@/model/institution/home/home-ranking'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { InstitutionScope } from '@/model/institution/institution-answers'
import { readInstitution } from '@/model/institution/read-institution'

/** Only the editor needs these. Ratings come from the reviews. */
const EDITOR_FIELDS = [
  '_auditSubmit',
  'reviews',
  'galleryRestoreBackups',
  'galleryIntroVideoRestoreBackup',
  'certTagLibrary',
  'reviewCount',
] as const satisfies readonly (keyof InstitutionRecord)[]

/**
 * The answer for the scope `faculty`, flags included, so that a page which began with `core` can
 * add the two lists later.
 */
const FACULTY_FIELDS = [
  'showTeachers',
  'teachers',
  'showTeachingMaterials',
  'teachingMaterials',
  'uploadTeachingMaterialToDb',
  'teachingMaterialDbUploadIds',
  'hasTeachersContent',
  'hasTeachingMaterialsContent',
] as const satisfies readonly (keyof InstitutionRecord)[]

/** What home cards show, and what their order goes by. */
const ROW_FIELDS = [
  'category',
  'name',
  'nameZh',
  'region',
  'address',
  'courses',
  'intro',
  'introEn',
  'homeSlogan',
  'homeSloganEn',
  'homeSloganTags',
  'certTags',
  'homeCoverFocus',
  'introImages',
  'tuition',
  'tuitionPerWeek',
  'tuitionCurrency',
  'tuitionPriceDisplayMode',
  'tuitionTable',
  'tuitionWeekPrices',
  'tuitionDiscountGlobal',
  'tuitionDiscountTagLibrary',
  'registrationFee',
  'bookFee',
  'internationalFee',
  'extraFeesCurrency',
  'tuitionIncludeExtraFees',
  'classMinCount',
  'classMaxCount',
  'classSize',
  'enrollmentConfig',
  'homeShowcaseClassKeys',
  'homeRecommended',
  'businessHours',
  'businessHoursSchedule',
  'showTeachers',
  'teachers',
  'showTeachingMaterials',
  'teachingMaterials',
  'operatingYears',
  'rating',
] as const satisfies readonly (keyof InstitutionRecord)[]

/** `school` is the content as `readInstitution` gives it, for those who have it already. */
export function publicRecordOf(
  content: InstitutionRecord,
  scope: InstitutionScope = 'full',
  school = readInstitution(content),
): InstitutionRecord {
  // These three are taken out of `fields` because none may pass through as stored: the flags
  // become real booleans, and the classes go through `publicClasses` first.
  const { showTeachers, showTeachingMaterials, enrollmentConfig, ...fields } = without(content, EDITOR_FIELDS)
  // Only an explicit `false` hides the list. A school that never set the flag shows its teachers,
  // and a hidden list goes out empty.
  const teachers = showTeachers === false ? [] : (content.teachers ?? [])
  const teachingMaterials = showTeachingMaterials === false ? [] : (content.teachingMaterials ?? [])
  const record: InstitutionRecord = {
    ...fields,
    ...(enrollmentConfig && { enrollmentConfig: publicClasses(enrollmentConfig) }),
    showTeachers: showTeachers !== false,
    teachers,
    showTeachingMaterials: showTeachingMaterials !== false,
    teachingMaterials,
    hasTeachersContent: showTeachers !== false && hasTeacherEntries(school.teachers),
    hasTeachingMaterialsContent:
      showTeachingMaterials !== false && hasTeachingMaterialEntries(school.teachingMaterials),
    hasGalleryIntroVideo: hasGalleryIntroVideo(school),
  }
  // `core` drops the two lists but keeps `hasTeachersContent` and `hasTeachingMaterialsContent`,
  // so a reader still knows whether there is something to ask for.
  if (scope === 'core') return without(record, ['teachers', 'teachingMaterials'])
  return scope === 'faculty' ? pick(record, FACULTY_FIELDS) : record
}

/** A row of the home list: no gallery but the pictures that an opened page begins with. */
export function publicRowOf(content: InstitutionRecord): InstitutionRecord {
  // Read once and handed on to `publicRecordOf`, which would otherwise read the same content
  // again.
  const school = readInstitution(content)
  const { coverRef } = resolveInstitutionCover(school)
  const record = publicRecordOf(content, 'full', school)
  // The cover, the home images and the thumbnails are worked out from the whole `school`, as the
  // row itself carries no gallery. Slides with a text as `url`, and the intro video, add nothing
  // to `galleryThumbRefs`, since `flatMap` drops empty arrays.
  return {
    ...pick(record, ROW_FIELDS),
    ...(coverRef && { coverRef }),
    homeImages: pickHomeCoverImages(school.homeImages, school.images),
    galleryThumbRefs: buildHeroGallerySlides(school).flatMap(({ url, isIntroVideo }) =>
      typeof url === 'string' || isIntroVideo ? [] : url,
    ),
    hasGalleryIntroVideo: record.hasGalleryIntroVideo,
  }
}

/**
 * Removed only from the finished card. The flags and the score in `publicCardOf` still need them
 * on the row, and `enrollmentConfig` comes back in its brief form.
 */
const LEFT_OUT_OF_CARDS = [
  'teachers',
  'showTeachers',
  'teachingMaterials',
  'showTeachingMaterials',
  'introImages',
  'enrollmentConfig',
] as const satisfies readonly (keyof InstitutionRecord)[]

const CLASS_CARD_FIELDS = [
  'showClass',
  'label',
  'labelEn',
  'minAge',
  'maxAge',
  'minCount',
  'maxCount',
  'showEnrolledCount',
  'showStudentDisplay',
  'tuitionTable',
  'tuitionPriceDisplayMode',
  'discount',
] as const satisfies readonly (keyof ClassConfig)[]

/** The same without most of what no card shows. A school's page begins with it, so nothing there may turn out wrong. */
export function publicCardOf(content: InstitutionRecord): InstitutionRecord {
  const stored = publicRowOf(content)
  // The faculty fields as read replace the stored ones, so the flags and the score below both go
  // by the same lists.
  const row: InstitutionRecord = { ...stored, ...readFacultyFields(toRecord(stored)) }
  const { enrollmentConfig } = row
  // `homeCompleteness` is scored from the full `row`. Worked out from the card it would miss the
  // teachers, materials and intro images that have just been left out.
  return {
    ...without(row, LEFT_OUT_OF_CARDS),
    ...(enrollmentConfig && { enrollmentConfig: briefClasses(enrollmentConfig) }),
    hasTeachersContent: hasTeacherEntries(row.teachers),
    hasTeachingMaterialsContent: hasTeachingMaterialEntries(row.teachingMaterials),
    homeCompleteness: scoreInstitutionCompleteness(row),
  }
}

function briefClasses({ showSection, classDefs, classes }: EnrollmentConfig): EnrollmentConfig {
  const brief = Object.entries(classes).map(([key, config]) => {
    // Each seat keeps its position and tells only whether it is taken: a named pupil, an empty
    // seat and a nameless mark `*` become `*`, an empty object and `*`. Age, nationality and the
    // display flags are dropped.
    const students = config.students?.map(({ nameEn }) => (nameEn ? { nameEn: SOMEBODY } : {}))
    return [key, { ...pick(config, CLASS_CARD_FIELDS), ...(students && { students }) }]
  })
  return { showSection, classDefs, classes: Object.fromEntries(brief), isBrief: true } as EnrollmentConfig
}

/**
 * A seat stays taken, but nobody learns by whom: only what its class and its family allow leaves the server. Of a
 * hidden class nothing does.
 */
function publicClasses(enrollmentConfig: unknown): EnrollmentConfig {
  // The raw record is kept for the answer, while a normalized copy decides what is displayed. Each
  // class in `display.classes` needs its entry in `configs`, as `publicClass` takes it apart at
  // once.
  const stored = toRecord(enrollmentConfig)
  const display = buildEnrollmentDisplay({ enrollmentConfig: normalizeEnrollmentConfig(stored) })
  const configs = display.showSection ? display.config.classes : {}
  // Every defined class starts as hidden, and the shown ones overwrite their entry, since the
  // later of two equal keys wins in `Object.fromEntries`. With a and b defined and only a
  // displayed, b goes out as `showClass: false` alone. Turning the order round would hide them
  // all.
  const hidden = normalizeClassDefs(stored.classDefs).map(({ key }) => [key, { showClass: false }])
  const shown = display.classes.map(({ key, seatSlots }) => [key, publicClass(configs[key]!, seatSlots)])
  return { ...stored, classes: Object.fromEntries([...hidden, ...shown]) } as EnrollmentConfig
}

const classDefaults = createDefaultClassConfig('')

/** Without what every reader fills in again, which is half of a list of institutions. */
function publicClass({ students, showStudentDisplay, ...config }: ClassConfig, seats: readonly SeatSlot[]) {
  // Comparing as JSON lets lists and objects count as equal by content. A value whose keys merely
  // stand in another order counts as its own, which costs some bytes but loses nothing. Readers
  // must fill in the same defaults as `createDefaultClassConfig`.
  const isOwn = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(classDefaults[name as keyof ClassConfig])
  // Empty seats after the last taken one are cut, those in between stay to keep the positions.
  // Taken, empty, taken, empty gives 2 + 1 = 3 pupils; with no seat taken it is -1 + 1 = 0 and the
  // list is empty.
  const taken = seats.findLastIndex(({ filled }) => filled) + 1
  return {
    ...Object.fromEntries(Object.entries(config).filter(isOwn)),
    showStudentDisplay,
    students: students.slice(0, taken).map((student, index) => publicStudent(student, seats[index]!)),
  }
}

/** Marks a seat as taken where the name may not be shown. */
const SOMEBODY = '*'

function publicStudent(student: ClassStudent, seat: SeatSlot): Partial<ClassStudent> {
  if (!seat.filled) return {}
  // Only flags that are off are sent, so a missing flag means that the item may be shown.
  const flags = Object.fromEntries(Object.entries(studentDisplayFlags(student)).filter(([, isShown]) => !isShown))
  if (seat.hidden) return { nameEn: SOMEBODY, ...flags }
  const { name, age, nationality, hiddenInfo } = seat
  // Name, age and nationality come from the seat, which has the display rules applied, and not
  // from the pupil's record. Gender is read from that record, so `hiddenInfo` has to blank it
  // here. Without the fallback to `SOMEBODY` a nameless pupil would look like a free seat in
  // `briefClasses`.
  return { nameEn: name || SOMEBODY, age, nationality, gender: hiddenInfo ? '' : student.gender, ...flags }
}

function pick<T extends object, K extends keyof T>(record: T, names: readonly K[]): Pick<T, K> {
  // Names the record lacks are left out rather than set to undefined, so that spreading the result
  // over another record can't wipe a value there.
  return Object.fromEntries(names.flatMap(name => (name in record ? [[name, record[name]]] : []))) as Pick<T, K>
}

function without<T extends object, K extends keyof T>(record: T, names: readonly K[]): Omit<T, K> {
  return Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name as K))) as Omit<T, K>
}
