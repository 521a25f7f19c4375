/** What families, schools and staff ask the server about schools. */
import { readPublicly } from '@/api/calls'
import { toText, type LooseRecord } from '@/base/fields'
import type { InstitutionAdminItem } from '@/model/institution/admin-item'
import {
  approveSchool,
  beginSchoolReview,
  deleteSchool,
  editorCalls,
  listAllSchools,
  listOwnSchools,
  listWaitingSchools,
  readSchool,
  rejectSchool,
  setSchoolMerchant,
} from '@/model/institution/calls'
import type { InstitutionRecord } from '@/model/institution/institution'
import { INSTITUTION_SCOPES } from '@/model/institution/institution-answers'
import { readInstitution } from '@/model/institution/read-institution'
import { send } from '@/session/auth-request'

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
  const answer = await readPublicly(readSchool, {
    id,
    scope: INSTITUTION_SCOPES.find(each => each === toText(scope).toLowerCase()),
    t: cacheBust ? Date.now() : undefined,
    ...(skipStats && { skipStats: 1, reviewCount: reviewStats?.count, displayRating: reviewStats?.displayRating }),
  })
  return { ...answer, institution: answer.institution && readInstitution(answer.institution) }
}

export const fetchMerchantInstitutions = () => send(listOwnSchools)

/** `lite` brings no more than a choice of schools needs. */
export const fetchAdminInstitutions = ({ lite = false, purpose = '' } = {}) =>
  send(listAllSchools, { lite: lite ? 1 : undefined, purpose })

export const fetchAdminPendingInstitutions = () => send(listWaitingSchools)

export const saveAdminInstitutionDraft = (id: Id, content: InstitutionRecord, revision?: number) =>
  send(editorCalls('admin').saveDraft, { id, content, revision })

export const saveMerchantInstitutionDraft = (id: Id, content: InstitutionRecord, revision?: number) =>
  send(editorCalls('merchant').saveDraft, { id, content, revision })

/** Staff have begun to look at a submission. */
export const reportInstitutionReviewOpened = (id: Id) => send(beginSchoolReview, { id })

type Submission = Pick<InstitutionAdminItem, 'id' | 'submittedAt' | 'revision'>

/** Decides on what is on screen: a newer submission or correction is refused, for nobody has looked at it. */
const seenOf = ({ id, submittedAt, revision }: Submission) => ({ id, seenSubmission: submittedAt, revision })

export const approveAdminInstitution = (submission: Submission) => send(approveSchool, seenOf(submission))
export const rejectAdminInstitution = (submission: Submission, reason: string) =>
  send(rejectSchool, { reason, ...seenOf(submission) })

/** Without a user id the school belongs to nobody. `csConfig` sets up its customer service. */
export function setAdminInstitutionMerchant(id: Id, uid: Id | null | undefined, csConfig?: LooseRecord | null) {
  const merchantUid = toText(uid) ? Number(uid) : null
  return send(setSchoolMerchant, { id, merchantUid, ...(csConfig && { csConfig }) })
}

export const deleteAdminInstitution = (id: Id) => send(deleteSchool, { id })
