import { SPORTS_CLASS } from '@/model/hub/hub-tables'
import type { HubItemAnswer, HubListAnswer, SportCsHubsAnswer } from '@/model/hub/hub-answers'
import type { HubReviewListAnswer } from '@/model/reviews/review-answers'
import { HubCsConfigs } from '../chat-settings/records'
import { requireUser } from '../core/access'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, wholeNumber } from '../core/input'
import { forbidden, notFound, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { eligibilityAnswer } from '../reviews/own-reviews'
import { chooseReviews, countStars, publicReview, reviewFigures, reviewSorts } from '../reviews/public-reviews'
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

const routes: Routes = (app, { db }) => {
  const items = db.collection(HubItems)

  function onlineItemOf(params: unknown): Stored<StoredHubItem> {
    const { id } = readInput(params, { id: wholeNumber() })
    const item = items.first({ id, status: 'online' })
    if (!item) throw notFound()
    return item
  }

  /** The card of a fitness class shows the figures of its reviews. */
  function publicItem(stored: Stored<StoredHubItem>) {
    const item = { ...stored, ...HIDDEN }
    if (item.sub_category !== SPORTS_CLASS) return item
    const { count, displayRating } = reviewFigures(countStars(db, { hubItemId: item.id }))
    return { ...item, content: { ...item.content, reviewCount: count, rating: displayRating } }
  }

  app.get('/hub/public', async ({ query }) => {
    const { module, sub } = readInput(query, { module: moduleInput, sub: subInput })
    const list = items.find({ module, sub_category: sub, status: 'online' }).sort(inListOrder).map(publicItem)
    return { list } satisfies HubListAnswer
  })

  app.get('/hub/public/:id', async ({ params }) => ({ item: publicItem(onlineItemOf(params)) }) satisfies HubItemAnswer)

  app.get('/hub/public/:id/reviews', async ({ params, query }) => {
    const { sort } = readInput(query, { sort: optional(oneOf(reviewSorts)) })
    const service = { hubItemId: onlineItemOf(params).id }
    return {
      list: chooseReviews(db, service, { sort, limit: SHOWN_REVIEWS }).map(review => publicReview(db, review)),
      stats: reviewFigures(countStars(db, service)),
    } satisfies HubReviewListAnswer
  })

  app.get('/hub/public/:id/reviews/eligibility', { config: { access: 'user' } }, async request =>
    eligibilityAnswer(db, request, { hubItemId: onlineItemOf(request.params).id }),
  )

  app.get('/cs/sport/hub-items', async request => {
    const { id: uid, isSportCsAgent } = requireUser(request)
    if (!isSportCsAgent) throw forbidden()
    const list = items
      .find({ module: 'sport' })
      .filter(
        ({ id, status }) => status !== 'deleted' && db.collection(HubCsConfigs).get(id)?.csConfig.agentUid === uid,
      )
      .map(({ id, title, title_en, sub_category }) => ({
        id,
        title: textFor(request, [title, title_en || title]),
        subCategory: sub_category,
      }))
    return { list } satisfies SportCsHubsAnswer
  })

  app.get('/hub/app-options', async ({ query }) => {
    const { module } = readInput(query, { module: moduleInput })
    return readHubOptions(db, module)
  })
}

export default routes
