/** Services and their option libraries as staff keep them. */
import { isDeepStrictEqual } from 'node:util'
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import {
  addService,
  approveService,
  changeService,
  changeServiceOptions,
  deleteService,
  dropRefusedChanges,
  listEditedServices,
  readEditedService,
  readEditedServiceOptions,
  rejectService,
  restoreService,
  setServiceStatus,
} from '@/model/hub/calls'
import type { HubItemAnswer, HubListAnswer } from '@/model/hub/hub-answers'
import { mayManageHubKind, readHubFields, type HubFields } from '@/model/hub/hub-fields'
import { createBlankHubItem, type HubItem } from '@/model/hub/hub-items'
import { HUB_SUB_MODULES, SPORTS_CLASS, type HubModule } from '@/model/hub/hub-tables'
import { MAX_GALLERY_IMAGES } from '@/model/gallery/gallery-slots'
import { normalizeRegionOptions, type OptionChange } from '@/model/institution/options'
import { REJECT_REASON_LENGTH, USUAL_REJECT_REASON } from '@/model/institution/audit/rejection'
import type { UserRole } from '@/model/account/roles'
import { requireAdmin, requireUser, staffRoles } from '../core/access'
import { on } from '../core/calls'
import type { Documents, Stored } from '../core/documents'
import { flag, list, number, oneOf, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, forbidden, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { jsonBytes, MEGABYTE, requireRoom } from '../core/storage-bounds'
import { requireNewest, revisionOf, seenRevision } from '../core/versions'
import { changeOptions, withRenamedOption, type RenamedOption } from '../institutions/option-libraries'
import { HubOptions } from '../institutions/option-library-records'
import { countStars, reviewFigures, starsOfAll, type StarCount } from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'
import { tellAboutDecision } from './decision-notices'
import {
  approveItem,
  changeItem,
  deleteItem,
  dropRejectedChanges,
  rejectItem,
  restoreItem,
  saveItem,
  setItemStatus,
} from './life-cycle'
import { inListOrder, moduleInput, readHubOptions, subInput } from './listing'
import { HubItems, type StoredHubItem } from './records'

const openToStaff = { config: { access: staffRoles } }

/** "" is an empty place of a gallery. */
function picture(value: unknown): MediaValue | undefined {
  const read = value === '' ? '' : normalizeMediaValue(value)
  return read !== null && jsonBytes(read) <= 2000 ? read : undefined
}

function readFields(body: Sent<HubItem>): HubFields {
  return readInput(body, {
    title: text({ min: 1 }),
    title_en: text(),
    subtitle: text(),
    cover_image: value => picture(value) || undefined,
    images: list(picture, { max: 4 * MAX_GALLERY_IMAGES }),
    content: record({ maxBytes: 200_000 }),
    price_text: text(),
    region: text(),
    tags: list(text({ min: 1 })),
    is_recommended: flag(),
    sort_order: number(),
    status: oneOf(['draft', 'pending', 'online', 'offline']),
  })
}

/** Whether there is such an action is checked after the right to change anything. */
const anyAction = text() as (value: unknown) => OptionChange['action'] | undefined

function requireKind(request: FastifyRequest, module: string, sub?: string): void {
  if (!mayManageHubKind(requireUser(request).role, module, sub)) throw forbidden()
}

function staffItem({ version, submitted_by: _, ...item }: Stored<StoredHubItem>, stars: readonly StarCount[]): HubItem {
  const figures = item.sub_category === SPORTS_CLASS && { review_figures: reviewFigures(stars) }
  return { ...item, ...figures, revision: revisionOf(version) }
}

function staffItems(db: Documents, role: UserRole, module: HubModule | null, sub: string | null): Buffer {
  const found = db.collection(HubItems).find({ ...(module && { module }), ...(sub && { sub_category: sub }) })
  const own = found.filter(item => mayManageHubKind(role, item.module, item.sub_category)).sort(inListOrder)
  const stars = starsOfAll(db, 'hubItemId')
  return toJson({ list: own.map(item => staffItem(item, stars.get(item.id) ?? [])) } satisfies HubListAnswer)
}

const routes: Routes = (app, { db, media, notices }) => {
  const items = db.collection(HubItems)
  const forStaff = (item: Stored<StoredHubItem>) => staffItem(item, countStars(db, { hubItemId: item.id }))

  function itemOf(request: FastifyRequest<{ Params: Sent<{ id: number | string }> }>) {
    const item = items.get(readInput(request.params, { id: wholeNumber() }).id)
    if (!item) throw notFound()
    requireKind(request, item.module, item.sub_category)
    return item
  }

  /** Refuses to write over what this person hasn't seen. */
  function change(
    request: FastifyRequest<{ Params: Sent<{ id: number }>; Body: Sent<{ revision?: number }> }>,
    alter: (item: StoredHubItem) => void,
  ): HubItemAnswer {
    const before = itemOf(request)
    const user = requireUser(request)
    requireNewest(db, user, readInput(request.body, { revision: seenRevision }).revision, before.version)
    const item = changeItem(items, before.id, user.id, alter)
    media.deleteRemovedFiles(before, item)
    if (user.role === 'admin') tellAboutDecision(notices, user.id, before, item)
    return { item: forStaff(item) }
  }

  on(app, listEditedServices, openToStaff, async (request, reply) => {
    const { module, sub } = readInput(request.query, { module: optional(moduleInput), sub: optional(subInput) })
    const { role } = requireUser(request)
    return sendJson(reply, db.keepUntilChange([HubItems, Reviews], staffItems, role, module, sub))
  })

  on(app, readEditedService, openToStaff, async request => ({ item: forStaff(itemOf(request)) }))

  on(app, addService, openToStaff, async request => {
    const { sub_category } = readInput(request.body, { sub_category: subInput })
    const { module } = HUB_SUB_MODULES[sub_category]!
    requireKind(request, module, sub_category)
    const item = createBlankHubItem(module, sub_category)
    saveItem(item, readFields(request.body), requireUser(request))
    const others = items.find({ sub_category })
    // The same once more: the answer to the first request was lost.
    const twin = others.find(other => isDeepStrictEqual(readHubFields(other), readHubFields(item)))
    if (twin) return { item: forStaff(twin) }
    requireRoom([...others, item], 50 * MEGABYTE)
    return { item: forStaff(items.insert(item)) }
  })

  on(app, changeService, openToStaff, async request =>
    change(request, item => saveItem(item, readFields(request.body), requireUser(request))),
  )

  on(app, setServiceStatus, async request => {
    const { status } = readInput(request.body, { status: oneOf(['online', 'offline']) })
    return change(request, item => setItemStatus(item, status))
  })
  on(app, approveService, async request => {
    const { seenSubmission } = readInput(request.body, { seenSubmission: optional(text()) })
    if (seenSubmission !== null && seenSubmission !== (itemOf(request).submitted_at ?? '')) throw submittedAnew
    return change(request, approveItem)
  })
  on(app, rejectService, async request => {
    const { reason } = readInput(request.body, { reason: optional(text({ max: REJECT_REASON_LENGTH })) })
    return change(request, item => rejectItem(item, reason || USUAL_REJECT_REASON))
  })
  on(app, dropRefusedChanges, openToStaff, async request => change(request, dropRejectedChanges))
  on(app, deleteService, async request => change(request, deleteItem))
  on(app, restoreService, async request => change(request, restoreItem))

  // --- regions and slogan tags ---------------------------------------------------------------------------------------

  on(app, readEditedServiceOptions, openToStaff, async request => {
    const { module } = readInput(request.query, { module: moduleInput })
    requireKind(request, module)
    return readHubOptions(db, module)
  })

  on(app, changeServiceOptions, openToStaff, async request => {
    const { module, action } = readInput(request.body, { module: moduleInput, action: anyAction })
    requireKind(request, module)
    if (!action.endsWith('Region')) requireAdmin(request)
    const stored = readHubOptions(db, module)
    // In place of an empty library the app shows its built-in regions, so those can be changed too.
    const shown = { ...stored, regionOptions: normalizeRegionOptions(stored.regionOptions) }
    const { libraries, renamed } = changeOptions(shown, request.body)
    requireRoom(libraries, 100_000)
    db.transaction(() => {
      db.write(HubOptions, { ...db.read(HubOptions), [module]: libraries })
      if (renamed) followRename(module, renamed, requireUser(request).id)
    })
    return libraries
  })

  function followRename(module: HubModule, renamed: RenamedOption, by: number): void {
    for (const { id } of items.find({ module })) {
      changeItem(items, id, by, item => {
        for (const version of [item, item.pending_content ?? {}, item.rejected_content ?? {}]) {
          Object.assign(version, withRenamedOption(version, renamed))
          version.content &&= withRenamedOption(version.content, renamed)
        }
      })
    }
  }
}

const submittedAnew = new ApiProblem(409, 'SUBMITTED_ANEW', [
  '内容已重新提交，请重新审核',
  'This was submitted anew. Please check it again',
])

export default routes
