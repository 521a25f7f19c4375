/** The shared templates of textbook series, and the reviews of changes to them. */
import { readPublicRecord, type ApiRequest } from '@/api/request'
import { toList } from '@/base/fields'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
import type { TeachingMaterialTemplate } from '@/model/faculty/materials'
import type {
  MaterialTemplateReview,
  TemplateChangeAnswer,
  TemplateListAnswer,
  TemplatePayload,
  TemplateReviewsAnswer,
} from '@/model/faculty/template-answers'
import { authApiRequest } from '@/session/auth-request'

const FRESH_MS = 30 * 60 * 1000
const ADMIN_PATH = '/admin/teaching-material-templates'
const REVIEWS_PATH = `${ADMIN_PATH}/reviews`

let known: { list: TeachingMaterialTemplate[]; fetchedAt: number } | null = null
let running: Promise<TeachingMaterialTemplate[]> | null = null

/** Never rejects: without an answer there is the last list, of whatever age. All callers share one request. */
export function fetchTeachingMaterialTemplates({ force = false } = {}): Promise<TeachingMaterialTemplate[]> {
  if (!force && known && Date.now() - known.fetchedAt <= FRESH_MS) return Promise.resolve(known.list)
  if (!force && running) return running
  const load = requestTemplates().then(list => {
    // A newer request, or a change to the library, has overtaken this one.
    const isCurrent = running === load
    if (isCurrent) running = null
    if (isCurrent && list) known = { list, fetchedAt: Date.now() }
    return list ?? known?.list ?? []
  })
  return (running = load)
}

async function requestTemplates(): Promise<TeachingMaterialTemplate[] | null> {
  const answer = await readPublicRecord('/teaching-material-templates')
  return answer && mergeTeachingMaterialTemplates(answer.list)
}

/** For after a change to the library. */
export function clearTeachingMaterialTemplateCache(): void {
  known = null
  running = null
}

export async function fetchAdminTeachingMaterialTemplates(): Promise<readonly unknown[]> {
  return toList((await authApiRequest<TemplateListAnswer>({ path: ADMIN_PATH })).list)
}

/** Without an id it creates one. */
export function saveTeachingMaterialTemplate(id: string, data: TemplatePayload & { revision?: number }) {
  if (!id) return changeLibrary({ path: ADMIN_PATH, method: 'POST', data })
  return changeLibrary({ path: `${ADMIN_PATH}/${encodeURIComponent(id)}`, method: 'PUT', data })
}

export function deleteTeachingMaterialTemplate(id: string, name: string) {
  const query = name.trim() && `?text=${encodeURIComponent(name.trim())}`
  return changeLibrary({ path: `${ADMIN_PATH}/${encodeURIComponent(id)}${query}`, method: 'DELETE' })
}

export async function fetchPendingTeachingMaterialReviews(): Promise<MaterialTemplateReview[]> {
  const { list } = await authApiRequest<TemplateReviewsAnswer>({ path: `${REVIEWS_PATH}/pending` })
  return Array.isArray(list) ? list : []
}

export function approveTeachingMaterialReview(id: string | number, revision?: number) {
  return settleReview(id, 'approve', { revision })
}

export function rejectTeachingMaterialReview(id: string | number, reason: string, revision?: number) {
  return settleReview(id, 'reject', { reason, revision })
}

function settleReview(id: string | number, decision: string, data: { reason?: string; revision?: number }) {
  return changeLibrary({ path: `${REVIEWS_PATH}/${encodeURIComponent(id)}/${decision}`, method: 'POST', data })
}

async function changeLibrary(request: ApiRequest<TemplateChangeAnswer>): Promise<TemplateChangeAnswer> {
  const answer = await authApiRequest<TemplateChangeAnswer>(request)
  clearTeachingMaterialTemplateCache()
  return answer
}
