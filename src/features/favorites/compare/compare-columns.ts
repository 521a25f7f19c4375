/**
 * One column of a comparison: at first from what the stored entry knows, then from the server's record.
 * Texts are in the language of the moment, and "" where nothing is known.
 */
import { atLeastZero, firstText, toList, toText } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { countCodePoints, firstCodePoints } from '@/base/text'
import { getAppLocale, t } from '@/locale/lookup'
import { formatBusinessHoursText, USUAL_BUSINESS_HOURS } from '@/model/calendar/business-hours'
import { bookableClasses, resolveEnrollmentClasses } from '@/model/classes/class-choice'
import { filterPricedPeriodRows, normalizeTuitionByClass, pickClassTuitionView } from '@/model/classes/class-prices'
import { formatClassSizeFromCounts, formatShowcaseClassSize, normalizeClassSizeRange } from '@/model/classes/class-size'
import { institutionAgeProfileSummary } from '@/model/classes/class-views'
import { resolveShowcaseClassKeys } from '@/model/classes/showcase-classes'
import { servicePriceText } from '@/model/enrollment/offers'
import { buildHubDetailSections } from '@/model/hub/hub-content'
import type { HubItem } from '@/model/hub/hub-items'
import { localizePriceText, readComparablePrice } from '@/model/hub/price-text'
import { certTagDisplayLabel } from '@/model/institution/certificates'
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionRecord } from '@/model/institution/institution'
import { operatingYearsRangeLabel } from '@/model/institution/operating-years'
import { formatRegionDisplay, resolveBilingualOptionLabel } from '@/model/institution/options'
import type { Money } from '@/model/money'
import {
  formatRatingNumber,
  ratingLevelWord,
  resolveDisplayRating,
  roundRatingToHalf,
  type ReviewStats,
} from '@/model/reviews/ratings'
import { pickBilingualField } from '@/model/text/bilingual'
import { addExtraFees, formatTuitionWithExtraFees } from '@/model/tuition/tuition-fees'
import { legacyWeekLabel, parseMonthPeriodCount, type LegacyWeekLabel } from '@/model/tuition/tuition-periods'
import { tuitionPeriodName } from '@/records/enrollment/enrollment-texts'
import type { CompareEntry } from '@/records/favorites/compare-list'
import { hubItemToContentRecord } from '@/records/favorites/content-record'
import { keyOf } from '@/records/favorites/content-record-lists'
import { recordDisplaySubtitle, recordDisplayTitle } from '@/records/favorites/record-categories'
import { getHubAppOptions } from '@/records/hub/hub-options'

interface ColumnHead {
  key: string
  record: CompareEntry
  title: string
  subtitle: string
  cover: MediaValue
  region: string
  intro: string
  isRecommended: boolean
  tags: readonly string[]
}

export interface ColumnPrice {
  text: string
  /** By which it is compared; null for "RM 180 起", which can't be set against another one. */
  sum: Money | null
  /** "/月" of "RM 6,500/月" */
  unit?: string
}

export interface InstitutionColumn extends ColumnHead {
  type: 'institution'
  /** Null without reviews. */
  rating: number | null
  /** "4.8 · 超赞" */
  ratingText: string
  reviewCount: number
  reviewCountText: string
  classLine: string
  classMax: number | null
  classAgeProfile: string
  classType: string
  operatingYears: string
  /**
   * What a family pays for one to four weeks, after the discount and with the fees: in the class that it has chosen, else
   * in the one that the school's page proposes.
   */
  weekPrices: Readonly<Partial<Record<LegacyWeekLabel, ColumnPrice>>>
  /** What the chosen class and period cost now, else "1周 RM 640" for the shortest stay. */
  payable: string
  teacherCount: number | null
  materialCount: number | null
  certTags: readonly string[]
  homeSlogan: string
  businessHours: string
}

export interface HubColumn extends ColumnHead {
  type: 'hub'
  price: ColumnPrice
  kvRows: readonly { k: string; v: string }[]
}

export type CompareColumn = InstitutionColumn | HubColumn

const INTRO_LENGTH = 100
const ENGLISH_LEVEL_WORDS = [
  'reviewWrite.star1',
  'reviewWrite.star2',
  'reviewWrite.star3',
  'reviewWrite.star4',
  'reviewWrite.star5',
] as const

export function snapshotColumn(entry: CompareEntry): CompareColumn {
  return entry.type === 'institution' ? snapshotInstitutionColumn(entry) : snapshotHubColumn(entry)
}

