/** Videos of an institution's gallery, one for each tag. */
import { scalarTextOrEmpty, toList, toNumber, toRecord, toText } from '@/base/fields'
import { mediaKeyFromUrl, normalizeMediaKey, parseMediaRef, type MediaRef, type MediaValue } from '@/base/media-ref'
import { firstHomeImageValue, resolveInstitutionCover } from './cover'

const VIDEO_STATUSES = ['uploading', 'processing', 'ready', 'failed', 'cleared'] as const

export interface GalleryVideo {
  /** "cleared" says that there is none, whatever an older field holds. */
  status: (typeof VIDEO_STATUSES)[number]
  /** The server's name of the uploaded file, without extension. */
  fileBase?: string
  /** The bucket that the video was written to. */
  writeRegion: 'cn' | 'intl'
  /** Chosen by the editor. */
  posterRefCustom: MediaRef | null
  /** Taken out of the video by the server. */
  posterRefAuto: MediaRef | null
  videoRef720: MediaRef | null
  durationSec?: number
  failReason?: string
  uploadedAt?: number
  tag?: string
  /** In the editor: it goes when the form is saved. */
  pendingDelete?: true
  /** In the editor: a new video has taken the place of one that is to go. */
  _galleryReplaced?: true
  /** In the editor: what comes back when the removal is undone. */
  restoreBackup?: GalleryVideo
}

/** A picture of the gallery, or the still picture of a video. */
export interface GallerySlide {
  url: MediaValue
  focusX: number
  focusY: number
  focusScale: number
  tag: string
  isIntroVideo?: boolean
  introVideoReady?: boolean
  introVideoProcessing?: boolean
}

/** The tag of all gallery media that have no other. */
export const ALBUM_TAG = '相册'
const OLD_ALBUM_TAG = '机构'

export const MAX_GALLERY_VIDEO_BYTES = 500 * 1_048_576
export const MAX_GALLERY_VIDEO_SECONDS = 300

/** The tag's text as stored. How tags themselves are read: gallery-tags.ts. */
export function normalizeGalleryTag(value: unknown): string {
  const tag = scalarTextOrEmpty(value)
  return tag === OLD_ALBUM_TAG ? ALBUM_TAG : tag
}

function normalizeVideoMediaRef(value: unknown): MediaRef | null {
  const ref = parseMediaRef(value)
  if (ref) return ref
  const key = normalizeMediaKey(mediaKeyFromUrl(scalarTextOrEmpty(value)))
  return key ? { key, updatedAt: 0 } : null
}

export function normalizeGalleryVideo(value: unknown): GalleryVideo | null {
  const stored = toRecord(value)
  const status = VIDEO_STATUSES.find(name => name === toText(stored.status).toLowerCase())
  if (!status) return null
  const fileBase = toText(stored.fileBase)
  const failReason = toText(stored.failReason)
  const durationSec = toNumber(stored.durationSec)
  const uploadedAt = toNumber(stored.uploadedAt)
  const tag = normalizeGalleryTag(stored.tag)
  const restoreBackup = normalizeGalleryVideo(stored.restoreBackup)
  const video: GalleryVideo = {
    status,
    ...(fileBase && { fileBase }),
    // "vessa" is what the overseas bucket was called at first.
    writeRegion: ['intl', 'vessa'].includes(toText(stored.writeRegion).toLowerCase()) ? 'intl' : 'cn',
    posterRefCustom: normalizeVideoMediaRef(stored.posterRefCustom),
    posterRefAuto: normalizeVideoMediaRef(stored.posterRefAuto),
    videoRef720: normalizeVideoMediaRef(stored.videoRef720),
    ...(durationSec !== null && { durationSec: Math.max(0, Math.trunc(durationSec)) }),
    ...(failReason && { failReason }),
    ...(uploadedAt && { uploadedAt }),
    ...(tag && { tag }),
    ...(stored.pendingDelete ? { pendingDelete: true } : {}),
    ...(stored._galleryReplaced ? { _galleryReplaced: true } : {}),
    ...(restoreBackup && { restoreBackup }),
  }
  return hasFile(video) || status === 'cleared' || video.pendingDelete ? video : null
}

function hasFile(video: GalleryVideo): boolean {
  return Boolean(video.fileBase || video.videoRef720)
}

/** Whether a raw state stands for a video that is there or on its way, one without a file yet included. */
export function isLiveGalleryVideo(raw: unknown): boolean {
  const stored = toRecord(raw)
  const status = toText(stored.status).toLowerCase()
  if (!status || status === 'cleared' || status === 'failed') return false
  const isUnderWay = status === 'processing' || status === 'uploading'
  return isUnderWay || Boolean(toText(stored.fileBase) || normalizeVideoMediaRef(stored.videoRef720))
}

