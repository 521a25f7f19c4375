/** The fitness class for children (kind "swim"): its content, and the texts that cards and its page make of it. */
import { firstText, toList, toNumber, toRecord, toText } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { roundHalfUp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { normalizeBusinessHours, WEEKDAY_TABLE, type BusinessHoursSchedule } from '../calendar/business-hours'
import { scheduleTimeDisplay } from '../calendar/clock-time'
import { normalizeEnrollmentCalendar, type EnrollmentCalendar } from '../calendar/special-dates'
import {
  classSizeRangeLabelZh,
  formatShowcaseClassSize,
  normalizeClassSizeRange,
  parseClassSizeCount,
} from '../classes/class-size'
import { normalizeAgeValue } from '../classes/classes'
import { cleanScheduleActivityText } from '../classes/schedule-rows'
import { normalizeFocusPoint, type FocusPoint } from '../gallery/focus-point'
import { normalizeGalleryFocusList, normalizeGalleryLabels } from '../gallery/gallery-slots'
import { pickHomeCoverImages } from '../gallery/gallery-video'
import { normalizeContentRating } from '../institution/home/card-readers'
import { normalizeCertTagList, type CertTag } from '../institution/certificates'
import { normalizeIntroImageRefs } from '../institution/intro-images'
import { pickBilingualField, pickByLocale } from '../text/bilingual'

/** 1 is Monday, 7 is Sunday. */
export type CourseWeekday = 1 | 2 | 3 | 4 | 5 | 6 | 7

/** When the class meets, and what it does on each of these days. */
export interface SwimScheduleRow {
  /** "09:00-10:30" */
  time: string
  /** Older rows have one text for all days; it goes to the days. */
  activity: ''
  /**
   * The days on which the class meets, in the order of the week, including days without a text.
   */
  sharedDays: CourseWeekday[]
  /**
   * Holds only days that are in `sharedDays` and have a text; other days have no key at all.
   */
  dayActivities: Partial<Record<CourseWeekday, string>>
}

/** Prices are amounts in RM as typed. */
interface SwimPrices {
  /** What is paid now; older versions know it as `priceRm`. */
  priceCurrentRm: string
  /**
   * Equal to `priceCurrentRm` after reading. Changing this one alone has no effect, since the
   * other is read first.
   */
  priceRm: string
  /** Before the discount. */
  priceOriginalRm: string
  /**
   * Never empty after reading: `EARLY_BIRD` stands in for a missing note.
   */
  priceNote: string
  /** Digits, like the next two. */
  pricePerSessions: string
  /**
   * Unlike `pricePerSessions`, which falls back to "1", this and the next are "" when no digits
   * are given.
   */
  priceWeeklySessions: string
  priceTotalWeeks: string
}

/**
 * Content as `normalizeSwimContent` returns it. The object may carry further stored fields that
 * this type doesn't list.
 */
export interface SwimContent extends SwimPrices {
  /**
   * Kept exactly as typed, blanks included.
   */
  address: string
  venueLocation: string
  /** 0 to 5 with one decimal. */
  rating: number
  /**
   * Never negative; 0 when missing or unreadable.
   */
  reviewCount: number
  operatingYears: string
  registrationFee: string
  bookFee: string
  /** No more than 6. */
  homeSloganTags: string[]
  /** 3 to 99. */
  ageMin: number | null
  /**
   * Null when not given. Where both ages are present, `ageMin` is not above it.
   */
  ageMax: number | null
  className: string
  classNameEn: string
  /** "1" to "20", or "" */
  classMinCount: string
  /**
   * Read independently of `classMinCount`; texts that show a range go through
   * `normalizeClassSizeRange` first.
   */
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
  /**
   * True unless false itself was stored, so content without the field shows its images.
   */
  showIntroImages: boolean
}

/** What a card shows of a fitness class. */
export interface SwimCardPriceFields {
  /**
   * Each text is ready to show in the chosen language, and "" when the content lacks what it
   * needs.
   */
  swimPriceRowClassName: string
  swimPriceRowCount: string
  swimPriceRowPrice: string
  swimOfferBarText: string
  swimAgeChip: string
  tagList: string[]
}

/**
 * The key is the position in the table plus one, so `WEEKDAY_TABLE` has to begin with Monday.
 * Stored schedules use these numbers; another order would move classes to other days.
 */
export const COURSE_WEEKDAYS = WEEKDAY_TABLE.map(({ zh }, index) => ({ key: (index + 1) as CourseWeekday, label: zh }))

const YOUNGEST = 3
/**
 * 97 entries, from 3 to 3 + 96 = 99. The two functions below rely on entry i being the age 3 + i.
 */
export const SWIM_AGE_PICKER_OPTIONS: readonly string[] = Array.from({ length: 97 }, (_, i) => `${YOUNGEST + i}岁`)

/**
 * Age 6 is entry 3. An age that can't be read selects the first entry.
 */
export function agePickerIndexFromAge(age: unknown): number {
  return (normalizeAgeValue(age) ?? YOUNGEST) - YOUNGEST
}

/**
 * The reverse of `agePickerIndexFromAge`: entry 3 is age 6, and an unreadable index gives 3. It
 * expects an index of the options, 0 to 96, and doesn't check the range.
 */
export function ageFromPickerIndex(index: unknown): number {
  return YOUNGEST + (toNumber(index) ?? 0)
}

/** What fitness classes of earlier versions had. */
const RETIRED_FIELDS = ['seatLockDeposit', 'intro', 'introEn', 'walkMinutes', 'homeSlogan', 'homeSloganEn']

/** Fields that it doesn't know stay. */
export function normalizeSwimContent(content: unknown): SwimContent {
  const stored = toRecord(content)
  // Unknown fields are copied below, so retired ones have to be taken out by name or they would be
  // saved again with each change.
  const current = Object.entries(stored).filter(([name]) => !RETIRED_FIELDS.includes(name))
  // The stored fields must come first: each reader after them overwrites its raw value, and in
  // another order the raw one would win. Readers get `stored`, not the copy, and every known field
  // is set even when it was missing. Schedule rows without a time are dropped, so a form can't
  // keep a half-entered row through this function. A class size that can't be parsed should come
  // out as text for "none" and not as a number.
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
    homeImages: pickHomeCoverImages(stored.homeImages),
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
  // Content without a rating counts as 5, but a stored 0 is not replaced, because `??` acts on
  // null and undefined only. A count of -3 becomes 0.
  return { rating: normalizeContentRating(rating ?? 5), reviewCount: Math.max(0, toNumber(reviewCount) ?? 0) }
}

/**
 * Both the default note and the mark by which texts recognize it. Normalized content contains it,
 * so with a changed wording notes saved earlier would count as typed by staff and stay Chinese in
 * English texts.
 */
const EARLY_BIRD = '早鸟价限时优惠'

function readPrices(content: unknown): SwimPrices {
  const stored = toRecord(content)
  // Older content has only `priceRm`: "899" there fills both fields below. Where both are stored,
  // `priceCurrentRm` wins.
  const price = toText(stored.priceCurrentRm) || toText(stored.priceRm)
  const perSessions = toText(stored.pricePerSessions)
  // `pricePerSessions` must be all digits, so "10" stays and "10次" becomes "1". The weekly
  // sessions and weeks are milder: `digitsOf` takes the "4" out of "4次".
  return {
    priceCurrentRm: price,
    priceRm: price,
    priceOriginalRm: toText(stored.priceOriginalRm),
    priceNote: toText(stored.priceNote) || EARLY_BIRD,
    pricePerSessions: /^\d+$/.test(perSessions) ? perSessions : '1',
    priceWeeklySessions: digitsOf(stored.priceWeeklySessions),
    priceTotalWeeks: digitsOf(stored.priceTotalWeeks),
  }
}

const digitsOf = (value: unknown) => toText(value).replace(/\D/g, '')

/**
 * Shared by the content and the age text, so a card and the form agree on the range.
 */
function readAges(content: unknown): Pick<SwimContent, 'ageMin' | 'ageMax'> {
  const stored = toRecord(content)
  const ageMin = normalizeAgeValue(stored.ageMin)
  const ageMax = normalizeAgeValue(stored.ageMax)
  // The maximum stands and the minimum is lowered to it; they are not swapped. 12 and 6 become 6
  // and 6, which reads as "6岁". With only one age given, there is nothing to compare and it stays
  // as it is.
  return { ageMin: ageMin && ageMax ? Math.min(ageMin, ageMax) : ageMin, ageMax }
}

function readSloganTags(content: unknown): string[] {
  // Blank tags go before the cut, so they don't use up any of the six places.
  return toList(toRecord(content).homeSloganTags).map(toText).filter(Boolean).slice(0, 6)
}

/** In the order of the week; Monday to Friday where no list is given. */
export function normalizeCourseWeekdays(list: unknown): CourseWeekday[] {
  // An empty list means no days at all; only something that isn't a list gets the default. Numbers
  // may be stored as text.
  const days = Array.isArray(list) ? list.map(toNumber) : [1, 2, 3, 4, 5]
  // Walking through the week instead of the list sorts the days, removes duplicates and drops
  // numbers that are no weekday: ["5", 1, 1, 9] gives [1, 5].
  return COURSE_WEEKDAYS.map(({ key }) => key).filter(day => days.includes(day))
}

/**
 * Accepts a row of either form, and also its own result.
 */
export function normalizeSwimScheduleRow(row: unknown): SwimScheduleRow {
  const stored = toRecord(row)
  const sharedDays = normalizeCourseWeekdays(stored.sharedDays)
  const ownTexts = toRecord(stored.dayActivities)
  // A day's own text goes before the shared one. With days 1 and 3, 体能 for day 1 and a shared 篮球,
  // Monday gets 体能 and Wednesday 篮球. Texts for days on which the class doesn't meet are not looked
  // at, and days left without a text get no entry.
  const dayTexts = sharedDays
    .map(day => [day, cleanScheduleActivityText(toText(ownTexts[day]) || stored.activity)])
    .filter(([, text]) => text)
  // The shared text is emptied once the days have it; otherwise a day whose text is cleared later
  // would get it back at the next reading.
  return { time: toText(stored.time), activity: '', sharedDays, dayActivities: Object.fromEntries(dayTexts) }
}

/** "09.00-10.30 周一:体能 周三:篮球" */
export function formatCourseScheduleRow(row: unknown): string {
  const { time, dayActivities } = normalizeSwimScheduleRow(row)
  // Follows the week's table, so the days come out in order whatever the row looked like.
  const days = COURSE_WEEKDAYS.filter(({ key }) => dayActivities[key])
  return joinTexts([scheduleTimeDisplay(time), ...days.map(({ key, label }) => `${label}:${dayActivities[key]}`)])
}

/**
 * The separator stands only between parts that have something to say; "", null and 0 are skipped.
 */
const joinTexts = (texts: readonly (string | null | 0)[], by = ' ') => texts.filter(Boolean).join(by)

/** What the discount saves; null where there is none. Prices are read as typed: "RM 1,099". */
export function swimSavingsAmount(listPrice: unknown, currentPrice: unknown): number | null {
  const list = readAmount(listPrice)
  const current = readAmount(currentPrice)
  // A missing price on either side means that no saving can be claimed, just as when the current
  // price isn't lower.
  if (list === null || current === null || list <= current) return null
  // Turns a saving that rounds to 0 into null, so callers have a single value for "none".
  return roundHalfUp(list - current, 2) || null
}

/**
 * Keeps digits and the decimal point: "RM 1,099.50" is read as 1099.50.
 */
const readAmount = (price: unknown) => toNumber(toText(price).replace(/[^\d.]/g, ''))

/** "原价 RM 1,099 现价 RM 899 立省 RM 200 每周4次 共8周", "Was RM 1,099 · now RM 899 · ..." */
export function buildSwimPriceText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceOriginalRm, priceCurrentRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  // For 1,099 and 899 this is 200; when it is null, the sentence simply goes without that part.
  const saving = swimSavingsAmount(priceOriginalRm, priceCurrentRm)
  const facts = [
    priceOriginalRm && pickByLocale(`原价 RM ${priceOriginalRm}`, `Was RM ${priceOriginalRm}`, locale),
    priceCurrentRm && pickByLocale(`现价 RM ${priceCurrentRm}`, `now RM ${priceCurrentRm}`, locale),
    saving && pickByLocale(`立省 RM ${saving}`, `save RM ${saving}`, locale),
    priceWeeklySessions && pickByLocale(`每周${priceWeeklySessions}次`, `${priceWeeklySessions}x a week`, locale),
    priceTotalWeeks && pickByLocale(`共${priceTotalWeeks}周`, `${priceTotalWeeks} weeks`, locale),
  ]
  // Chinese parts are set apart by blanks, English ones by dots.
  return joinTexts(facts, pickByLocale(' ', ' · ', locale))
}