function snapshotInstitutionColumn(entry: CompareEntry): InstitutionColumn {
  const { card } = entry
  const ownOrCard = (name: string) => firstText(entry, name) || firstText(card, name)
  const rating = atLeastZero(ownOrCard('ratingNum'))
  const reviewCount = atLeastZero(entry.reviewCount ?? card?.reviewCount)
  return {
    ...headOf(entry),
    ...namesOfSchool(entry.title, ownOrCard('name')),
    type: 'institution',
    region: ownOrCard('regionDisplay') || entry.region,
    intro: truncateCompareText(entry.homeSlogan || entry.subtitle),
    isRecommended: entry.homeRecommended || Boolean(card?.homeRecommended),
    tags: textsOf(entry.homeSloganTags.length > 0 ? entry.homeSloganTags : card?.homeSloganTags),
    ...ratingOf(rating, reviewCount),
    reviewCount,
    reviewCountText: entry.reviewCountText || (reviewCount ? reviewCountTextOf(reviewCount) : ''),
    classLine: ownOrCard('classLine'),
    classMax: entry.classMaxCount,
    classAgeProfile: '',
    classType: '',
    operatingYears: operatingYearsRangeLabel(toText(entry.operatingYears), getAppLocale()),
    weekPrices: {},
    payable: toText(entry.priceText),
    teacherCount: null,
    materialCount: null,
    certTags: [],
    homeSlogan: ownOrCard('homeSlogan') || entry.subtitle,
    businessHours: '',
  }
}

export function fullInstitutionColumn(
  entry: CompareEntry,
  inst: InstitutionRecord,
  stats: ReviewStats,
): InstitutionColumn {
  const locale = getAppLocale()
  const card = buildHomeInstitutionCard(inst, 0, { locale })
  const head = headOf(entry)
  const reviewCount = atLeastZero(stats.count)
  const { classMinCount: min, classMaxCount: max } = normalizeClassSizeRange(inst)
  const classLine = locale === 'en' ? formatShowcaseClassSize(min, max, locale) : formatClassSizeFromCounts(min, max)
  const hours = inst.businessHoursSchedule ?? USUAL_BUSINESS_HOURS
  return {
    ...head,
    ...namesOfSchool(firstText(inst, 'nameZh', 'name') || entry.title, toText(inst.name)),
    type: 'institution',
    cover: card?.coverRef ?? (card?.cover || head.cover),
    region: formatRegionDisplay(inst.region ?? '', locale) || toText(card?.regionDisplay),
    intro: truncateCompareText(pickBilingualField(inst, 'intro', locale)),
    isRecommended: Boolean(inst.homeRecommended),
    tags: textsOf(inst.homeSloganTags),
    ...ratingOf(resolveDisplayRating(stats), reviewCount),
    reviewCount,
    reviewCountText: reviewCountTextOf(reviewCount),
    classLine: classLine || toText(card?.classLine),
    classMax: max,
    classAgeProfile: institutionAgeProfileSummary(inst),
    classType: toText(inst.classType),
    operatingYears: operatingYearsRangeLabel(inst.operatingYears ?? '', locale),
    ...pricesOf(inst, entry),
    teacherCount: toList(inst.teachers).length,
    materialCount: toList(inst.teachingMaterials).length,
    certTags: (inst.certTags ?? []).map(tag => certTagDisplayLabel(tag, locale)),
    homeSlogan: pickBilingualField(inst, 'homeSlogan', locale),
    businessHours: formatBusinessHoursText(hours, locale) || toText(inst.businessHours),
  }
}

