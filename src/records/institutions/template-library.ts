/** The shared templates of textbook series, and the reviews of changes to them. */
import { requestOf } from '@/api/calls'
import { appendQueryParams } from '@/api/query'
import { readPublicRecord, type ApiRequest } from '@/api/request'
import { toList } from '@/base/fields'
import {
  addTemplate,
  approveTemplate,
  changeTemplate,
  deleteTemplate,
  listEditedTemplates,
  listTemplateReviews,
  listTemplates,
  rejectTemplate,
} from '@/model/faculty/calls'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
import type { TeachingMaterialTemplate } from '@/model/faculty/materials'
import type { MaterialTemplateReview, TemplateChangeAnswer, TemplatePayload } from '@/model/faculty/template-answers'
import { authApiRequest, send } from '@/session/auth-request'

const FRESH_MS = 30 * 60 * 1000

/**
 * The last good list. It stays after the half hour is over, as the fallback for a failed request.
 */
let known: { list: TeachingMaterialTemplate[]; fetchedAt: number } | null = null
/**
 * Besides sharing the request, this tells a load whether it is still the current one.
 */
let running: Promise<TeachingMaterialTemplate[]> | null = null

/** Never rejects: without an answer there is the last list, of whatever age. All callers share one request. */
export function fetchTeachingMaterialTemplates({ force = false } = {}): Promise<TeachingMaterialTemplate[]> {
  // Exactly 30 minutes still counts as fresh. `force` passes over both the list and a request
  // under way.
  if (!force && known && Date.now() - known.fetchedAt <= FRESH_MS) return Promise.resolve(known.list)
  if (!force && running) return running
  const load = requestTemplates().then(list => {
    // A newer request, or a change to the library, has overtaken this one.
    const isCurrent = running === load
    // Only the current load may clear `running` or store its list. After a failure `known` keeps
    // its old time, so the next call asks again.
    if (isCurrent) running = null
    if (isCurrent && list) known = { list, fetchedAt: Date.now() }
    // An overtaken load still gives its own callers the list it received.
    return list ?? known?.list ?? []
  })
  // Set before the callback above can run, so its comparison with `load` holds.
  return (running = load)
}

/**
 * Null means that no answer came; unlike an empty list, it leaves `known` untouched.
 */
async function requestTemplates(): Promise<TeachingMaterialTemplate[] | null> {
  const answer = await readPublicRecord(listTemplates.path)
  return answer && mergeTeachingMaterialTemplates(answer.list)
}

/** For after a change to the library. */
export function clearTeachingMaterialTemplateCache(): void {
  // Dropping `running` as well keeps a request from before the change from being joined by later
  // callers or stored when it ends.
  known = null
  running = null
}

export async function fetchAdminTeachingMaterialTemplates(): Promise<readonly unknown[]> {
  return toList((await send(listEditedTemplates)).list)
}

/** Without an id it creates one. */
export function saveTeachingMaterialTemplate(id: string, template: TemplatePayload & { revision?: number }) {
  // `id` comes after the spread, so it wins over one inside the template.
  return changeLibrary(id ? requestOf(changeTemplate, { ...template, id }) : requestOf(addTemplate, template))
}

export function deleteTeachingMaterialTemplate(id: string, name: string, revision?: number) {
  const request = requestOf(deleteTemplate, { id, revision })
  return changeLibrary({ ...request, path: appendQueryParams(request.path, { text: name.trim() }) })
}

export async function fetchPendingTeachingMaterialReviews(): Promise<MaterialTemplateReview[]> {
  const { list } = await send(listTemplateReviews)
  return Array.isArray(list) ? list : []
}

export function approveTeachingMaterialReview(id: string | number, revision?: number) {
  return changeLibrary(requestOf(approveTemplate, { id, revision }))
}

export function rejectTeachingMaterialReview(id: string | number, reason: string, revision?: number) {
  return changeLibrary(requestOf(rejectTemplate, { id, reason, revision }))
}

/**
 * Clears after the answer, so that a list requested while the change was under way is dropped too.
 * If the request fails, the error goes to the caller and the cache stays.
 */
async function changeLibrary(request: ApiRequest<TemplateChangeAnswer>): Promise<TemplateChangeAnswer> {
  const answer = await authApiRequest<TemplateChangeAnswer>(request)
  clearTeachingMaterialTemplateCache()
  return answer
}
