/** What families, schools and staff ask the server about schools. */
import { appendQueryParams } from '@/api/query'
import { publicApiGet } from '@/api/request'
import { toText, type LooseRecord } from '@/base/fields'
import type { InstitutionAdminItem, InstitutionAdminListAnswer } from '@/model/institution/admin-item'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { DraftSavedAnswer } from '@/model/institution/audit/editor-answers'
import type { InstitutionAnswer } from '@/model/institution/institution-answers'
import { readInstitution } from '@/model/institution/read-institution'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string

export type { InstitutionAdminItem }

interface InstitutionQuery {
  /** "core" leaves out teachers and materials, "faculty" brings only them; all by default. */
  scope?: string
  /** Past every cache on the way. */
  cacheBust?: boolean
  /** The server needn't count the reviews: it takes these figures. */
  skipStats?: boolean
  reviewStats?: { count: number; displayRating?: number } | null
}

export async function fetchPublicInstitution(
  id: Id,
  { scope, cacheBust, skipStats, reviewStats }: InstitutionQuery = {},
) {
  const chosen = toText(scope).toLowerCase()
  const path = appendQueryParams(`/institutions/public/${id}`, {
    scope: ['core', 'faculty', 'full'].includes(chosen) ? chosen : '',
    t: cacheBust ? Date.now() : '',
    ...(skipStats && { skipStats: 1, reviewCount: reviewStats?.count, displayRating: reviewStats?.displayRating }),
  })
  const answer = await publicApiGet<InstitutionAnswer>(path)
  return { ...answer, institution: answer.institution && readInstitution(answer.institution) }
}

export function fetchMerchantInstitutions() {
  return authApiRequest<InstitutionAdminListAnswer>({ path: '/merchant/institutions' })
}

/** `lite` brings no more than a choice of schools needs. */
export function fetchAdminInstitutions({ lite = false, purpose = '' } = {}) {
  return authApiRequest<InstitutionAdminListAnswer>({
    path: appendQueryParams('/admin/institutions', { lite: lite ? 1 : '', purpose }),
  })
}

export function fetchAdminPendingInstitutions() {
  return authApiRequest<InstitutionAdminListAnswer>({ path: '/admin/institutions/pending' })
}

export function saveAdminInstitutionDraft(id: Id, content: InstitutionRecord, revision?: number) {
  const path = `/admin/institutions/${id}/draft`
  return authApiRequest<DraftSavedAnswer>({ path, method: 'PUT', data: { content, revision } })
}

export function saveMerchantInstitutionDraft(id: Id, content: InstitutionRecord, revision?: number) {
  const path = `/merchant/institutions/${id}/draft`
  return authApiRequest<DraftSavedAnswer>({ path, method: 'PUT', data: { content, revision } })
}

/** Staff have begun to look at a submission. */
export function reportInstitutionReviewOpened(id: Id) {
  const path = `/admin/institutions/${id}/review-open`
  return authApiRequest<{ item?: InstitutionAdminItem }>({ path, method: 'POST' })
}

type Submission = Pick<InstitutionAdminItem, 'id' | 'submittedAt' | 'revision'>

/** Decides on what is on screen: a newer submission or correction is refused, for nobody has looked at it. */
function decideOn({ id, submittedAt, revision }: Submission, decision: 'approve' | 'reject', data?: LooseRecord) {
  return authApiRequest<LooseRecord>({
    path: `/admin/institutions/${id}/${decision}`,
    method: 'POST',
    data: { ...data, seenSubmission: submittedAt, revision },
  })
}

export const approveAdminInstitution = (submission: Submission) => decideOn(submission, 'approve')
export const rejectAdminInstitution = (submission: Submission, reason: string) =>
  decideOn(submission, 'reject', { reason })

/** Without a user id the school belongs to nobody. `csConfig` sets up its customer service. */
export function setAdminInstitutionMerchant(id: Id, uid: Id | null | undefined, csConfig?: LooseRecord | null) {
  const merchantUid = toText(uid) ? Number(uid) : null
  const data = { merchantUid, ...(csConfig && { csConfig }) }
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}/merchant`, method: 'PATCH', data })
}

export function createAdminInstitution(data: { nameZh?: string; nameEn?: string; merchantUid?: number }) {
  return authApiRequest<{ item?: InstitutionAdminItem }>({ path: '/admin/institutions', method: 'POST', data })
}

export function changeAdminInstitutionStatus(id: Id, step: 'offline' | 'online' | 'restore') {
  return authApiRequest<unknown>({ path: `/admin/institutions/${id}/${step}`, method: 'PATCH' })
}

export function deleteAdminInstitution(id: Id) {
  return authApiRequest<LooseRecord>({ path: `/admin/institutions/${id}`, method: 'DELETE' })
}
