/** Items of the five sections: rooms, trips, trainers, services, ... */
import { firstPresent, firstText, toFlag, toList, toRecord, toText } from '@/base/fields'
import { mediaRefKey, normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { galleryImagesFromContent } from '../gallery/gallery-slides'
import { pickHomeCoverImages } from '../gallery/cover'
import type { GallerySlide } from '../gallery/gallery-video'
import { formatRegionDisplay } from '../institution/options'
import { buildRatingSummary, formatReviewCountText, type RatingSummary } from '../reviews/ratings'
import { pickByLocale } from '../text/bilingual'
import { normalizeSwimContent, readReviewFigures, type SwimContent } from './fitness-class'
import {
  buildSwimCardPriceFields,
  buildSwimPriceText,
  swimPriceSummaryText,
  type SwimCardPriceFields,
} from './fitness-class-texts'
import { buildHubChips, defaultHubContent, type HubContent } from './hub-content'
import { getHubSubMeta, type HubItemStatus, type HubSubMeta } from './hub-tables'

/**
 * An item as servers and editors hold it. Older records have its fields in camel case, so whoever reads one that this
 * run hasn't made goes through the functions below.
 */
export interface HubItem extends HubReview {
  /** Missing until it is saved. */
  id?: number
  /** Keys of its section and its kind. */
  module: string
  sub_category: string
  title: string
  title_en: string
  subtitle: string
  cover_image: MediaValue
  /** Further pictures. A fitness class has 48 places for them, "" for an empty one. */
  images: MediaValue[]
  /** The fields of its kind. */
  content: Partial<HubContent & SwimContent>
  price_text: string
  region: string
  tags: string[]
  is_recommended: boolean
  /** Orders the list; a text while it is edited. */
  sort_order: number | string
  status: HubItemStatus
}

/** What staff see of the item's way to the families. */
export interface HubReview {
  /** Changes to an item that was published before wait for a review beside it. */
  has_pending?: boolean
  pending_content?: Partial<HubItem>
  /** When staff who don't publish themselves last changed it. */
  submitted_at?: string
  /** Changes that were refused. They stay for whoever made them, until they are submitted again or dropped. */
  rejected_content?: Partial<HubItem>
  reject_reason?: string
  /** Of a fitness class: what its families have made of it. */
  review_figures?: { count: number; displayRating: number }
  /** Rises with every change of the item and of what waits beside it. */
  revision?: number
}

/** An item as list cards show it. */
export interface HubCardView extends HubItem, Partial<SwimCardFields> {
  sub: string
  meta: HubSubMeta
  theme: HubSubMeta['theme']
  displayTitle: string
  displaySubtitle: string
  regionDisplay: string
  priceText: string
  chips: string[]
  tagList: string[]
  isRecommended: boolean
  /** It is recommended, and among the first three of the list. */
  sortBadge: boolean
}

/** What only cards of fitness classes have. */
interface SwimCardFields
  extends
    SwimCardPriceFields,
    Pick<RatingSummary, 'ratingNum' | 'ratingDisplay' | 'recommendPct' | 'recommendLabel' | 'ratingIsNewListing'> {
  reviewCount: number
  reviewCountText: string
  swimAgeText: string
  swimHomeLines: string[]
  homeSloganTags: string[]
}

export function createBlankHubItem(module: string, sub: string): HubItem {
  return {
    module,
    sub_category: sub,
    title: '',
    title_en: '',
    subtitle: '',
    cover_image: '',
    images: [],
    content: defaultHubContent(sub),
    price_text: '',
    region: '',
    tags: [],
    is_recommended: false,
    sort_order: '0',
    status: 'draft',
  }
}

/** Tells whether two values mean the same picture. */
const pictureOf = (value: MediaValue) => mediaRefKey(value) || value

function readCover(item: unknown): MediaValue {
  const { cover_image, coverImage } = toRecord(item)
  return normalizeMediaValue(cover_image) ?? normalizeMediaValue(coverImage) ?? ''
}

function readPictures(item: unknown, sub: string): MediaValue[] {
  const cover = readCover(item)
  if (sub === 'swim') return pickHomeCoverImages(toRecord(toRecord(item).content).homeImages, [cover])
  const images = toList(toRecord(item).images)
    .map(normalizeMediaValue)
    .filter(image => image !== null)
  return cover ? [cover, ...images.filter(image => pictureOf(image) !== pictureOf(cover))] : images
}

/** The cover, then the further pictures, each once. */
export function buildHubGallery(item: HubItem): MediaValue[] {
  const pictures = [readCover(item), ...toList(item.images).map(normalizeMediaValue)].flatMap(each => each || [])
  return pictures.filter((each, at) => pictures.findIndex(other => pictureOf(other) === pictureOf(each)) === at)
}

/** `index` is the item's place in its list. */
export function buildHubCardView(item: HubItem, index = 0, locale: AppLocale = 'zh-Hans'): HubCardView {
  const { title, title_en, subtitle, region, tags, content } = toRecord(item)
  const sub = firstText(item, 'sub_category', 'subCategory')
  const meta = getHubSubMeta(sub)
  const chips = buildHubChips(sub, content)
  const tagList = toList(tags).map(toText).filter(Boolean)
  const isRecommended = toFlag(firstPresent(item, 'is_recommended', 'isRecommended')) === true
  const view = {
    ...item,
    sub,
    meta,
    theme: meta.theme,
    images: readPictures(item, sub),
    displayTitle: pickByLocale(toText(title), toText(title_en), sub === 'swim' ? locale : 'zh-Hans') || '未命名',
    displaySubtitle: toText(subtitle),
    regionDisplay: toText(region),
    priceText: firstText(item, 'price_text', 'priceText'),
    chips,
    tagList: tagList.length > 0 ? tagList : chips.slice(0, 3),
    isRecommended,
    sortBadge: isRecommended && index < 3,
  }
  return sub === 'swim' ? { ...view, ...swimCardFields(item, locale) } : view
}

function swimCardFields(item: HubItem, locale: AppLocale) {
  const { content, region } = toRecord(item)
  const { rating, reviewCount } = readReviewFigures(content)
  const summary = buildRatingSummary({ count: reviewCount, displayRating: rating }, { locale })
  const { ratingNum, ratingDisplay, recommendPct, recommendLabel, ratingIsNewListing } = summary
  const prices = buildSwimCardPriceFields(item, locale)
  return {
    displaySubtitle: '',
    regionDisplay: formatRegionDisplay(toText(region), locale),
    // Its prices have a row and a bar of their own.
    priceText: '',
    ratingNum,
    ratingDisplay,
    recommendPct,
    recommendLabel,
    ratingIsNewListing,
    reviewCount,
    reviewCountText: formatReviewCountText(reviewCount),
    swimAgeText: prices.swimAgeChip,
    swimHomeLines: [],
    homeSloganTags: prices.tagList,
    ...prices,
  }
}

/** The cover and the first picture of a fitness class are one; whichever is missing follows the other. */
export function applySwimItemCover(item: HubItem): HubItem {
  const content = normalizeSwimContent(toRecord(item).content)
  const homeImages = pickHomeCoverImages(content.homeImages, [readCover(item)])
  return {
    ...item,
    content: { ...content, homeImages },
    cover_image: homeImages[0] ?? '',
    price_text: firstText(item, 'price_text', 'priceText') || swimPriceSummaryText(content),
  }
}

/** The same for an item whose form has changed: the price text follows the prices. */
export function normalizeSwimItemForm(item: HubItem): HubItem {
  const applied = applySwimItemCover(item)
  return { ...applied, price_text: buildSwimPriceText(applied.content) || applied.price_text }
}

/** The pictures of the item, else those of its card. */
export function buildSwimGallerySlides(item: HubItem): GallerySlide[] {
  const { images, content } = toRecord(item)
  const { homeImages, galleryImageFocus, galleryLabels } = toRecord(content)
  const hasPictures = (list: unknown) => toList(list).some(image => normalizeMediaValue(image))
  const pictures = [images, homeImages, [readCover(item)]].find(hasPictures)
  return galleryImagesFromContent({ images: pictures, galleryImageFocus, galleryLabels })
}
