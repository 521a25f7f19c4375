/** How files get to the server, and addresses to read them by. */
import { call, type NoFields } from '@/base/calls'
import type { MediaRegion, MediaVariant } from '@/base/media-ref'

/** What the server makes of the phone's address. */
export const readRegionHint = call<NoFields, { readRegion: MediaRegion; countryCode: string; source: string }>(
  'GET',
  '/media/region-hint',
)

export interface SignFields {
  keys?: string[]
  /** Addresses that records hold as texts, to be signed anew. */
  urls?: string[]
  /** For a server with a media store on each side of the world. */
  readRegion: MediaRegion
  variant?: MediaVariant
}
/** What the caller may not see is missing in the answer. */
export const signMedia = call<SignFields, { items: { raw: string; key: string; signed: string }[] }>(
  'POST',
  '/media/sign',
)

// --- into a media store, with a ticket -------------------------------------------------------------------------------

/** `directUpload`: there is one that takes files. */
export const readMediaCapabilities = call<NoFields, { directUpload: boolean }>('GET', '/media/capabilities')

export type MediaUploadKind =
  | 'institution-audio'
  | 'faculty-video'
  | 'faculty-avatar'
  | 'inst-list-cover'
  | 'inst-gallery'
  | 'inst-intro'
  | 'teaching-level'
  | 'review-image'
  | 'review-video'
  | 'review-audio'
  | 'hub-image'

interface UploadAnnouncement {
  kind: MediaUploadKind
  /** ".jpg" */
  ext: string
  /** These four tell a server with several stores and folders where the file belongs. */
  writeRegion: MediaRegion
  institutionId?: number
  materialName?: string
  levelIndex?: number | string
}
interface UploadTicket {
  /** Takes a form with `formData` and the file. */
  uploadUrl: string
  formData: Readonly<Record<string, string>>
  timeoutMs?: number
  /** What records keep of the file. */
  url: string
  objectKey: string
  writeProfile?: string
}
export const announceUpload = call<UploadAnnouncement, UploadTicket>('POST', '/media/upload-init')

// --- in a form to the API server -------------------------------------------------------------------------------------

interface StoredFile {
  url: string
  key: string
}

export interface SchoolPictureFields {
  purpose?: 'list-cover' | 'gallery' | 'intro' | 'faculty-avatar' | 'teaching-level'
  institutionId?: string
  materialName?: string
  levelIndex?: string
}
export const sendSchoolPicture = {
  admin: call<SchoolPictureFields, StoredFile>('POST', '/admin/institutions/image/upload'),
  merchant: call<SchoolPictureFields, StoredFile>('POST', '/merchant/institutions/image/upload'),
}
/** The picture of somebody who answers the chats of a sport hub. */
export const sendSportAgentPicture = call<SchoolPictureFields, StoredFile>('POST', '/cs/sport/agent/image/upload')

/** Of a teacher. */
export const sendSchoolVoice = {
  admin: call<{ institutionId?: string }, StoredFile>('POST', '/admin/institutions/audio/upload'),
  merchant: call<{ institutionId?: string }, StoredFile>('POST', '/merchant/institutions/audio/upload'),
}

/** The section of the service may stand in the query, as `module`. */
export const sendServicePicture = call<NoFields, StoredFile>('POST', '/admin/hub/image/upload')

export const sendReviewFile = {
  image: call<NoFields, StoredFile>('POST', '/institutions/public/review/image/upload'),
  video: call<NoFields, StoredFile>('POST', '/institutions/public/review/video/upload'),
}
/** `text` is what the voice says. */
export const sendReviewVoice = call<{ audioFormat: string }, StoredFile & { text: string }>(
  'POST',
  '/institutions/public/review/audio/upload',
)