export function hasActiveGalleryVideo(value: unknown): boolean {
  const video = normalizeGalleryVideo(value)
  return video !== null && video.status !== 'cleared' && video.status !== 'failed'
}

export function hasGalleryVideoContent(value: unknown): boolean {
  const video = normalizeGalleryVideo(value)
  return video !== null && video.status !== 'cleared' && hasFile(video)
}

export function isGalleryVideoPendingDelete(value: unknown): boolean {
  const video = normalizeGalleryVideo(value)
  return Boolean(video?.pendingDelete && video.restoreBackup)
}

export function galleryVideoHasReplacement(value: unknown): boolean {
  const video = normalizeGalleryVideo(value)
  const backup = video?.restoreBackup
  if (!video?.pendingDelete || !backup) return false
  return Boolean(video._galleryReplaced) || backup.fileBase !== video.fileBase || backup.status !== video.status
}

/** What the player plays. A file known by its name alone may have been replaced at any time, so it is always new. */
export function resolveGalleryVideoPlayRef(value: unknown, now = Date.now()): MediaRef | null {
  const video = normalizeGalleryVideo(value)
  if (video?.status !== 'ready') return null
  if (video.videoRef720) return video.videoRef720
  return video.fileBase ? { key: `staging/mp4/720p/${video.fileBase}.mp4`, updatedAt: now } : null
}

/** The video of each tag. One without a tag belongs to the album unless that has its own. */
export function normalizeGalleryTagVideos(map: unknown): Record<string, GalleryVideo> {
  const videos: Record<string, GalleryVideo> = {}
  for (const [name, state] of Object.entries(toRecord(map))) {
    const video = normalizeGalleryVideo(state)
    const tag = normalizeGalleryTag(name) || ALBUM_TAG
    const isTaken = tag !== name.trim() && tag in videos
    if (video && video.status !== 'cleared' && !isTaken) videos[tag] = { ...video, tag }
  }
  return videos
}

/** The video of each tag, the single video of older records included. */
export function resolveGalleryTagVideos(record: unknown): Record<string, GalleryVideo> {
  const { galleryTagVideos, galleryIntroVideo } = toRecord(record)
  const videos = normalizeGalleryTagVideos(galleryTagVideos)
  const single = normalizeGalleryVideo(galleryIntroVideo)
  if (!single || single.status === 'cleared') return videos
  const tag = single.tag ?? ALBUM_TAG
  const wasCleared = Object.entries(toRecord(galleryTagVideos)).some(
    ([name, state]) => normalizeGalleryTag(name) === tag && normalizeGalleryVideo(state)?.status === 'cleared',
  )
  const isKnown = single.fileBase && Object.values(videos).some(video => video.fileBase === single.fileBase)
  return wasCleared || isKnown ? videos : { ...videos, [tag]: { ...single, tag } }
}

export function pickGalleryTagVideo(record: unknown, tag?: unknown): GalleryVideo | null {
  return resolveGalleryTagVideos(record)[normalizeGalleryTag(tag) || ALBUM_TAG] ?? null
}

/** The still picture of a video. Pictures of the record stand in only while the video has no file. */
export function pickGalleryVideoPoster(
  video: unknown,
  record: unknown,
  { allowHomeCover = true }: { allowHomeCover?: boolean } = {},
): MediaValue | null {
  const state = normalizeGalleryVideo(video)
  if (!state || state.status === 'cleared') return null
  if (state.posterRefCustom) return state.posterRefCustom
  if (!allowHomeCover || hasFile(state)) return state.posterRefAuto
  const { coverRef, rawImg } = resolveInstitutionCover(record)
  return firstHomeImageValue(record) || state.posterRefAuto || coverRef || rawImg || null
}

export function buildIntroVideoSlide(record: unknown, tag: unknown = ''): GallerySlide | null {
  return introVideoSlide(pickGalleryTagVideo(record, tag), tag)
}

function introVideoSlide(video: GalleryVideo | null, tag: unknown): GallerySlide | null {
  if (!video || !resolveGalleryVideoPlayRef(video)) return null
  return {
    url: video.posterRefCustom ?? video.posterRefAuto ?? '',
    focusX: 50,
    focusY: 50,
    focusScale: 1,
    tag: normalizeGalleryTag(tag) || (video.tag ?? ''),
    isIntroVideo: true,
    introVideoReady: true,
    introVideoProcessing: false,
  }
}

/** Every playable video, then the given slides. */
export function prependIntroVideoSlides(
  slides: readonly GallerySlide[] | null | undefined,
  record: unknown,
): GallerySlide[] {
  const videos = Object.entries(resolveGalleryTagVideos(record)).map(([tag, video]) => introVideoSlide(video, tag))
  return [...videos.filter(slide => slide !== null), ...toList(slides)]
}
