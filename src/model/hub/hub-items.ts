/** Items of the five sections: rooms, trips, trainers, services, ... */
import { mediaRefKey, normalizeMediaValue, parseMediaRef, type MediaRef, type MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { galleryImagesFromContent } from '../gallery/gallery-slides'
import { pickHomeCoverImages, readPictureList } from '../gallery/cover'
import type { GallerySlide } from '../gallery/gallery-video'
import { readGalleryFields } from '../gallery/read-gallery'
import { formatRegionDisplay } from '../institution/options'
import { buildRatingSummary, formatReviewCountText, type RatingSummary } from '../reviews/ratings'
import { pickByLocale } from '../text/bilingual'
import { normalizeSwimContent, readReviewFigures } from './sports-class'
import {
  buildSwimCardPriceFields,
  buildSwimPriceText,
  swimPriceSummaryText,
  type SwimCardPriceFields,
} from './sports-class-texts'
import { buildHubChips, defaultHubContent, type HubItemContent } from './hub-content'
import { getHubSubMeta, SPORTS_CLASS, type HubItemStatus, type HubSubMeta } from './hub-tables'

/**
 * An item as servers and editors hold it. One that this run hasn't made comes in by `readHubItem`.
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
  content: HubItemContent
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

const readCover = (item: HubItem) => normalizeMediaValue(item.cover_image) ?? ''

function readPictures(item: HubItem): MediaValue[] {
  const cover = readCover(item)
  if (item.sub_category === SPORTS_CLASS) {
    return pickHomeCoverImages(readPictureList(item.content.homeImages), [cover])
  }
  const images = readPictureList(item.images)
  return cover ? [cover, ...images.filter(image => pictureOf(image) !== pictureOf(cover))] : images
}

/** The cover, then the further pictures, each once. */
export function buildHubGallery(item: HubItem): MediaValue[] {
  const pictures = [readCover(item), ...item.images.map(normalizeMediaValue)].flatMap(each => each || [])
  return pictures.filter((each, at) => pictures.findIndex(other => pictureOf(other) === pictureOf(each)) === at)
}

/** The cover as it will be once the changes that wait are approved. */
export function resolveHubItemCoverRef(
  item: HubItem,
  { preferPending = Boolean(item.has_pending) }: { preferPending?: boolean } = {},
): MediaRef | null {
  const version = (preferPending && item.pending_content) || item
  const covers = [version.content?.homeImages?.[0], version.cover_image, item.cover_image]
  return [...covers, (version.images ?? item.images)[0]].map(parseMediaRef).find(Boolean) ?? null
}

/** `index` is the item's place in its list. */
export function buildHubCardView(item: HubItem, index: number, locale: AppLocale): HubCardView {
  const { sub_category: sub, title, title_en, tags, is_recommended: isRecommended } = item
  const meta = getHubSubMeta(sub)
  const chips = buildHubChips(sub, item.content)
  const view = {
    ...item,
    sub,
    meta,
    theme: meta.theme,
    images: readPictures(item),
    displayTitle: pickByLocale(title, title_en, sub === SPORTS_CLASS ? locale : 'zh-Hans') || '未命名',
    displaySubtitle: item.subtitle,
    regionDisplay: item.region,
    priceText: item.price_text,
    chips,
    tagList: tags.length > 0 ? tags : chips.slice(0, 3),
    isRecommended,
    sortBadge: isRecommended && index < 3,
  }
  return sub === SPORTS_CLASS ? { ...view, ...swimCardFields(item, locale) } : view
}

function swimCardFields(item: HubItem, locale: AppLocale) {
  const { rating, reviewCount } = readReviewFigures(item.content)
  const summary = buildRatingSummary({ count: reviewCount, displayRating: rating }, { locale })
  const { ratingNum, ratingDisplay, recommendPct, recommendLabel, ratingIsNewListing } = summary
  const prices = buildSwimCardPriceFields(item, locale)
  return {
    displaySubtitle: '',
    regionDisplay: formatRegionDisplay(item.region, locale),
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
  const content = normalizeSwimContent(item.content)
  const homeImages = pickHomeCoverImages(content.homeImages, [readCover(item)])
  return {
    ...item,
    content: { ...content, homeImages },
    cover_image: homeImages[0] ?? '',
    price_text: item.price_text || swimPriceSummaryText(content),
  }
}

/** The same for an item whose form has changed: the price text follows the prices. */
export function normalizeSwimItemForm(item: HubItem): HubItem {
  const applied = applySwimItemCover(item)
  return { ...applied, price_text: buildSwimPriceText(applied.content, 'zh-Hans') || applied.price_text }
}

/** The pictures of the item, else those of its card. */
export function buildSwimGallerySlides(item: HubItem): GallerySlide[] {
  const { images, content } = item
  const { homeImages, galleryImageFocus, galleryLabels } = content
  const hasPictures = (list?: readonly MediaValue[]) => list?.some(image => normalizeMediaValue(image))
  const pictures = [images, homeImages, [readCover(item)]].find(hasPictures)
  return galleryImagesFromContent(readGalleryFields({ images: pictures, galleryImageFocus, galleryLabels }))
}
