/** The content of the fitness class for children (kind "swim"). */
import { toList, toNumber, toRecord, toText } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { normalizeBusinessHours, WEEKDAY_TABLE, type BusinessHoursSchedule } from '../calendar/business-hours'
import { normalizeEnrollmentCalendar, type EnrollmentCalendar } from '../calendar/special-dates'
import { parseClassSizeCount } from '../classes/class-size'
import { normalizeAgeValue } from '../classes/class-list'
import { cleanScheduleActivityText } from '../classes/schedule-rows'
import { normalizeFocusPoint, type FocusPoint } from '../gallery/focus-point'
import { normalizeGalleryFocusList, normalizeGalleryLabels } from '../gallery/gallery-slots'
import { pickHomeCoverImages, readPictureList } from '../gallery/cover'
import { normalizeContentRating } from '../institution/home/card-readers'
import { normalizeCertTagList, type CertTag } from '../institution/certificates'
import { normalizeIntroImageRefs } from '../institution/intro-images'

/** 1 is Monday, 7 is Sunday. */
export type CourseWeekday = 1 | 2 | 3 | 4 | 5 | 6 | 7

/** When the class meets, and what it does on each of these days. */
export interface SwimScheduleRow {
  /** "09:00-10:30" */
  time: string
  /** Older rows have one text for all days; it goes to the days. */
  activity: ''
  sharedDays: CourseWeekday[]
  dayActivities: Partial<Record<CourseWeekday, string>>
}

/** Prices are amounts in RM as typed. */
interface SwimPrices {
  /** What is paid now; older versions know it as `priceRm`. */
  priceCurrentRm: string
  priceRm: string
  /** Before the discount. */
  priceOriginalRm: string
  /** A new class begins with `EARLY_BIRD`, which shows only beside a higher price before. */
  priceNote: string
  /** Digits, like the next two. */
  pricePerSessions: string
  priceWeeklySessions: string
  priceTotalWeeks: string
}

export interface SwimContent extends SwimPrices {
  address: string
  venueLocation: string
  /** 0 to 5 with one decimal. */
  rating: number
  reviewCount: number
  operatingYears: string
  registrationFee: string
  bookFee: string
  /** No more than 6. */
  homeSloganTags: string[]
  /** 3 to 99. */
  ageMin: number | null
  ageMax: number | null
  className: string
  classNameEn: string
  /** "1" to "20", or "" */
  classMinCount: string
  classMaxCount: string
  courseSchedule: SwimScheduleRow[]
  /** The cover, and the one before it. */
  homeImages: MediaValue[]
  homeCoverFocus: FocusPoint
  certTags: CertTag[]
  certTagLibrary: CertTag[]
  businessHoursSchedule: BusinessHoursSchedule
  enrollmentCalendar: EnrollmentCalendar
  /** One for each of the 48 places in the gallery. */
  galleryLabels: string[]
  galleryImageFocus: FocusPoint[]
  /** No more than 8. */
  introImages: MediaValue[]
  showIntroImages: boolean
}

export const COURSE_WEEKDAYS = WEEKDAY_TABLE.map(({ zh }, index) => ({ key: (index + 1) as CourseWeekday, label: zh }))

const YOUNGEST = 3
export const SWIM_AGE_PICKER_OPTIONS: readonly string[] = Array.from({ length: 97 }, (_, i) => `${YOUNGEST + i}岁`)

export function ageFromPickerIndex(index: number): number {
  return YOUNGEST + index
}

/** What fitness classes of earlier versions had. */
const RETIRED_FIELDS = ['seatLockDeposit', 'intro', 'introEn', 'walkMinutes', 'homeSlogan', 'homeSloganEn']