/** By the rules of the school's page, so that both name the same sums. */
function pricesOf(inst: InstitutionRecord, { classKey, tuitionPeriod }: CompareEntry) {
  const classes = resolveEnrollmentClasses(inst).filter(({ isDemo }) => !isDemo)
  const featured = resolveShowcaseClassKeys(
    inst.homeShowcaseClassKeys,
    classes.map(({ key }) => key),
  )
  const chosen = classes.find(({ key }) => key === classKey)
  const shown = chosen ?? bookableClasses(classes, featured)[0] ?? classes[0]
  const { periodRows } = pickClassTuitionView(normalizeTuitionByClass(inst, getAppLocale()), shown?.key ?? '')
  const periods = filterPricedPeriodRows(periodRows).map(row => ({
    label: row.label,
    week: legacyWeekLabel(row.label),
    price: { text: formatTuitionWithExtraFees(row, inst), sum: addExtraFees(row, inst) },
  }))
  const [shortest] = periods
  const month = periods.find(({ label }) => parseMonthPeriodCount(label))
  return {
    weekPrices: {
      // A month may cost less than four weeks elsewhere. With a unit of its own it keeps others from being the cheapest.
      ...(month && { 四周: { ...month.price, text: '', unit: 'month' } }),
      ...Object.fromEntries(periods.flatMap(({ week, price }) => (week ? [[week, price]] : []))),
    },
    payable: tuitionPeriod
      ? toText(chosen && periods.find(({ label }) => label === tuitionPeriod)?.price.text)
      : joinBoth(shortest && tuitionPeriodName(shortest.label), shortest?.price.text),
  }
}

function snapshotHubColumn(entry: CompareEntry): HubColumn {
  return {
    ...headOf(entry),
    type: 'hub',
    title: recordDisplayTitle(entry),
    subtitle: recordDisplaySubtitle(entry),
    region: firstText(entry, 'regionDisplay', 'region', 'subtitle'),
    intro: truncateCompareText(entry.subtitle || entry.homeSlogan),
    isRecommended: entry.homeRecommended,
    tags: [],
    price: servicePriceOf(firstText(entry, 'priceLine', 'priceText')),
    kvRows: [],
  }
}

export function fullHubColumn(entry: CompareEntry, item: HubItem): HubColumn {
  const head = headOf(entry)
  const record = hubItemToContentRecord(item) ?? entry
  const { content, sub_category: sub, is_recommended: isRecommended } = item
  const locale = getAppLocale()
  const { regionOptions, homeSloganTagOptions } = getHubAppOptions(item.module)
  const sections = buildHubDetailSections(entry.sub || sub, item, locale)
  const tags = toList(item.tags).map(tag => resolveBilingualOptionLabel(tag, homeSloganTagOptions, locale))
  const firstFour = (list: unknown) => textsOf(list).slice(0, 4)
  return {
    ...head,
    type: 'hub',
    title: recordDisplayTitle({ title: toText(item.title) || entry.title, name: toText(item.title_en) }),
    subtitle: recordDisplaySubtitle(record),
    cover: record.cover || head.cover,
    region: resolveBilingualOptionLabel(item.region, regionOptions, locale) || firstText(content, 'address'),
    intro: truncateCompareText(firstText(content, 'intro') || toText(item.subtitle)),
    isRecommended,
    tags: [...textsOf(tags), ...firstFour(content?.highlights), ...firstFour(content?.features)].slice(0, 6),
    price: servicePriceOf(servicePriceText(item) || entry.priceLine),
    kvRows: sections.flatMap(section => (section.type === 'kv' ? section.rows : [])),
  }
}

function servicePriceOf(text: string): ColumnPrice {
  return { text: localizePriceText(text, getAppLocale()), ...readComparablePrice(text) }
}

function headOf(entry: CompareEntry) {
  return { key: keyOf(entry), record: entry, cover: entry.coverRef || entry.cover }
}

/** The name in the reader's language first, the other one under it. */
function namesOfSchool(chinese: string, english: string) {
  const title = recordDisplayTitle({ title: chinese, name: english })
  return { title, subtitle: [chinese, english].find(name => name !== title) ?? '' }
}

function truncateCompareText(text: string): string {
  return countCodePoints(text) > INTRO_LENGTH ? `${firstCodePoints(text, INTRO_LENGTH)}…` : text
}

function ratingOf(rating: number, reviewCount: number) {
  if (!rating || reviewCount === 0) return { rating: null, ratingText: t('home.newlyListed') }
  return { rating, ratingText: `${formatRatingNumber(rating)} · ${levelWordOf(rating)}` }
}

function levelWordOf(rating: number): string {
  if (getAppLocale() !== 'en') return ratingLevelWord(rating)
  return t(ENGLISH_LEVEL_WORDS[Math.ceil(roundRatingToHalf(rating)) - 1]!)
}

const reviewCountTextOf = (n: number) => t(n === 1 ? 'instDetail.oneReview' : 'instDetail.reviewsCount', { n })
const textsOf = (list: unknown) => toList(list).map(toText).filter(Boolean)
const joinBoth = (first = '', second = '') => (first && second ? `${first} ${second}` : '')
