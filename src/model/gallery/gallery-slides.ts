/** The pictures and videos of a gallery as pages show them. */
import { toList, toRecord } from '@/base/fields'
import { normalizeMediaValue } from '@/base/media-ref'
import { toFocusFields } from './focus-point'
import { MAX_GALLERY_IMAGES } from './gallery-slots'
import {
  customGalleryTagsFromLibrary,
  GALLERY_TAG_PRESETS,
  isAlbumGalleryTag,
  normalizeGalleryTagOrder,
  normalizeGalleryTagText,
} from './gallery-tags'
import { ALBUM_TAG, buildIntroVideoSlide, prependIntroVideoSlides, type GallerySlide } from './gallery-video'

/** Leads from a tag to its first picture. */
export interface GalleryTagDot {
  slideIndex: number
  tag: string
  isUntaggedGalleryImage?: true
}

/** The tag of the dot that leads to pictures without a tag. */
const UNTAGGED_DOT_TAG = '__gallery_untagged_image_dot__'

const MAX_HERO_IMAGES = 8

export function galleryImagesFromContent(record: unknown): GallerySlide[] {
  return readImages(record, 'images', ALBUM_TAG)
}

function galleryImagesFromThumbRefs(record: unknown): GallerySlide[] {
  return readImages(record, 'galleryThumbRefs', '')
}

function readImages(record: unknown, field: string, defaultTag: string): GallerySlide[] {
  const stored = toRecord(record)
  const focusList = toList(stored.galleryImageFocus)
  const labels = toList(stored.galleryLabels)
  return toList(stored[field])
    .slice(0, MAX_GALLERY_IMAGES)
    .flatMap((image, index) => {
      const url = normalizeMediaValue(image)
      const tag = normalizeGalleryTagText(labels[index]) || defaultTag
      return url ? [{ url, ...toFocusFields(focusList[index]), tag }] : []
    })
}

function imagesOf(record: unknown): GallerySlide[] {
  const images = galleryImagesFromContent(record)
  return images.length > 0 ? images : galleryImagesFromThumbRefs(record)
}

/** The album at the head of an institution's page, its video first. */
export function buildHeroGallerySlides(record: unknown): GallerySlide[] {
  const video = buildIntroVideoSlide(record, ALBUM_TAG)
  const images = imagesOf(record).filter(({ tag }) => !tag || isAlbumGalleryTag(tag))
  return [...(video ? [video] : []), ...images.slice(0, MAX_HERO_IMAGES)]
}

export function buildAllGallerySlides(record: unknown): GallerySlide[] {
  return prependIntroVideoSlides(imagesOf(record), record)
}

export function buildGalleryTagDots(
  slides: readonly GallerySlide[],
  library?: unknown,
  tagOrder?: unknown,
): GalleryTagDot[] {
  const firstImages = new Map<string, number>()
  toList(slides).forEach(({ url, tag, isIntroVideo }, slideIndex) => {
    const text = normalizeGalleryTagText(tag)
    if (!isIntroVideo && (text || url) && !firstImages.has(text)) firstImages.set(text, slideIndex)
  })
  const untagged = firstImages.get('')
  firstImages.delete('')
  const ordered = normalizeGalleryTagOrder([
    ...GALLERY_TAG_PRESETS,
    ...toList(tagOrder),
    ...customGalleryTagsFromLibrary(library),
    ...firstImages.keys(),
  ])
  const dots: GalleryTagDot[] = ordered
    .filter(tag => firstImages.has(tag))
    .map(tag => ({ slideIndex: firstImages.get(tag)!, tag }))
  if (untagged === undefined) return dots
  return [...dots, { slideIndex: untagged, tag: UNTAGGED_DOT_TAG, isUntaggedGalleryImage: true }]
}
