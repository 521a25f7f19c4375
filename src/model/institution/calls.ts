/** What families, schools and staff ask about schools. */
import { call, type NoFields } from '@/base/calls'
import type { LooseRecord } from '@/base/fields'
import type { MediaRef } from '@/base/media-ref'
import type { GalleryVideo } from '../gallery/gallery-video'
import type { InstitutionAdminItem, InstitutionAdminListAnswer } from './admin-item'
import type {
  DraftSavedAnswer,
  GalleryVideoAnswer,
  GalleryVideoUploadAnswer,
  InstitutionEditAnswer,
  ReviewStateAnswer,
} from './audit/editor-answers'
import type { InstitutionRecord } from './institution'
import type { InstitutionAnswer, InstitutionCardsAnswer, InstitutionScope } from './institution-answers'
import type { InstitutionAppOptions, OptionChange } from './options'

// --- by families -----------------------------------------------------------------------------------------------------

/** `known` is the revision of the list that the phone has, `top` asks for no more than a first screen shows. */
export const listSchools = call<{ cards?: 1; known?: string; top?: 1 }, InstitutionCardsAnswer>(
  'GET',
  '/institutions/public',
)

interface SchoolQuery {
  id: number | string
  scope?: InstitutionScope
  /** A time, to get past every cache on the way. */
  t?: number
  /** A server that would have to count the reviews may take these figures. */
  skipStats?: 1
  reviewCount?: number
  displayRating?: number
}
export const readSchool = call<SchoolQuery, InstitutionAnswer>('GET', '/institutions/public/:id')

export const readAppOptions = call<NoFields, InstitutionAppOptions>('GET', '/institutions/app-options')
/** Takes effect for all schools at once. */
export const changeAppOptions = call<OptionChange, InstitutionAppOptions>('PATCH', '/admin/app-options')

// --- by those who edit a school --------------------------------------------------------------------------------------

interface School {
  id: number | string
}
/** `revision` is that of the answer which the editor shows. */
interface Content extends School {
  content: InstitutionRecord
  revision?: number
}

/** A school's owner and the staff have the same calls, each for their own version. */
export function editorCalls(side: 'merchant' | 'admin') {
  const school = `/${side}/institutions/:id`
  const video = `${school}/gallery-video`
  return {
    read: call<School, InstitutionEditAnswer>('GET', school),
    saveDraft: call<Content, DraftSavedAnswer>('PUT', `${school}/draft`),
    withdraw: call<School, ReviewStateAnswer>('POST', `${school}/withdraw-review`),

    /** A video is announced, sent in one piece, and confirmed. */
    announceVideo: call<
      School & { fileSize: number; writeRegion: GalleryVideo['writeRegion']; tag: string },
      GalleryVideoUploadAnswer
    >('POST', `${video}/upload-init`),
    /** A form with the file. */
    sendVideo: call<School & { uploadId: number | string; locale: string }>('POST', `${video}/upload-whole`),
    confirmVideo: call<
      School & { uploadId: number | string; durationSec: number; tag: string; posterRefAuto?: MediaRef },
      GalleryVideoAnswer
    >('POST', `${video}/upload-complete`),
    /** Without a name, these two mean the latest video. */
    readVideo: call<School & { fileBase?: string }, GalleryVideoAnswer>('GET', `${video}/status`),
    setPoster: call<School & { posterRef: MediaRef; fileBase?: string }, GalleryVideoAnswer>('POST', `${video}/poster`),
  }
}

export const listOwnSchools = call<NoFields, InstitutionAdminListAnswer>('GET', '/merchant/institutions')
/** Hands in the draft that was saved. */
export const submitSchool = call<School & { note: string; revision?: number }, ReviewStateAnswer>(
  'POST',
  '/merchant/institutions/:id/submit',
)
/** What a supervisor publishes waits for an administrator, with a note about the changes. */
export const publishSchool = call<
  Content & { submitNote?: string },
  ReviewStateAnswer & { institution?: InstitutionRecord }
>('POST', '/admin/institutions/:id/publish')

// --- by staff --------------------------------------------------------------------------------------------------------

interface SchoolItemAnswer {
  item?: InstitutionAdminItem
}

/** `lite` brings no more than a choice of schools needs. */
export const listAllSchools = call<{ lite?: 1; purpose?: string }, InstitutionAdminListAnswer>(
  'GET',
  '/admin/institutions',
)
export const listWaitingSchools = call<NoFields, InstitutionAdminListAnswer>('GET', '/admin/institutions/pending')
export const createSchool = call<{ nameZh?: string; nameEn?: string; merchantUid?: number }, SchoolItemAnswer>(
  'POST',
  '/admin/institutions',
)
/** Null for a school that belongs to nobody. `csConfig` sets up its customer service. */
export const setSchoolMerchant = call<
  School & { merchantUid: number | null; csConfig?: LooseRecord },
  SchoolItemAnswer
>('PATCH', '/admin/institutions/:id/merchant')

/** Of the submission that is on screen: a newer one is refused, for nobody has looked at it. */
export interface SchoolDecision extends School {
  seenSubmission: InstitutionAdminItem['submittedAt']
  revision?: number
}
/** From then on its sender can't withdraw it. */
export const beginSchoolReview = call<School, SchoolItemAnswer>('POST', '/admin/institutions/:id/review-open')
export const approveSchool = call<SchoolDecision, SchoolItemAnswer>('POST', '/admin/institutions/:id/approve')
export const rejectSchool = call<SchoolDecision & { reason: string }, SchoolItemAnswer>(
  'POST',
  '/admin/institutions/:id/reject',
)

export const takeSchoolOffline = call<School, SchoolItemAnswer>('PATCH', '/admin/institutions/:id/offline')
export const putSchoolOnline = call<School, SchoolItemAnswer>('PATCH', '/admin/institutions/:id/online')
export const deleteSchool = call<School, SchoolItemAnswer>('DELETE', '/admin/institutions/:id')
export const restoreSchool = call<School, SchoolItemAnswer>('PATCH', '/admin/institutions/:id/restore')