/** "原价 RM 1,099 每周4次 共8周" */
export function buildSwimOfferBarText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceOriginalRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  // Only these three are handed on, so the sentence has neither a current price nor a saving. The
  // values have been through `readPrices` once already; a second pass leaves them as they are.
  return buildSwimPriceText({ priceOriginalRm, priceWeeklySessions, priceTotalWeeks }, locale)
}

/** "早鸟价限时优惠 限 RM 899", "Early bird RM 899" */
export function buildSwimPriceRowPrice(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceNote, priceCurrentRm } = readPrices(content)
  // A missing note has become `EARLY_BIRD` in `readPrices`, so the row then begins with that
  // phrase, translated for English. A typed note is not translated. Without a current price the
  // note stands alone.
  return joinTexts([
    priceNote === EARLY_BIRD ? pickByLocale(EARLY_BIRD, 'Early bird', locale) : priceNote,
    priceCurrentRm && pickByLocale(`限 RM ${priceCurrentRm}`, `RM ${priceCurrentRm}`, locale),
  ])
}

/** The prices, else what else there is to pay. */
export function swimPriceSummaryText(content: unknown): string {
  const bookFee = firstText(content, 'bookFee')
  const registrationFee = firstText(content, 'registrationFee')
  // Fees count only when there is no price, saving or schedule figure to show: a book fee of "RM
  // 50" alone gives "书本费 RM 50".
  return (
    buildSwimPriceText(content) || (bookFee && `书本费 ${bookFee}`) || (registrationFee && `注册费 ${registrationFee}`)
  )
}

