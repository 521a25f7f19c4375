/** An institution as every card shows it, built of its record or of what favourites, history and chats have kept. */
import {
  firstText,
  isRecord,
  scalarTextOrEmpty,
  toList,
  toNumber,
  toRecord,
  toText,
  type LooseRecord,
} from '@/base/fields'
import { coerceMediaValueOrEmpty, parseMediaRef, type MediaRef, type MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { applyTuitionDiscountView, filterPricedPeriodRows } from '../../classes/class-prices'
import {
  localizeClassSizeLabel,
  localizeClassSizeText,
  normalizeClassSizeRange,
  type ClassSizeRange,
} from '../../classes/class-size'
import { readClassRow, type ClassRow } from '../../classes/class-list'
import { buildHomeShowcaseClasses, type ShowcaseClass } from '../../classes/showcase-classes'
import {
  buildFocusBackgroundStyle,
  formatFocusPosition,
  normalizeFocusPoint,
  type FocusPoint,
} from '../../gallery/focus-point'
import { resolveInstitutionCover } from '../../gallery/cover'
import { readCardPictures } from '../../gallery/card-pictures'
import { buildRatingSummary, formatReviewCountText, type RatingSummary } from '../../reviews/ratings'
import { pickBilingualField } from '../../text/bilingual'
import { localizeTuitionLabelAmount, resolveTuitionHeadline, type TuitionHeadline } from '../../tuition/tuition-fees'
import { legacyWeekLabel, localizeTuitionPeriodLabel } from '../../tuition/tuition-periods'
import { buildTuitionDisplayRows, resolveWeekPriceTable } from '../../tuition/tuition-table'
import {
  firstPresentValue,
  hasGalleryIntroVideo,
  institutionDisplayName,
  parseNumberFromText,
  resolveCardRating,
  stripIntroVideoTags,
} from './card-readers'
import type { InstitutionRecord } from '../institution'
import { operatingYearsBadgeParts, writeOperatingYearsBadge, type OperatingYearsBadge } from '../operating-years'
import { bilingualOptionKey, resolveRegionNames, type BilingualOption, type RegionNames } from '../options'

type Style = Record<string, string>
type CardRating = Pick<
  RatingSummary,
  'ratingDisplay' | 'ratingNum' | 'ratingIsNewListing' | 'recommendPct' | 'recommendLabel'
>

/** Chat messages, favourites and history carry cards, so these names are part of what is stored and sent. */
export interface InstitutionCard extends ClassSizeRange, RegionNames, TuitionHeadline, CardRating {
  id: number
  nameZh: string
  name: string
  displayName: string
  /** The reference of the cover, else its address, else a picture that stands in. */
  cover: MediaValue
  coverRef: MediaRef | null
  /** For a cover that is an address and thus a background; else null. */
  homeCoverStyle: Style | null
  /** For a cover that is a reference and thus an image; else null. */
  homeCoverImageStyle: Style | null
  /** Where a cropped cover holds on: "top left", "aspectFill" in the middle. */
  homeCoverImageMode: string
  reviewCount: number
  reviewCountText: string
  /** "6-10人班" */
  classLine: string
  homeSlogan: string
  homeSloganTags: string[]
  homeRecommended: boolean
  homeShowcaseClasses: ShowcaseClass[]
  hasGalleryIntroVideo: boolean
  /** Whether the institution answers chats itself. */
  institutionCsEnabled: boolean
  operatingYearsNameParts: OperatingYearsBadge | null
}

interface CardOptions {
  locale: AppLocale
  /** The region options to go by. */
  customOptions?: readonly BilingualOption[]
  /** The day whose discounts count. */
  now?: Date | number
}

/** For institutions without a cover, one for each remainder of their id. */
const PLACEHOLDER_COVER_IMAGES = ['circle-time', 'library', 'one-to-one', 'art'].map(name => `/covers/${name}.svg`)

function placeholderCover(id: unknown, index: number): string {
  const position = Math.floor(Math.abs(toNumber(id) || index))
  return PLACEHOLDER_COVER_IMAGES[position % PLACEHOLDER_COVER_IMAGES.length]!
}

function imageModeForFocus({ x, y }: FocusPoint): string {
  const vertical = y < 34 ? 'top' : y > 66 ? 'bottom' : ''
  const horizontal = x < 34 ? 'left' : x > 66 ? 'right' : ''
  return [vertical, horizontal].filter(Boolean).join(' ') || 'aspectFill'
}

type CoverFields = Pick<
  InstitutionCard,
  'cover' | 'coverRef' | 'homeCoverStyle' | 'homeCoverImageStyle' | 'homeCoverImageMode'
>

function buildCover(gallery: InstitutionRecord, id: unknown, index: number): CoverFields {
  const { homeCoverFocus: focus = normalizeFocusPoint(null) } = gallery
  const { coverRef, rawImg } = resolveInstitutionCover(gallery)
  return {
    cover: coverRef ?? (rawImg || placeholderCover(id, index)),
    coverRef,
    homeCoverStyle: rawImg ? buildFocusBackgroundStyle(rawImg, focus.x, focus.y) : null,
    homeCoverImageStyle: coverRef && coverImageStyle(formatFocusPosition(focus.x, focus.y)),
    homeCoverImageMode: coverRef ? imageModeForFocus(focus) : 'aspectFill',
  }
}

function coverImageStyle(objectPosition: string): Style {
  return { width: '100%', height: '100%', display: 'block', objectPosition }
}

function countReviews(record: LooseRecord): number {
  const { reviewCount, reviewsCount, commentCount, commentsCount, reviews } = record
  const count = parseNumberFromText(firstPresentValue(reviewCount, reviewsCount, commentCount, commentsCount))
  return Math.floor(count ?? toList(reviews).length)
}

/** Kept cards have no rating but its text. */
function summarizeRating(record: LooseRecord, count: number, locale: AppLocale): CardRating {
  const { ratedCount, goodCount, recommendPct: given } = record
  const displayRating = resolveCardRating(record) ?? record.ratingNum
  const { ratingDisplay, ratingNum, ratingIsNewListing, recommendPct, recommendLabel } = buildRatingSummary(
    { count, ratedCount, goodCount, recommendPct: given, displayRating },
    { locale },
  )
  return { ratingDisplay, ratingNum, ratingIsNewListing, recommendPct, recommendLabel }
}

/** Nothing is offered, so nothing has a price. */
function hidesAllClasses({ enrollmentConfig }: ClassRow): boolean {
  const classes = Object.values(enrollmentConfig.classes)
  return classes.length > 0 && classes.every(each => !each.showClass)
}

/** The price of the first class shown, else that of the shortest stay. */
function buildHeadline(
  row: ClassRow,
  [showcase]: readonly ShowcaseClass[],
  locale: AppLocale,
  now: Date | number,
): TuitionHeadline {
  const [period] = showcase?.tuitionPeriods ?? []
  if (period) return { tuitionLabel: period.label, tuitionAmount: period.price }
  if (hidesAllClasses(row)) return { tuitionLabel: '', tuitionAmount: '' }
  const { tuitionCurrency: currency = 'RM', tuition = '' } = row
  const tuitionTable = resolveWeekPriceTable(row)
  const view = applyTuitionDiscountView(buildTuitionDisplayRows({ tuitionTable }, currency), row, '', locale, now)
  const [first] = filterPricedPeriodRows(view.periodRows)
  if (!first) return resolveTuitionHeadline(tuitionTable, tuition, currency, locale)
  const week = legacyWeekLabel(first.label) ?? ''
  return { tuitionLabel: localizeTuitionPeriodLabel(week, locale), tuitionAmount: first.price }
}

/**
 * `index`, the place in its list, chooses the picture for an institution without cover and id. The rows of the home list
 * come as they are stored, since a card needs so little of them: it reads that itself.
 */
export function buildHomeInstitutionCard(
  record: InstitutionRecord | null | undefined,
  index: number,
  options: CardOptions,
): InstitutionCard | null {
  return record ? buildCard(toRecord(record), index, options) : null
}

function buildCard(
  record: LooseRecord,
  index: number,
  { locale, customOptions, now = new Date() }: CardOptions,
): InstitutionCard {
  const gallery = readCardPictures(record)
  const reviewCount = countReviews(record)
  const sizes = normalizeClassSizeRange(record)
  const row = readClassRow(record)
  const homeShowcaseClasses = buildHomeShowcaseClasses(row, locale, now)
  const tags = stripIntroVideoTags(toList(record.homeSloganTags).map(bilingualOptionKey))
  // Spreads come last: a record that begins with one takes many times longer to build.
  return {
    reviewCount,
    reviewCountText: formatReviewCountText(reviewCount),
    classLine: localizeClassSizeLabel(sizes.classMinCount, sizes.classMaxCount, locale),
    homeSlogan: pickBilingualField(record, 'homeSlogan', locale),
    homeSloganTags: tags,
    homeRecommended: record.homeRecommended === true,
    homeShowcaseClasses,
    operatingYearsNameParts: operatingYearsBadgeParts(toText(record.operatingYears), locale),
    ...readNames(record),
    ...readFlags(record, gallery),
    ...buildCover(gallery, record.id, index),
    ...resolveRegionNames(scalarTextOrEmpty(record.region), locale, customOptions),
    ...summarizeRating(record, reviewCount, locale),
    ...sizes,
    ...buildHeadline(row, homeShowcaseClasses, locale, now),
  }
}

function readNames(record: LooseRecord): Pick<InstitutionCard, 'id' | 'name' | 'nameZh' | 'displayName'> {
  const names = { nameZh: toText(record.nameZh), name: toText(record.name) }
  return {
    id: toNumber(record.id) ?? 0,
    ...names,
    displayName: institutionDisplayName(names),
  }
}

function readFlags(
  record: LooseRecord,
  gallery: InstitutionRecord,
): Pick<InstitutionCard, 'hasGalleryIntroVideo' | 'institutionCsEnabled'> {
  return {
    hasGalleryIntroVideo: hasGalleryIntroVideo(gallery),
    institutionCsEnabled: record.institutionCsEnabled === true,
  }
}

const CARD_FIELDS = 'nameZh ratingDisplay regionDisplay region regionKey classLine tuitionAmount'.split(' ')

/** The card of an institution that favourites, history or a chat have kept, in the person's present language. */
export function buildInstitutionCardFromRecord(
  record: unknown,
  index: number,
  options: CardOptions,
): InstitutionCard | null {
  if (!isRecord(record) || record.type !== 'institution') return null
  const card = toRecord(record.card)
  const regionKey = firstText(record, 'regionKey', 'region') || firstText(card, 'regionKey')
  const stored: LooseRecord = toText(card.nameZh) ? { ...record, ...card, regionKey } : record
  if (CARD_FIELDS.some(name => stored[name])) return restoreCard(stored, options)
  const { id, name, title: nameZh, cover, priceLine: tuition } = stored
  const built = buildCard({ id, name, nameZh, homeImages: [cover], tuition }, index, options)
  // An institution without a region counts as one of the first, but here it is merely not known.
  return { ...built, regionKey: '', regionDisplay: '' }
}

function restoreCard(record: LooseRecord, { locale, customOptions }: CardOptions): InstitutionCard {
  const region = firstText(record, 'regionKey', 'region', 'regionDisplay')
  const reviewCount = toNumber(record.reviewCount) ?? 0
  const { classMinCount, classMaxCount, homeCoverStyle, homeCoverImageStyle } = record
  const cover = coerceMediaValueOrEmpty(record.coverRef) || coerceMediaValueOrEmpty(record.cover)
  const years = firstText(record.operatingYearsNameParts, 'num')
  return {
    cover,
    coverRef: parseMediaRef(record.coverRef),
    // The stored style may come from somebody else, so only its position is used.
    homeCoverStyle: isRecord(homeCoverStyle)
      ? { ...buildFocusBackgroundStyle(cover), backgroundPosition: toText(homeCoverStyle.backgroundPosition) }
      : null,
    homeCoverImageStyle: isRecord(homeCoverImageStyle)
      ? coverImageStyle(toText(homeCoverImageStyle.objectPosition))
      : null,
    homeCoverImageMode: toText(record.homeCoverImageMode),
    reviewCount,
    reviewCountText: (locale === 'zh-Hans' && toText(record.reviewCountText)) || formatReviewCountText(reviewCount),
    classMinCount: toNumber(classMinCount),
    classMaxCount: toNumber(classMaxCount),
    classLine: localizeClassSizeText(
      toText(record.classLine),
      toNumber(classMinCount),
      toNumber(classMaxCount),
      locale,
    ),
    homeSlogan: pickBilingualField(record, 'homeSlogan', locale) || toText(record.subtitle),
    homeSloganTags: stripIntroVideoTags(toList(record.homeSloganTags).map(bilingualOptionKey)),
    homeRecommended: Boolean(record.homeRecommended),
    homeShowcaseClasses: toList(record.homeShowcaseClasses).filter(isShowcaseClass),
    operatingYearsNameParts: years
      ? writeOperatingYearsBadge(years, locale)
      : operatingYearsBadgeParts(toText(record.operatingYears), locale),
    ...readNames({ ...record, name: firstText(record, 'name', 'title') }),
    ...readFlags(record, readCardPictures(record)),
    ...(region ? resolveRegionNames(region, locale, customOptions) : { regionKey: '', regionDisplay: '' }),
    ...summarizeRating(record, reviewCount, locale),
    ...localizeTuitionLabelAmount(toText(record.tuitionLabel), toText(record.tuitionAmount), locale),
  }
}

function isShowcaseClass(value: unknown): value is ShowcaseClass {
  const { tuitionPeriods } = toRecord(value)
  return Array.isArray(tuitionPeriods) && tuitionPeriods.every(period => typeof toRecord(period).price === 'string')
}
