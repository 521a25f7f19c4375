/** The texts that cards and its page make of a fitness class. */
import { firstText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { scheduleTimeDisplay } from '../calendar/clock-time'
import { classSizeRangeLabelZh, formatShowcaseClassSize, normalizeClassSizeRange } from '../classes/class-size'
import { amountOf } from '../money'
import { pickBilingualField, pickByLocale } from '../text/bilingual'
import { readTuitionPrice } from '../tuition/price'
import {
  COURSE_WEEKDAYS,
  EARLY_BIRD,
  readAges,
  readPrices,
  readSloganTags,
  type SwimContent,
  type SwimScheduleRow,
} from './sports-class'

/** What a card shows of a fitness class. */
export interface SwimCardPriceFields {
  swimPriceRowClassName: string
  swimPriceRowCount: string
  swimPriceRowPrice: string
  swimOfferBarText: string
  swimAgeChip: string
  tagList: string[]
}

/** "09.00-10.30 周一:体能 周三:篮球" */
export function formatCourseScheduleRow({ time, dayActivities }: SwimScheduleRow): string {
  const days = COURSE_WEEKDAYS.filter(({ key }) => dayActivities[key])
  return joinTexts([scheduleTimeDisplay(time), ...days.map(({ key, label }) => `${label}:${dayActivities[key]}`)])
}

const joinTexts = (texts: readonly (string | null | 0)[], by = ' ') => texts.filter(Boolean).join(by)

/** What the discount saves; null where there is none. Prices are read as typed: "RM 1,099". */
export function swimSavingsAmount(listPrice: string, currentPrice: string): number | null {
  const list = readTuitionPrice(listPrice, 'RM')
  const current = readTuitionPrice(currentPrice, 'RM')
  if (!list || !current || list.cents <= current.cents) return null
  return amountOf({ ...list, cents: list.cents - current.cents })
}

/** "原价 RM 1,099 现价 RM 899 立省 RM 200 每周4次 共8周", "Was RM 1,099 · now RM 899 · ..." */
export function buildSwimPriceText(content: Partial<SwimContent>, locale: AppLocale): string {
  const { priceOriginalRm, priceCurrentRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  const saving = swimSavingsAmount(priceOriginalRm, priceCurrentRm)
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
export function buildSwimOfferBarText(content: Partial<SwimContent>, locale: AppLocale): string {
  const { priceOriginalRm, priceWeeklySessions, priceTotalWeeks } = readPrices(content)
  return buildSwimPriceText({ priceOriginalRm, priceWeeklySessions, priceTotalWeeks }, locale)
}

/** "早鸟价限时优惠 限 RM 899", "Early bird RM 899" */
export function buildSwimPriceRowPrice(content: Partial<SwimContent>, locale: AppLocale): string {
  const { priceNote, priceCurrentRm, priceOriginalRm } = readPrices(content)
  const earlyBird = swimSavingsAmount(priceOriginalRm, priceCurrentRm) && pickByLocale(EARLY_BIRD, 'Early bird', locale)
  return joinTexts([
    priceNote === EARLY_BIRD ? earlyBird : priceNote,
    priceCurrentRm && pickByLocale(`限 RM ${priceCurrentRm}`, `RM ${priceCurrentRm}`, locale),
  ])
}

/** The prices, else what else there is to pay. */
export function swimPriceSummaryText(content: Partial<SwimContent>): string {
  const bookFee = firstText(content, 'bookFee')
  const registrationFee = firstText(content, 'registrationFee')
  return (
    buildSwimPriceText(content, 'zh-Hans') ||
    (bookFee && `书本费 ${bookFee}`) ||
    (registrationFee && `注册费 ${registrationFee}`)
  )
}

/** "适合年龄:6-12岁", "Ages 6-12"; "" unless both ages are known. */
export function swimAgeRangeText(content: Partial<SwimContent>, locale: AppLocale): string {
  const { ageMin, ageMax } = readAges(content)
  if (ageMin === null || ageMax === null) return ''
  const ages = `${ageMin === ageMax ? '' : `${ageMin}-`}${ageMax}`
  return pickByLocale(`适合年龄:${ages}岁`, `Ages ${ages}`, locale)
}

/** "6-12人", "6-12 Pax" */
export function swimClassCountText(content: Partial<SwimContent>, locale: AppLocale): string {
  const { classMinCount, classMaxCount } = normalizeClassSizeRange(content)
  if (locale === 'en') return formatShowcaseClassSize(classMinCount, classMaxCount, locale)
  return classSizeRangeLabelZh(classMinCount, classMaxCount).replace(/班$/, '')
}

function swimClassNameText(content: Partial<SwimContent>, locale: AppLocale): string {
  return pickBilingualField(content, 'className', locale)
}

export function buildSwimCardPriceFields(
  { content }: { content: Partial<SwimContent> },
  locale: AppLocale,
): SwimCardPriceFields {
  return {
    swimPriceRowClassName: swimClassNameText(content, locale),
    swimPriceRowCount: swimClassCountText(content, locale),
    swimPriceRowPrice: buildSwimPriceRowPrice(content, locale),
    swimOfferBarText: buildSwimOfferBarText(content, locale),
    swimAgeChip: swimAgeRangeText(content, locale),
    tagList: readSloganTags(content),
  }
}
