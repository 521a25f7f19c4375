import type { Sent } from '@/base/calls'
import {
  checkServiceReview,
  listOwnSportDesks,
  listServiceReviews,
  listServices,
  readService,
  readServiceOptions,
} from '@/model/hub/calls'
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { SPORTS_CLASS, type HubModule } from '@/model/hub/hub-tables'
import { HubCsConfigs } from '../chat-settings/records'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents, Stored } from '../core/documents'
import { oneOf, optional, readInput, wholeNumber } from '../core/input'
import { forbidden, notFound, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { eligibilityAnswer } from '../reviews/own-reviews'
import {
  chooseReviews,
  countStars,
  publicReview,
  reviewFigures,
  reviewSorts,
  starsOfAll,
  type StarCount,
} from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'
import { inListOrder, moduleInput, readHubOptions, subInput } from './listing'
import { HubItems, type StoredHubItem } from './records'

const SHOWN_REVIEWS = 50

/** What only staff see of an item. */
const HIDDEN = {
  has_pending: undefined,
  pending_content: undefined,
  submitted_at: undefined,
  submitted_by: undefined,
  rejected_content: undefined,
  reject_reason: undefined,
  version: undefined,
}

/** The card of a fitness class shows the figures of its reviews. */
function publicItem(stored: Stored<StoredHubItem>, stars: readonly StarCount[]) {
  const item = { ...stored, ...HIDDEN }
  if (item.sub_category !== SPORTS_CLASS) return item
  const { count, displayRating } = reviewFigures(stars)
  return { ...item, content: { ...item.content, reviewCount: count, rating: displayRating } }
}

function publicItems(db: Documents, module: HubModule, sub: string): Buffer {
  const found = db.collection(HubItems).find({ module, sub_category: sub, status: 'online' })
  const stars = starsOfAll(db, 'hubItemId')
  const list = found.sort(inListOrder).map(item => publicItem(item, stars.get(item.id) ?? []))
  return toJson({ list } satisfies HubListAnswer)
}

const routes: Routes = (app, { db }) => {
  const items = db.collection(HubItems)

  function onlineItemOf(params: Sent<{ id: number | string }>): Stored<StoredHubItem> {
    const { id } = readInput(params, { id: wholeNumber() })
    const item = items.first({ id, status: 'online' })
    if (!item) throw notFound()
    return item
  }

  on(app, listServices, openToAnyone, async ({ query }, reply) => {
    const { module, sub } = readInput(query, { module: moduleInput, sub: subInput })
    return sendJson(reply, db.keepUntilChange([HubItems, Reviews], publicItems, module, sub))
  })

  on(app, readService, openToAnyone, async ({ params }) => {
    const item = onlineItemOf(params)
    return { item: publicItem(item, countStars(db, { hubItemId: item.id })) }
  })

  on(app, listServiceReviews, openToAnyone, async ({ params, query }) => {
    const { sort } = readInput(query, { sort: optional(oneOf(reviewSorts)) })
    const service = { hubItemId: onlineItemOf(params).id }
    return {
      list: chooseReviews(db, service, { sort, limit: SHOWN_REVIEWS }).map(review => publicReview(db, review)),
      stats: reviewFigures(countStars(db, service)),
    }
  })

  on(app, checkServiceReview, async request =>
    eligibilityAnswer(db, request, { hubItemId: onlineItemOf(request.params).id }),
  )

  on(app, listOwnSportDesks, async request => {
    const { id: uid, isSportCsAgent } = requireUser(request)
    if (!isSportCsAgent) throw forbidden()
    const own = db
      .collection(HubCsConfigs)
      .find()
      .filter(({ csConfig }) => csConfig.agentUid === uid)
    const list = own
      .flatMap(({ id }) => items.get(id) ?? [])
      .filter(({ module, status }) => module === 'sport' && status !== 'deleted')
      .map(({ id, title, title_en, sub_category }) => ({
        id,
        title: textFor(request, [title, title_en || title]),
        subCategory: sub_category,
      }))
    return { list }
  })

  on(app, readServiceOptions, openToAnyone, async ({ query }) => {
    const { module } = readInput(query, { module: moduleInput })
    return readHubOptions(db, module)
  })
}

export default routes
