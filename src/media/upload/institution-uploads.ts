/** What schools and staff put into the record of an institution: pictures, and teachers' voices and videos. */
import { localText } from '@/locale/lookup'
import { sendSchoolPicture, sendSchoolVoice, type MediaUploadKind, type SchoolPictureFields } from '@/model/media/calls'
import { chooseVideo } from '@/phone/capture/pickers'
import { findExistingLocalAudioPath } from '../cache/local-files'
import { rejectMediaPick } from './pick'
import {
  probeDirectUploadCapability,
  tellingWhich,
  uploadExtFromPath,
  uploadFileToApi,
  uploadMediaDirect,
  uploadMediaDirectOrFallback,
  type OnProgress,
  type UploadSubject,
} from './upload-core'

// --- pictures --------------------------------------------------------------------------------------------------------

const KIND_BY_PURPOSE = {
  'list-cover': 'inst-list-cover',
  gallery: 'inst-gallery',
  intro: 'inst-intro',
  'faculty-avatar': 'faculty-avatar',
  'teaching-level': 'teaching-level',
} as const satisfies Readonly<Record<NonNullable<SchoolPictureFields['purpose']>, MediaUploadKind>>

export interface InstitutionImage extends UploadSubject {
  /** "gallery" by default, which also takes everything that has no purpose of its own. */
  purpose?: SchoolPictureFields['purpose']
  onProgress?: OnProgress
}

export function uploadAdminInstitutionImage(filePath: string, image?: InstitutionImage) {
  return uploadInstitutionImage(sendSchoolPicture.admin.path, filePath, image)
}

export function uploadMerchantInstitutionImage(filePath: string, image?: InstitutionImage) {
  return uploadInstitutionImage(sendSchoolPicture.merchant.path, filePath, image)
}

async function uploadInstitutionImage(path: string, filePath: string, image: InstitutionImage = {}) {
  const { purpose = 'gallery', ...subject } = image
  const fallback = (onProgress: OnProgress) =>
    uploadInstitutionImageMultipart(path, filePath, { ...subject, purpose, onProgress })
  return tellingWhich('image', () =>
    uploadMediaDirectOrFallback({ ...subject, kind: KIND_BY_PURPOSE[purpose], filePath, fallback }),
  )
}

export async function uploadInstitutionImageMultipart(path: string, filePath: string, image: InstitutionImage = {}) {
  const { purpose, materialName, levelIndex, institutionId, onProgress } = image
  if (!filePath) throw new Error(localText(['未选择图片', 'No picture chosen']))
  const fields = {
    ...(purpose && { purpose }),
    ...(Number(institutionId) > 0 && { institutionId: String(institutionId) }),
    ...(materialName && { materialName }),
    ...((levelIndex ?? '') !== '' && { levelIndex: String(levelIndex) }),
  } satisfies SchoolPictureFields
  return uploadFileToApi(path, { filePath, fields, timeout: 60_000, onProgress })
}

// --- teachers' voices ------------------------------------------------------------------------------------------------

export function uploadAdminInstitutionAudio(path: string, subject?: UploadSubject) {
  return uploadInstitutionAudio(sendSchoolVoice.admin.path, path, subject)
}

export function uploadMerchantInstitutionAudio(path: string, subject?: UploadSubject) {
  return uploadInstitutionAudio(sendSchoolVoice.merchant.path, path, subject)
}

async function uploadInstitutionAudio(apiPath: string, path: string, { institutionId }: UploadSubject = {}) {
  const filePath = await findExistingLocalAudioPath(path)
  const fields = { ...(Number(institutionId) > 0 && { institutionId: String(institutionId) }) }
  return tellingWhich('audio', () =>
    uploadMediaDirectOrFallback({
      kind: 'institution-audio',
      filePath,
      ext: uploadExtFromPath(filePath, '.mp3'),
      institutionId,
      fallback: onProgress => uploadFileToApi(apiPath, { filePath, fields, onProgress }),
    }),
  )
}

// --- teachers' videos ------------------------------------------------------------------------------------------------

const FACULTY_VIDEO_SECONDS = 60
const FACULTY_VIDEO_MEGABYTES = 50
/** A camera told to stop after a minute records a little more. */
const SPARE_SECONDS = 0.5

export interface FacultyVideo {
  path: string
  durationSec: number
  size: number
  /** "" when there is none. */
  thumbPath: string
}

export async function pickFacultyVideo(onChosen?: () => void): Promise<FacultyVideo> {
  const { path, duration, size, thumbnail } = await chooseVideo({ camera: 'front', onChosen }).catch(error =>
    rejectMediaPick(error),
  )
  if (duration > FACULTY_VIDEO_SECONDS + SPARE_SECONDS)
    throw new Error(
      localText(['视频最长 60 秒，建议 30 秒内', 'Videos can be up to 60 seconds long. Up to 30 seconds is best']),
    )
  if (size > FACULTY_VIDEO_MEGABYTES * 1_048_576)
    throw new Error(localText(['视频不能超过 50MB', 'Videos can have up to 50MB']))
  return { path, durationSec: Math.round(duration), size, thumbPath: thumbnail }
}

/** Teachers' videos always go to the media store directly; the API server takes none. */
export async function uploadFacultyVideo(
  filePath: string,
  { institutionId, onProgress }: UploadSubject & { onProgress?: OnProgress } = {},
) {
  if (!(await probeDirectUploadCapability()))
    throw new Error(
      localText([
        '师资视频需开通 OSS 直传（faculty-video）',
        'The server cannot take teacher videos yet (faculty-video)',
      ]),
    )
  const ext = uploadExtFromPath(filePath, '.mp4')
  return tellingWhich('video', () =>
    uploadMediaDirect({ kind: 'faculty-video', filePath, ext, institutionId, onProgress }),
  )
}
