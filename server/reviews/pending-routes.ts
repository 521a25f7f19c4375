/** The schools that a family has paid for and not reviewed. The orders decide, not the items that a phone sends along. */
import type { FastifyRequest } from 'fastify'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { listPendingReviews, mergePendingReviews } from '@/model/reviews/calls'
import type { PendingReviewItem, PendingReviewsAnswer } from '@/model/reviews/review-answers'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { list, optional, readInput, record, wholeNumber } from '../core/input'
import { textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { Orders } from '../enrollment/records'
import { institutionNames } from '../institutions/institution-contents'
import { Institutions } from '../institutions/records'
import { PendingReviewDismissals, Reviews, ReviewsCleared } from './records'

const routes: Routes = (app, { db, deletion }) => {
  const dismissals = db.collection(PendingReviewDismissals)
  const institutions = db.collection(Institutions)

  deletion.cleanUpBy(uid => dismissals.delete({ uid }))

  function pendingReviewsOf(request: FastifyRequest): PendingReviewsAnswer {
    const uid = requireUser(request).id
    const dismissed = dismissals.find({ uid }).map(({ institutionId, removedAt }) => ({ institutionId, removedAt }))
    const reviewed = db.collection(Reviews).pick(['institutionId'], { uid })
    const settled = new Set([...dismissed, ...reviewed].map(each => each.institutionId))
    const orders = db.collection(Orders)
    const paid = orders.pick(['id', 'productId', 'paidAt'], { uid, status: 'paid', type: 'institution' })
    const items: PendingReviewItem[] = []
    for (const { id, productId } of paid.sort((a, b) => b.paidAt! - a.paidAt! || b.id - a.id)) {
      const institutionId = Number(productId) || 0
      const status = institutions.get(institutionId)?.status ?? 'deleted'
      if (settled.has(institutionId) || status === 'deleted') continue
      settled.add(institutionId)
      const { subtitle, line } = orders.get(id)!
      const institutionName = textFor(request, institutionNames(db, institutionId))
      const cover = coerceMediaValueOrEmpty(line.cover)
      items.push({ institutionId, institutionName, cover, subtitle, isOffline: status !== 'approved' })
    }
    return { items, dismissed, pendingWipeAt: db.read(ReviewsCleared).at }
  }

  on(app, listPendingReviews, async request => pendingReviewsOf(request))

  on(app, mergePendingReviews, async request => {
    const uid = requireUser(request).id
    const { removed } = readInput(request.body, { removed: optional(list(record(), { max: 1000 })) })
    db.transaction(() => {
      for (const entry of removed ?? []) {
        const sent = readInput(entry, { institutionId: wholeNumber(), removedAt: wholeNumber() })
        const { institutionId } = sent
        // At most one for each school that exists, so that a phone can't fill the database.
        const isNew = institutions.count({ id: institutionId }) && !dismissals.count({ uid, institutionId })
        if (isNew) dismissals.insert({ uid, ...sent })
      }
    })
    return pendingReviewsOf(request)
  })
}

export default routes
