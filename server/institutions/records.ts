import type { LooseRecord } from '@/base/fields'
import type { InstitutionRecord } from '@/model/institution/institution'
import { defineCollection, type Documents } from '../core/documents'
import { newestOf, nextMark, type VersionMark } from '../core/versions'

export type InstitutionStatus = 'draft' | 'pending' | 'approved' | 'offline' | 'rejected' | 'deleted'

/** Where an institution stands. What it says about itself are its contents. Times are ISO texts. */
export interface Institution {
  status: InstitutionStatus
  /** What it goes back to when its submission is withdrawn, or its deletion undone. */
  previousStatus: InstitutionStatus
  /** It is online, and changes to it wait for a review. */
  hasPendingUpdate: boolean
  /** The account that manages it. */
  merchantUid: number | null
  /** Whose the draft is, once that is another account: it waits for them until the present one writes. */
  draftUid?: number | null
  /** How it answers chats itself, as its settings page saves it. */
  csConfig: LooseRecord | null
  submitterUid: number | null
  submittedAt: string | null
  /** From then on the submission can no longer be withdrawn. */
  reviewOpenedAt: string | null
  reviewedAt: string | null
  /** Of the last decision. */
  rejectReason: string
  /** Why the last submission of either side was refused, until it hands in anew. */
  refusals?: Partial<Record<'owner' | 'staff', string>>
  /** How often each version of its contents was changed, and by whom. */
  versions?: Partial<Record<ContentVersion, VersionMark>>
  createdAt: number
  /** See `markChanged`. */
  updatedAt: number
}

/** SQL gives its flags as 1 and 0. */
type WaitingFields = Pick<Institution, 'status'> & { readonly hasPendingUpdate: boolean | 0 | 1 }

export function isWaiting({ status, hasPendingUpdate }: WaitingFields): boolean {
  return status === 'pending' || Boolean(hasPendingUpdate)
}

export const Institutions = defineCollection<Institution>('institutions', [
  ['status', 'hasPendingUpdate'],
  ['status', 'updatedAt'],
  'hasPendingUpdate',
  'merchantUid',
  'draftUid',
])

/**
 * Nobody writes into another one's version:
 * - "published" is what families see,
 * - "draft" what its owner is editing,
 * - "pending" what waits for a review,
 * - "shared" what owner and staff both know of a school that was never online: what was prepared for the owner, or refused,
 * - "review" what staff have changed in the submission, or else administrators in what is published,
 * - "staffDraft" what a supervisor is editing while nothing waits.
 */
export type ContentVersion = 'published' | 'draft' | 'pending' | 'shared' | 'review' | typeof STAFF_DRAFT

/** In the database it goes by another name than in the code. */
export const STAFF_DRAFT = 'desk'

export interface InstitutionContentVersion {
  institutionId: number
  version: ContentVersion
  content: InstitutionRecord
}

export const InstitutionContents = defineCollection<InstitutionContentVersion>('institution-contents', [
  ['institutionId', 'version'],
])

export function newInstitution(fields: Partial<Institution> = {}): Institution {
  const now = Date.now()
  return {
    status: 'draft',
    previousStatus: 'draft',
    hasPendingUpdate: false,
    merchantUid: null,
    csConfig: null,
    submitterUid: null,
    submittedAt: null,
    reviewOpenedAt: null,
    reviewedAt: null,
    rejectReason: '',
    createdAt: now,
    updatedAt: now,
    ...fields,
  }
}

export function markVersion(institution: Institution, version: ContentVersion, changedBy: number | null): void {
  const { versions = {} } = institution
  institution.versions = { ...versions, [version]: nextMark(newestOf(...Object.values(versions)), changedBy) }
}

/** To be called with every change that families see: what is kept of the institution elsewhere is then made anew. */
export function markChanged(institution: Institution): void {
  institution.updatedAt = Math.max(Date.now(), institution.updatedAt + 1)
}

/** For `keepUntilChange`: what families see of all institutions. A draft that is saved changes nothing of it. */
export const publicInstitutions = (db: Documents) => db.keepUntilChange([Institutions], sumOfChanges)
const sumOfChanges = (db: Documents) => db.collection(Institutions).sum('updatedAt', { status: 'approved' })
