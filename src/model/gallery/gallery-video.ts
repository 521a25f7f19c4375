/** Videos of an institution's gallery, one for each tag. */
import { scalarTextOrEmpty, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import {
  mediaKeyFromUrl,
  normalizeMediaKey,
  parseMediaRef,
  type MediaRef,
  type MediaRegion,
  type MediaValue,
} from '@/base/media-ref'
import type { InstitutionRecord } from '../institution/institution'
import { firstHomeImageValue, resolveInstitutionCover } from './cover'

const VIDEO_STATUSES = ['uploading', 'processing', 'ready', 'failed', 'cleared'] as const

export interface GalleryVideo {
  /** "cleared" says that there is none, whatever an older field holds. */
  status: (typeof VIDEO_STATUSES)[number]
  /** The server's name of the uploaded file, without extension. */
  fileBase?: string
  /** The bucket that the video was written to. */
  writeRegion: MediaRegion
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

/** By tag. */
export type GalleryTagVideos = Record<string, GalleryVideo>

type GalleryVideos = Pick<InstitutionRecord, 'galleryTagVideos'>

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

export function hasActiveGalleryVideo(video?: GalleryVideo | null): video is GalleryVideo {
  return Boolean(video && video.status !== 'cleared' && video.status !== 'failed')
}

export function hasGalleryVideoContent(video?: GalleryVideo | null): video is GalleryVideo {
  return Boolean(video && video.status !== 'cleared' && hasFile(video))
}

export function isGalleryVideoPendingDelete({ pendingDelete, restoreBackup }: GalleryVideo): boolean {
  return Boolean(pendingDelete && restoreBackup)
}

export function galleryVideoHasReplacement(video: GalleryVideo): boolean {
  const { restoreBackup: backup, _galleryReplaced, fileBase, status } = video
  if (!backup || !isGalleryVideoPendingDelete(video)) return false
  return Boolean(_galleryReplaced) || backup.fileBase !== fileBase || backup.status !== status
}

/** What the player plays. A file known by its name alone may have been replaced at any time, so it is always new. */
export function resolveGalleryVideoPlayRef(video?: GalleryVideo | null, now = Date.now()): MediaRef | null {
  if (video?.status !== 'ready') return null
  if (video.videoRef720) return video.videoRef720
  return video.fileBase ? { key: `staging/mp4/720p/${video.fileBase}.mp4`, updatedAt: now } : null
}

/** The video of each tag. One without a tag belongs to the album unless that has its own. */
export function normalizeGalleryTagVideos(map: unknown): GalleryTagVideos {
  const videos: GalleryTagVideos = {}
  for (const [name, state] of Object.entries(toRecord(map))) {
    const video = normalizeGalleryVideo(state)
    const tag = normalizeGalleryTag(name) || ALBUM_TAG
    const isTaken = tag !== name.trim() && tag in videos
    if (video && video.status !== 'cleared' && !isTaken) videos[tag] = { ...video, tag }
  }
  return videos
}

/** Reads the video of each tag, the single video of older records included. */
export function resolveGalleryTagVideos({ galleryTagVideos, galleryIntroVideo }: LooseRecord): GalleryTagVideos {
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

export function pickGalleryTagVideo({ galleryTagVideos = {} }: GalleryVideos, tag = ALBUM_TAG): GalleryVideo | null {
  return galleryTagVideos[tag] ?? null
}

/** The still picture of a video. Pictures of the record stand in only while the video has no file. */
export function pickGalleryVideoPoster(
  video: GalleryVideo | null | undefined,
  record?: Parameters<typeof resolveInstitutionCover>[0],
  { allowHomeCover = true }: { allowHomeCover?: boolean } = {},
): MediaValue | null {
  if (!video || video.status === 'cleared') return null
  if (video.posterRefCustom) return video.posterRefCustom
  if (!allowHomeCover || hasFile(video)) return video.posterRefAuto
  const { coverRef, rawImg } = resolveInstitutionCover(record)
  return firstHomeImageValue(record) || video.posterRefAuto || coverRef || rawImg || null
}

export function buildIntroVideoSlide(record: GalleryVideos, tag = ALBUM_TAG): GallerySlide | null {
  const video = pickGalleryTagVideo(record, tag)
  if (!video || !resolveGalleryVideoPlayRef(video)) return null
  return {
    url: video.posterRefCustom ?? video.posterRefAuto ?? '',
    focusX: 50,
    focusY: 50,
    focusScale: 1,
    tag,
    isIntroVideo: true,
    introVideoReady: true,
    introVideoProcessing: false,
  }
}

/** Every playable video, then the given slides. */
export function prependIntroVideoSlides(slides: readonly GallerySlide[], record: GalleryVideos): GallerySlide[] {
  const videos = Object.keys(record.galleryTagVideos ?? {}).map(tag => buildIntroVideoSlide(record, tag))
  return [...videos.filter(slide => slide !== null), ...slides]
}
