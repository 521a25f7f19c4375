/** What has changed in one class or one teacher of a school, in the words of its editor. */
import type { MediaValue } from '@/base/media-ref'
import { getAppLocale, localText } from '@/locale/lookup'
import { studentDisplayName, studentHasName } from '../classes/class-students'
import { normalizeEnrollmentConfig, type ClassConfig } from '../classes/classes'
import { formatWeekdaySetLabel, normalizeScheduleWeekdays, type ScheduleRow } from '../classes/schedule-rows'
import { resolveClassSchedule, scheduleDisplayRows, scheduleShowsImage } from '../classes/schedules'
import { countryDisplayName } from '../countries/countries'
import { readTeacher, resolveTeacherIntroAudio, resolveTeacherIntroVideo } from '../faculty/teachers'
import { partChanges, type Part } from '../text/part-changes'
import { discountTagLabel, normalizeDiscountTagLibrary } from '../tuition/discount-tags'
import { formatDiscountDateRange, formatZheBadge, normalizeTuitionDiscount } from '../tuition/discounts'
import { localizeTuitionPeriodLabel } from '../tuition/tuition-periods'

/**
 * Gives a file as text, so that two can be told apart by their writing. An address stays as it is;
 * a media ref becomes JSON, so a change in any field that JSON carries alters the text. A file
 * that is undefined becomes "".
 */
const writeFile = (file: MediaValue | null = '') => (typeof file === 'string' ? file : JSON.stringify(file))

/**
 * Only an exact `false` reads as hidden; a flag that was never set counts as shown.
 */
export function writeVisibility(value: unknown): string {
  return localText(value === false ? ['隐藏', 'Hidden'] : ['展示', 'Shown'])
}

/**
 * Joins the offer, the tag's label and the dates into one line. In 'final' mode the offer is one
 * piece per period: { 一周: 'RM 700' } gives "一周 RM 700". Other modes give the single badge made
 * from `zhe`.
 */
export function writeDiscount(stored: unknown, tagLibrary?: unknown): string {
  const locale = getAppLocale()
  const { enabled, mode, zhe, finalByPeriod, tagId, ...dates } = normalizeTuitionDiscount(stored)
  // Returning here leaves the terms out, so editing the price or dates of a discount that stays
  // off gives the same text before and after.
  if (!enabled) return localText(['未启用', 'Off'])
  const label = discountTagLabel(tagId, locale, normalizeDiscountTagLibrary(tagLibrary))
  const prices = Object.entries(finalByPeriod).map(([period, price]) => `${period} ${price}`)
  const offers = mode === 'final' ? prices : [formatZheBadge(zhe, locale)]
  // Empty pieces are dropped before joining, so a discount without a label or dates leaves no
  // stray dots.
  return [...offers, label, formatDiscountDateRange(dates, locale)].filter(Boolean).join(' · ')
}

// --- classes ---------------------------------------------------------------------------------------------------------

type ComparedClass = ReturnType<typeof comparedClassesOf>[number]

/** Each class with all that is set for it, and the timetable that families see, which may be one of the school's. */
export function comparedClassesOf(enrollmentConfig: unknown) {
  const config = normalizeEnrollmentConfig(enrollmentConfig)
  return config.classDefs.map(({ key, label, labelEn }) => {
    // The `!` relies on the normalised config having an entry in `classes` for every key in
    // `classDefs`. Without one, reading `own.showClass` below would throw.
    const own: ClassConfig = config.classes[key]!
    // `own` is spread first so that the fields after it win: `showClass` becomes false for every
    // class once the school's whole section is off. The Set keeps a name from appearing twice when
    // `label` and `labelEn` are equal.
    return {
      ...own,
      key,
      name: [...new Set([label, labelEn])].filter(Boolean).join(' / '),
      showClass: config.showSection && own.showClass,
      shownSchedule: resolveClassSchedule(config, key),
    }
  })
}

/**
 * Both arguments must be items from `comparedClassesOf`. The casts check nothing, and a class as
 * stored lacks the `name` and `shownSchedule` that are read here.
 */
export function classChanges(before: unknown, after: unknown): string[] {
  return partChanges(classParts(before as ComparedClass), classParts(after as ComparedClass))
}

/**
 * Turns a class into labelled values: a text, a list of lines, or a file, which carries the mark
 * 'file'. The tuition table adds one part per period, so two classes may give lists of different
 * lengths and a part's position is not fixed.
 */
