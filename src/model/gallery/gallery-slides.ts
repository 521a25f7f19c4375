/** The pictures and videos of a gallery as pages show them. */
import type { MediaValue } from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'
import { toFocusFields } from './focus-point'
import { MAX_GALLERY_IMAGES } from './gallery-slots'
import { GALLERY_TAG_PRESETS, isAlbumGalleryTag, normalizeGalleryTagOrder, type CustomGalleryTag } from './gallery-tags'
import { ALBUM_TAG, buildIntroVideoSlide, prependIntroVideoSlides, type GallerySlide } from './gallery-video'

/** Leads from a tag to its first picture. */
export interface GalleryTagDot {
  /**
   * Index into the slides as given to `buildGalleryTagDots`. Video slides ahead of the pictures
   * count too, so it only fits that same list.
   */
  slideIndex: number
  tag: string
  isUntaggedGalleryImage?: true
}

/** The tag of the dot that leads to pictures without a tag. */
const UNTAGGED_DOT_TAG = '__gallery_untagged_image_dot__'

/**
 * Limits pictures only; the album's video comes on top, so the head can have nine slides.
 */
const MAX_HERO_IMAGES = 8

type Pictures = Pick<InstitutionRecord, 'images' | 'galleryThumbRefs' | 'galleryImageFocus' | 'galleryLabels'>
type Gallery = Pictures & Pick<InstitutionRecord, 'galleryTagVideos'>

export function galleryImagesFromContent(record: Pictures): GallerySlide[] {
  return slidesOf(record.images, record, ALBUM_TAG)
}

function galleryImagesFromThumbRefs(record: Pictures): GallerySlide[] {
  return slidesOf(record.galleryThumbRefs, record, '')
}

/**
 * Focus and label belong to a picture by place, so both are looked up by index before the gaps go.
 * With `['a', '', 'c']`, `c` becomes the second slide but still takes focus and label 2. Filtering
 * the empty places first would give it those of place 1.
 */
function slidesOf(
  pictures: readonly MediaValue[] = [],
  { galleryImageFocus = [], galleryLabels = [] }: Pictures,
  defaultTag: string,
): GallerySlide[] {
  return pictures.slice(0, MAX_GALLERY_IMAGES).flatMap((url, index) => {
    return url ? [{ url, ...toFocusFields(galleryImageFocus[index]), tag: galleryLabels[index] || defaultTag }] : []
  })
}

/**
 * Thumbs stand in only when no place of `images` is filled; the two lists are never mixed.
 */
function imagesOf(record: Pictures): GallerySlide[] {
  const images = galleryImagesFromContent(record)
  return images.length > 0 ? images : galleryImagesFromThumbRefs(record)
}

/** The album at the head of an institution's page, its video first. */
export function buildHeroGallerySlides(record: Gallery): GallerySlide[] {
  const video = buildIntroVideoSlide(record)
  // Pictures from `images` have at least the album tag here; an empty tag comes from the thumbs,
  // which would otherwise all be dropped.
  const images = imagesOf(record).filter(({ tag }) => !tag || isAlbumGalleryTag(tag))
  return [...(video ? [video] : []), ...images.slice(0, MAX_HERO_IMAGES)]
}

export function buildAllGallerySlides(record: Gallery): GallerySlide[] {
  return prependIntroVideoSlides(imagesOf(record), record)
}

export function buildGalleryTagDots(
  slides: readonly GallerySlide[],
  library: readonly CustomGalleryTag[] = [],
  tagOrder: readonly string[] = [],
): GalleryTagDot[] {
  const firstImages = new Map<string, number>()
  slides.forEach(({ url, tag, isIntroVideo }, slideIndex) => {
    // Videos are skipped but still use up an index. For a 教室 video followed by pictures tagged 相册,
    // 教室 and none, the map holds 相册 → 1, 教室 → 2 and '' → 3.
    if (!isIntroVideo && (tag || url) && !firstImages.has(tag)) firstImages.set(tag, slideIndex)
  })
  const untagged = firstImages.get('')
  firstImages.delete('')
  // The first mention of a tag decides its position: presets, then the stored order, then the
  // library, then whatever only pictures carry. Tags without a picture drop out below.
  const ordered = normalizeGalleryTagOrder([...GALLERY_TAG_PRESETS, ...tagOrder, ...library, ...firstImages.keys()])
  const dots: GalleryTagDot[] = ordered
    .filter(tag => firstImages.has(tag))
    .map(tag => ({ slideIndex: firstImages.get(tag)!, tag }))
  if (untagged === undefined) return dots
  return [...dots, { slideIndex: untagged, tag: UNTAGGED_DOT_TAG, isUntaggedGalleryImage: true }]
}