/** Fields that it doesn't know stay. */
export function normalizeSwimContent(content: unknown): SwimContent {
  const stored = toRecord(content)
  const current = Object.entries(stored).filter(([name]) => !RETIRED_FIELDS.includes(name))
  return {
    ...Object.fromEntries(current),
    ...readPrices(stored),
    ...readAges(stored),
    // The form reads it at every keystroke, so a blank at its end must stay.
    address: typeof stored.address === 'string' ? stored.address : '',
    venueLocation: toText(stored.venueLocation),
    ...readReviewFigures(stored),
    operatingYears: toText(stored.operatingYears),
    registrationFee: toText(stored.registrationFee),
    bookFee: toText(stored.bookFee),
    homeSloganTags: readSloganTags(stored),
    className: toText(stored.className),
    classNameEn: toText(stored.classNameEn),
    classMinCount: toText(parseClassSizeCount(stored.classMinCount)),
    classMaxCount: toText(parseClassSizeCount(stored.classMaxCount)),
    courseSchedule: toList(stored.courseSchedule)
      .map(normalizeSwimScheduleRow)
      .filter(row => row.time),
    homeImages: pickHomeCoverImages(readPictureList(stored.homeImages)),
    homeCoverFocus: normalizeFocusPoint(stored.homeCoverFocus),
    certTags: normalizeCertTagList(stored.certTags),
    certTagLibrary: normalizeCertTagList(stored.certTagLibrary),
    businessHoursSchedule: normalizeBusinessHours(stored.businessHoursSchedule),
    enrollmentCalendar: normalizeEnrollmentCalendar(stored.enrollmentCalendar),
    galleryLabels: normalizeGalleryLabels(stored.galleryLabels),
    galleryImageFocus: normalizeGalleryFocusList(stored.galleryImageFocus),
    introImages: normalizeIntroImageRefs(stored.introImages),
    showIntroImages: stored.showIntroImages !== false,
  }
}

/** Cards read no more of the content than they show. */
export function readReviewFigures(content: unknown): Pick<SwimContent, 'rating' | 'reviewCount'> {
  const { rating, reviewCount } = toRecord(content)
  return { rating: normalizeContentRating(rating ?? 5), reviewCount: Math.max(0, toNumber(reviewCount) ?? 0) }
}

export const EARLY_BIRD = '早鸟价限时优惠'

export function readPrices(content: unknown): SwimPrices {
  const stored = toRecord(content)
  // Older versions stored "RM 999.5".
  const amountOf = (price: unknown) => toText(price).replace(/^RM\s*/i, '')
  const price = amountOf(stored.priceCurrentRm) || amountOf(stored.priceRm)
  const perSessions = toText(stored.pricePerSessions)
  return {
    priceCurrentRm: price,
    priceRm: price,
    priceOriginalRm: amountOf(stored.priceOriginalRm),
    priceNote: typeof stored.priceNote === 'string' ? stored.priceNote.trim() : EARLY_BIRD,
    pricePerSessions: /^\d+$/.test(perSessions) ? perSessions : '1',
    priceWeeklySessions: digitsOf(stored.priceWeeklySessions),
    priceTotalWeeks: digitsOf(stored.priceTotalWeeks),
  }
}

const digitsOf = (value: unknown) => toText(value).replace(/\D/g, '')

export function readAges(content: unknown): Pick<SwimContent, 'ageMin' | 'ageMax'> {
  const stored = toRecord(content)
  const ageMin = normalizeAgeValue(stored.ageMin)
  const ageMax = normalizeAgeValue(stored.ageMax)
  return { ageMin: ageMin && ageMax ? Math.min(ageMin, ageMax) : ageMin, ageMax }
}

export function readSloganTags(content: unknown): string[] {
  return toList(toRecord(content).homeSloganTags).map(toText).filter(Boolean).slice(0, 6)
}

/** In the order of the week; Monday to Friday where no list is given. */
export function normalizeCourseWeekdays(list: unknown): CourseWeekday[] {
  const days = Array.isArray(list) ? list.map(toNumber) : [1, 2, 3, 4, 5]
  return COURSE_WEEKDAYS.map(({ key }) => key).filter(day => days.includes(day))
}

export function normalizeSwimScheduleRow(row: unknown): SwimScheduleRow {
  const stored = toRecord(row)
  const sharedDays = normalizeCourseWeekdays(stored.sharedDays)
  const ownTexts = toRecord(stored.dayActivities)
  const dayTexts = sharedDays
    .map(day => [day, cleanScheduleActivityText(toText(ownTexts[day]) || toText(stored.activity))])
    .filter(([, text]) => text)
  return { time: toText(stored.time), activity: '', sharedDays, dayActivities: Object.fromEntries(dayTexts) }
}
