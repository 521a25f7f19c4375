/** A school with its versions as the server gives it to staff, and what a reviewer needs of that. */
import { firstPresent, firstText, isRecord, toNumber, toText, type LooseRecord } from '@/base/fields'
import type { MediaRef } from '@/base/media-ref'
import { coerceTimestampMs } from './audit/audit-texts'
import type { InstitutionRecord } from './institution'
import { buildAuditSubmitTimeline, computeInstitutionFieldChanges } from './audit/institution-changes'

/** ISO 8601 text, or milliseconds. */
type Time = string | number | null

/**
 * A school as staff and its owner see it: up to three versions of its content, and where they stand. Older servers
 * write some of these names in snake case.
 */
export interface InstitutionAdminItem {
  id: number
  status: 'draft' | 'pending' | 'approved' | 'offline' | 'rejected' | 'deleted'
  /** It is online, and changes to it wait for a review. */
  hasPendingUpdate?: boolean
  /** What families see. */
  published?: InstitutionRecord | null
  publishedPreview?: InstitutionRecord | null
  /** What waits for a review. */
  pending?: InstitutionRecord | null
  /** What is being edited. */
  draft?: InstitutionRecord | null
  /** The version that a list shows, and a shorter form of it. */
  content?: InstitutionRecord | null
  listCard?: LooseRecord | null
  /** The version that the editor begins with until its own request is answered. */
  editSeed?: InstitutionRecord | null
  coverRef?: MediaRef | null

  // The review
  reviewType?: 'new' | 'update'
  /** The note that came with the submission; older answers have it inside the content. */
  auditSubmit?: object
  submittedAt?: Time
  submitterUid?: number | null
  submitterNick?: string
  submitterPhone?: string
  /** From then on the submission can no longer be withdrawn. */
  reviewOpenedAt?: Time
  withdrawDeadlineAt?: Time
  reviewedAt?: Time
  rejectReason?: string
  /** What was handed in, when staff have corrected it: `pending` has their words in it. */
  submitted?: InstitutionRecord | null
  /** Of what waits. An approval names it, and is refused once somebody has changed more. */
  revision?: number

  // The account that manages the school
  merchantUid?: number | null
  merchantNick?: string
  merchantPhone?: string
}

export interface InstitutionAdminListAnswer {
  list?: InstitutionAdminItem[]
}

export type InstitutionAuditItem = ReturnType<typeof normalizeInstitutionAuditItem>

/** `isPendingReview` is for entries of the list of waiting schools, whatever their status says. */
export function normalizeInstitutionAuditItem(envelope: InstitutionAdminItem & { isPendingReview?: boolean }) {
  const { id, status, draft, content, submittedAt } = envelope
  const hasPendingUpdate = Boolean(envelope.hasPendingUpdate)
  const isPendingReview = envelope.isPendingReview === true || status === 'pending' || hasPendingUpdate
  const published = envelope.publishedPreview ?? envelope.published ?? null
  const pending = envelope.pending ?? (isPendingReview ? (content ?? draft ?? null) : null)
  const listCard: InstitutionRecord | null = envelope.listCard ?? envelope.editSeed ?? null
  const named = [pending, draft, content, published, listCard].find(version => firstText(version, 'nameZh', 'name'))
  const isUpdate = status === 'approved' && (hasPendingUpdate || pending !== null)
  const auditSubmit = [envelope.auditSubmit, pending?._auditSubmit, content?._auditSubmit].find(isRecord) ?? null
  const merchant = (field: string) => firstPresent(envelope, ...namesOf('merchant', field))
  const submitter = (field: string) => firstPresent(envelope, ...namesOf('submitter', field)) ?? merchant(field)
  return {
    id,
    status,
    hasPendingUpdate,
    isPendingReview,
    reviewType: envelope.reviewType ?? (isUpdate ? 'update' : 'new'),
    submittedAt,
    revision: envelope.revision,
    reviewedAt: coerceTimestampMs(firstPresent(envelope, 'reviewedAt', 'reviewed_at')),
    rejectReason: toText(envelope.rejectReason),
    merchantUid: toNumber(merchant('Uid')),
    merchantNick: toText(merchant('Nick')),
    merchantPhone: toText(merchant('Phone')),
    submitterUid: toNumber(submitter('Uid')),
    submitterNick: toText(submitter('Nick')),
    submitterPhone: toText(submitter('Phone')),
    /** The version that it is named by. */
    content: named ?? listCard ?? published ?? pending ?? draft ?? content ?? {},
    publishedSnapshot: published,
    pendingSnapshot: pending,
    auditChanges: computeInstitutionFieldChanges(published, pending),
    /** What staff have changed in the submission, and publish with it. */
    corrections: computeInstitutionFieldChanges(envelope.submitted, pending),
    auditSubmitTimeline: buildAuditSubmitTimeline({ _auditSubmit: auditSubmit }),
  }
}

const namesOf = (who: string, field: string) => [who + field, `${who}_${field.toLowerCase()}`]
