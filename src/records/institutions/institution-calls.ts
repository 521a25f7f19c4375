/** What families, schools and staff ask the server about schools. */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import { toText, type LooseRecord } from '@/base/fields'
import type { MediaRef } from '@/base/media-ref'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { InstitutionAnswer, InstitutionListAnswer } from '@/model/institution/institution-answers'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string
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

  // The account that manages the school
  merchantUid?: number | null
  merchantNick?: string
  merchantPhone?: string
}

interface AdminList {
  list?: InstitutionAdminItem[]
}

export function fetchPublicInstitutions() {
  return publicApiGet<InstitutionListAnswer>('/institutions/public')
}

export interface InstitutionQuery {
  /** "core" leaves out teachers and materials, "faculty" brings only them; all by default. */
  scope?: string
  /** Past every cache on the way. */
  cacheBust?: boolean
  /** The server needn't count the reviews: it takes these figures. */
  skipStats?: boolean
  reviewStats?: { count: number; displayRating?: number } | null
}

export function fetchPublicInstitution(id: Id, { scope, cacheBust, skipStats, reviewStats }: InstitutionQuery = {}) {
  const chosen = toText(scope).toLowerCase()
  const path = appendQueryParams(`/institutions/public/${id}`, {
    scope: ['core', 'faculty', 'full'].includes(chosen) ? chosen : '',
    t: cacheBust ? Date.now() : '',
    ...(skipStats && { skipStats: 1, reviewCount: reviewStats?.count, displayRating: reviewStats?.displayRating }),
  })
  return publicApiGet<InstitutionAnswer>(path)
}

export function fetchMerchantInstitutions() {
  return authApiRequest<AdminList>({ path: '/merchant/institutions' })
}

/** `lite` brings no more than a choice of schools needs. */
export function fetchAdminInstitutions({ lite = false, purpose = '' } = {}) {
  return authApiRequest<AdminList>({
    path: appendQueryParams('/admin/institutions', { lite: lite ? 1 : '', purpose }),
  })
}

export function fetchAdminPendingInstitutions() {
  return authApiRequest<AdminList>({ path: '/admin/institutions/pending' })
}

export function saveAdminInstitutionDraft(id: Id, content: InstitutionRecord) {
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}/draft`, method: 'PUT', data: { content } })
}

export function saveMerchantInstitutionDraft(id: Id, content: InstitutionRecord) {
  return authApiRequest<LooseRecord>({ path: `/merchant/institutions/${id}/draft`, method: 'PUT', data: { content } })
}

/** Staff have begun to look at a submission. */
export function reportInstitutionReviewOpened(id: Id) {
  const path = `/admin/institutions/${id}/review-open`
  return authApiRequest<{ item?: InstitutionAdminItem }>({ path, method: 'POST' })
}

export function approveAdminInstitution(id: Id) {
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}/approve`, method: 'POST' })
}

export function rejectAdminInstitution(id: Id, reason: string) {
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}/reject`, method: 'POST', data: { reason } })
}

/** Without a user id the school belongs to nobody. `csConfig` sets up its customer service. */
export function setAdminInstitutionMerchant(id: Id, uid: Id | null | undefined, csConfig?: LooseRecord | null) {
  const merchantUid = toText(uid) ? Number(uid) : null
  const data = { merchantUid, ...(csConfig && { csConfig }) }
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}/merchant`, method: 'PATCH', data })
}

export function deleteAdminInstitution(id: Id) {
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}`, method: 'DELETE' })
}