/** "适合年龄:6-12岁", "Ages 6-12" */
export function swimAgeRangeText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { ageMin, ageMax } = readAges(content)
  // Needs both ages; with one of them missing there is no text.
  if (ageMin === null || ageMax === null) return ''
  // A single age is not written as a range: 6 and 6 give "Ages 6".
  const ages = `${ageMin === ageMax ? '' : `${ageMin}-`}${ageMax}`
  return pickByLocale(`适合年龄:${ages}岁`, `Ages ${ages}`, locale)
}

/** "6-12人", "6-12 Pax" */
export function swimClassCountText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { classMinCount, classMaxCount } = normalizeClassSizeRange(content)
  if (locale === 'en') return formatShowcaseClassSize(classMinCount, classMaxCount, locale)
  // The Chinese label may end in 班, which doesn't belong in a count of people; the pattern leaves
  // the character alone anywhere else.
  return classSizeRangeLabelZh(classMinCount, classMaxCount).replace(/班$/, '')
}

function swimClassNameText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  return pickBilingualField(content, 'className', locale)
}

export function buildSwimCardPriceFields(item: unknown, locale: AppLocale = 'zh-Hans'): SwimCardPriceFields {
  // An item without content is allowed: the fields for prices and ages then fall back to what
  // their readers give for nothing stored, and the tag list is empty.
  const { content } = toRecord(item)
  return {
    swimPriceRowClassName: swimClassNameText(content, locale),
    swimPriceRowCount: swimClassCountText(content, locale),
    swimPriceRowPrice: buildSwimPriceRowPrice(content, locale),
    swimOfferBarText: buildSwimOfferBarText(content, locale),
    swimAgeChip: swimAgeRangeText(content, locale),
    tagList: readSloganTags(content),
  }
}