function classParts(of: ComparedClass): Part[] {
  const { textbook, shownSchedule } = of
  // A timetable is written either as photos or as rows, following what is shown. The other form is
  // left empty, so rows kept behind a photo don't appear, and switching forms empties one part
  // while filling the other.
  const photos = scheduleShowsImage(shownSchedule) ? shownSchedule : null
  return [
    [localText(['班级名称', 'Name']), of.name],
    [localText(['对家长展示', 'Shown to families']), writeVisibility(of.showClass)],
    [localText(['年龄', 'Ages']), writeRange(of.minAge, of.maxAge)],
    [localText(['班级人数', 'Class size']), writeRange(of.minCount, of.maxCount)],
    ...Object.entries(of.tuitionTable ?? {}).map(([period, price]): Part => {
      const label = localizeTuitionPeriodLabel(period, getAppLocale())
      return [localText([`学费（${label}）`, `Tuition (${label})`]), price]
    }),
    [localText(['学费折扣', 'Discount']), writeDiscount(of.discount)],
    [localText(['课程表', 'Timetable']), photos ? [] : scheduleDisplayRows(shownSchedule).map(writeScheduleRow)],
    [localText(['课程表照片', 'Photo of the timetable']), writeFile(photos?.scheduleImageZh), 'file'],
    [localText(['课程表照片（英）', 'Photo of the timetable (English)']), writeFile(photos?.scheduleImageEn), 'file'],
    [localText(['课本', 'Textbook']), textbook.added ? textbook.name : ''],
    [localText(['课本目录', 'Contents of the textbook']), textbook.units.map(({ title }) => title)],
    [localText(['课本展示', 'Textbook shown']), writeVisibility(textbook.showTextbook)],
    [localText(['学员', 'Students']), of.students.filter(studentHasName).map(writeStudent)],
    [localText(['已报名人数展示', 'Number of students shown']), writeVisibility(of.showEnrolledCount)],
    [localText(['学员展示', 'Students shown']), writeVisibility(of.showStudentDisplay)],
    [localText(['学员信息展示', 'Facts about students shown']), writeVisibility(of.showStudentInfo)],
    [localText(['学员国籍展示', 'Nationalities shown']), writeVisibility(of.showStudentNationality)],
  ]
}

/**
 * Tests for null rather than for a falsy value, so an end of 0 survives: 0 and 6 give "0 – 6", 3
 * and null give "3", and two nulls give "".
 */
const writeRange = (min: number | null, max: number | null) => [min, max].filter(end => end !== null).join(' – ')

/**
 * The caller has already dropped students without a name. A missing age or nationality is left out
 * without a double space.
 */
function writeStudent(student: ClassConfig['students'][number]): string {
  const nationality = countryDisplayName(student.nationality, getAppLocale())
  return [studentDisplayName(student), student.age, nationality].filter(Boolean).join(' ')
}

/**
 * Writes one timetable row as a single line: the time, then the shared activity with its days,
 * then each day that has an activity of its own.
 */
function writeScheduleRow({ time, activity, activityEn, sharedDays, dayActivities }: ScheduleRow): string {
  const shared = [activity, activityEn].filter(Boolean).join(' / ')
  // `as const` keeps each pair a tuple, so `days` and `text` have their own types when taken apart
  // below. A single day is wrapped in a list and normalised to go through the same label function
  // as the shared days.
  const groups = [
    [sharedDays, shared] as const,
    ...Object.entries(dayActivities).map(([day, text]) => [normalizeScheduleWeekdays([day]), text] as const),
  ]
  // A group without text yields "" and is filtered out below, so a weekday label never stands
  // without an activity.
  const texts = groups.map(([days, text]) => text && `${formatWeekdaySetLabel(days, getAppLocale())} ${text}`)
  return [time, ...texts].filter(Boolean).join(' ')
}

// --- teachers --------------------------------------------------------------------------------------------------------

export function teacherChanges(before: unknown, after: unknown): string[] {
  // Takes teachers as stored, unlike `classChanges`, because `teacherParts` reads each one itself.
  return partChanges(teacherParts(before), teacherParts(after))
}

function teacherParts(stored: unknown): Part[] {
  // Both sides pass through the same reader, so they are compared in one form. The voice and video
  // below are resolved from this result, not from the stored record.
  const teacher = readTeacher(stored)
  return [
    [localText(['姓名', 'Name']), teacher.name],
    [localText(['英文姓名', 'English name']), teacher.nameEn],
    [localText(['国籍', 'Nationality']), countryDisplayName(teacher.nationality, getAppLocale())],
    [localText(['教龄', 'Teaching experience']), teacher.teachingYears],
    [localText(['擅长', 'Specialty']), teacher.specialty],
    [localText(['擅长（英）', 'Specialty (English)']), teacher.specialtyEn],
    [localText(['资质', 'Qualification']), teacher.certificates],
    [localText(['成就', 'Achievements']), teacher.achievements],
    [localText(['成就（英）', 'Achievements (English)']), teacher.achievementsEn],
    [localText(['口号', 'Slogan']), teacher.slogan],
    [localText(['口号（英）', 'Slogan (English)']), teacher.sloganEn],
    [localText(['头像', 'Photo']), writeFile(teacher.avatar), 'file'],
    [localText(['语音介绍', 'Voice intro']), writeFile(resolveTeacherIntroAudio(teacher)), 'file'],
    [localText(['视频介绍', 'Video intro']), writeFile(resolveTeacherIntroVideo(teacher)), 'file'],
  ]
}
