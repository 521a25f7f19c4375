/** What a school's page shows of its gallery. */
import type { MediaRef, MediaValue } from '@/base/media-ref'
import { excludeIntroVideoItems } from '@/media/cache/prefetch'
import { buildAllGallerySlides, buildGalleryTagDots, buildHeroGallerySlides } from '@/model/gallery/gallery-slides'
import { GALLERY_TAG_PRESETS } from '@/model/gallery/gallery-tags'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { ALBUM_TAG, pickGalleryVideoPoster, resolveGalleryVideoPlayRef } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'

export interface GalleryViewerVideoItem {
  tag: string
  poster: MediaValue | null
  /** Null while the server still converts it. */
  videoRef: MediaRef | null
}

/** A tag, "" for what has none, or null for everything. */
export type TagFilter = string | null

export type Gallery = ReturnType<typeof readGallery>

export function readGallery(record: InstitutionRecord) {
  const { galleryTagVideos: tagVideos = {} } = record
  const albumVideo = tagVideos[ALBUM_TAG]
  const introRef = resolveGalleryVideoPlayRef(albumVideo)
  // A row of a list says that there is a video, and leaves it out.
  const hasIntroVideo = introRef !== null || record.hasGalleryIntroVideo === true
  const isIntroConverting = albumVideo?.status === 'processing' || albumVideo?.status === 'uploading'
  const { coverRef, rawImg } = resolveInstitutionCover(record)
  const intro: GalleryViewerVideoItem = {
    tag: ALBUM_TAG,
    poster: pickGalleryVideoPoster(albumVideo, record) ?? coverRef ?? (rawImg || null),
    videoRef: introRef,
  }
  const videos = Object.entries(hasIntroVideo ? tagVideos : {})
    .filter(([, { status }]) => status !== 'failed')
    .map(([tag, video]): GalleryViewerVideoItem => {
      if (tag === ALBUM_TAG) return intro
      const poster = pickGalleryVideoPoster(video, record)
      return { tag, poster, videoRef: resolveGalleryVideoPlayRef(video) }
    })
  // A school that has none of its album still has one to begin with.
  const first = introRef || isIntroConverting ? intro : (videos.find(({ videoRef }) => videoRef) ?? intro)
  return {
    cover: coverRef ?? rawImg,
    intro: hasIntroVideo ? first : null,
    isIntroConverting,
    readRegion: albumVideo?.writeRegion ?? 'cn',
    videos,
    heroPhotos: excludeIntroVideoItems(buildHeroGallerySlides(record)),
    photos: excludeIntroVideoItems(buildAllGallerySlides(record)),
  }
}

/** Everything, the four tags that every school has, then its own in their order. */
export function galleryTagFilters({ photos, videos }: Gallery, record: InstitutionRecord): TagFilter[] {
  const dots = buildGalleryTagDots(photos, record.galleryTagLibrary, record.galleryTagOrder)
  return [
    ...new Set([
      null,
      ...GALLERY_TAG_PRESETS.map(({ label }) => label),
      ...dots.map(({ tag, isUntaggedGalleryImage }) => (isUntaggedGalleryImage ? '' : tag)),
      ...videos.map(({ tag }) => tag).filter(Boolean),
    ]),
  ]
}

export function withTag<Item extends { tag: string }>(items: readonly Item[], filter: TagFilter): Item[] {
  return items.filter(({ tag }) => filter === null || tag === filter)
}
