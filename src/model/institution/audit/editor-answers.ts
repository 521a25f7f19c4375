/** What the server answers to the editor of a school. */
import type { GalleryVideo } from '../../gallery/gallery-video'
import type { InstitutionRecord } from '../institution'

/** For so long a submission can be withdrawn, unless its review has begun. */
export const WITHDRAW_MINUTES = 15

/** Where a school stands with the reviewers. Times are ISO 8601 texts. */
export interface AuditState {
  status: string
  /** It is online, and changes to it wait for a review. */
  hasPendingUpdate: boolean
  rejectReason: string
  submittedAt: string | null
  /** From then on the submission can no longer be withdrawn. */
  reviewOpenedAt: string | null
  withdrawDeadlineAt: string | null
  /** Whether this side, the school or the staff, has handed in what waits. */
  isOwnSubmission: boolean
}

export interface ReviewStateAnswer {
  item?: Partial<AuditState>
  revision?: number
}

export interface InstitutionEditAnswer {
  item?: Partial<AuditState> & { published?: InstitutionRecord | null; pending?: InstitutionRecord | null }
  draft?: InstitutionRecord | null
  /** Rises with every change by anybody. A save names it, and is refused once it is outdated. */
  revision?: number
}

export interface DraftSavedAnswer {
  ok?: boolean
  revision?: number
}

export interface GalleryVideoUploadAnswer {
  uploadId?: number | string
}

export interface GalleryVideoAnswer {
  galleryIntroVideo?: GalleryVideo | null
}
