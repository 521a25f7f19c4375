/** The texts that cards and its page make of a fitness class. */
import { firstText, toNumber, toRecord, toText } from '@/base/fields'
import { roundHalfUp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { scheduleTimeDisplay } from '../calendar/clock-time'
import { classSizeRangeLabelZh, formatShowcaseClassSize, normalizeClassSizeRange } from '../classes/class-size'
import { pickBilingualField, pickByLocale } from '../text/bilingual'
import {
  COURSE_WEEKDAYS,
  EARLY_BIRD,
  normalizeSwimScheduleRow,
  readAges,
  readPrices,
  readSloganTags,
} from './fitness-class'

/** What a card shows of a fitness class. */
export interface SwimCardPriceFields {
  /**
   * The texts are "" where the content has nothing to show, so a card can test them directly.
   */
  swimPriceRowClassName: string
  swimPriceRowCount: string
  swimPriceRowPrice: string
  swimOfferBarText: string
  swimAgeChip: string
  tagList: string[]
}

/** "09.00-10.30 周一:体能 周三:篮球" */
export function formatCourseScheduleRow(row: unknown): string {
  // The row may be raw: reading it first moves an older shared text to the days.
  const { time, dayActivities } = normalizeSwimScheduleRow(row)
  // Filtering the week's table, not the row's keys, puts the days in order and leaves out those
  // without a text.
  const days = COURSE_WEEKDAYS.filter(({ key }) => dayActivities[key])
  return joinTexts([scheduleTimeDisplay(time), ...days.map(({ key, label }) => `${label}:${dayActivities[key]}`)])
}

/**
 * Dropping "", null and 0 lets callers write `value && text` for each part and never leaves a
 * doubled separator.
 */
const joinTexts = (texts: readonly (string | null | 0)[], by = ' ') => texts.filter(Boolean).join(by)

/** What the discount saves; null where there is none. Prices are read as typed: "RM 1,099". */
export function swimSavingsAmount(listPrice: unknown, currentPrice: unknown): number | null {
  const list = readAmount(listPrice)
  const current = readAmount(currentPrice)
  // Equal prices are no discount, and neither is a current price above the list price.
  if (list === null || current === null || list <= current) return null
  // A difference that rounds to 0 is no saving either: 100.004 against 100 gives null, not "RM 0".
  return roundHalfUp(list - current, 2) || null
}

/**
 * Removes the currency and the thousands commas: "RM 1,099" becomes "1099".
 */
const readAmount = (price: unknown) => toNumber(toText(price).replace(/[^\d.]/g, ''))

/** "原价 RM 1,099 现价 RM 899 立省 RM 200 每周4次 共8周", "Was RM 1,099 · now RM 899 · ..." */
export function buildSwimPriceText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceOriginalRm, priceCurrentRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  // Null unless both prices are there and the current one is lower; its part then falls out of the
  // sentence.
  const saving = swimSavingsAmount(priceOriginalRm, priceCurrentRm)
  // The order here is the order of the sentence. Prices are shown as typed, commas included; only
  // the saving is a computed number.
  const facts = [
    priceOriginalRm && pickByLocale(`原价 RM ${priceOriginalRm}`, `Was RM ${priceOriginalRm}`, locale),
    priceCurrentRm && pickByLocale(`现价 RM ${priceCurrentRm}`, `now RM ${priceCurrentRm}`, locale),
    saving && pickByLocale(`立省 RM ${saving}`, `save RM ${saving}`, locale),
    priceWeeklySessions && pickByLocale(`每周${priceWeeklySessions}次`, `${priceWeeklySessions}x a week`, locale),
    priceTotalWeeks && pickByLocale(`共${priceTotalWeeks}周`, `${priceTotalWeeks} weeks`, locale),
  ]
  return joinTexts(facts, pickByLocale(' ', ' · ', locale))
}

/** "原价 RM 1,099 每周4次 共8周" */
export function buildSwimOfferBarText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceOriginalRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  // Without the current price there is no saving to compute, so both parts disappear. `priceRm`
  // must not be handed on either, since `readPrices` would take it for the current price.
  return buildSwimPriceText({ priceOriginalRm, priceWeeklySessions, priceTotalWeeks }, locale)
}

/** "早鸟价限时优惠 限 RM 899", "Early bird RM 899" */
export function buildSwimPriceRowPrice(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { priceNote, priceCurrentRm, priceOriginalRm } = readPrices(content)
  // Promises an early-bird price only where there is a saving: 1,099 against 899 shows it, while a
  // lone 899 gives null, which `joinTexts` drops.
  const earlyBird = swimSavingsAmount(priceOriginalRm, priceCurrentRm) && pickByLocale(EARLY_BIRD, 'Early bird', locale)
  // `readPrices` puts `EARLY_BIRD` in place of an empty note, so the comparison covers both the
  // default and no note. A note that staff typed is shown as it is, in either language and with or
  // without a saving.
  return joinTexts([
    priceNote === EARLY_BIRD ? earlyBird : priceNote,
    priceCurrentRm && pickByLocale(`限 RM ${priceCurrentRm}`, `RM ${priceCurrentRm}`, locale),
  ])
}

/** The prices, else what else there is to pay. */
export function swimPriceSummaryText(content: unknown): string {
  const bookFee = firstText(content, 'bookFee')
  const registrationFee = firstText(content, 'registrationFee')
  // The first text that isn't empty wins, so a book fee hides the registration fee. No locale is
  // passed, which makes the summary Chinese throughout.
  return (
    buildSwimPriceText(content) || (bookFee && `书本费 ${bookFee}`) || (registrationFee && `注册费 ${registrationFee}`)
  )
}

/** "适合年龄:6-12岁", "Ages 6-12"; "适合年龄:6岁起" when there is no oldest age. */
export function swimAgeRangeText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { ageMin, ageMax } = readAges(content)
  // The three checks must come before the range is built, or "null" would end up in the text.
  if (ageMin === null && ageMax === null) return ''
  if (ageMax === null) return pickByLocale(`适合年龄:${ageMin}岁起`, `Ages ${ageMin}+`, locale)
  if (ageMin === null) return pickByLocale(`适合年龄:${ageMax}岁以下`, `Up to age ${ageMax}`, locale)
  // Equal ages are written once: 6 and 6 give "6", 6 and 12 give "6-12".
  const ages = `${ageMin === ageMax ? '' : `${ageMin}-`}${ageMax}`
  return pickByLocale(`适合年龄:${ages}岁`, `Ages ${ages}`, locale)
}

/** "6-12人", "6-12 Pax" */
export function swimClassCountText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  const { classMinCount, classMaxCount } = normalizeClassSizeRange(content)
  if (locale === 'en') return formatShowcaseClassSize(classMinCount, classMaxCount, locale)
  // The label names a class of that size; the card wants only the number of people, so a 班 at the
  // very end is cut off.
  return classSizeRangeLabelZh(classMinCount, classMaxCount).replace(/班$/, '')
}

function swimClassNameText(content: unknown, locale: AppLocale = 'zh-Hans'): string {
  return pickBilingualField(content, 'className', locale)
}

export function buildSwimCardPriceFields(item: unknown, locale: AppLocale = 'zh-Hans'): SwimCardPriceFields {
  // Takes the whole item, not its content. The price, age and tag readers normalize what they
  // read, so the content may come straight from storage.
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
