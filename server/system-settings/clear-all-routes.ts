/** Deletes one kind of record for everybody. Chats and favourites are cleared by their own routes. */
import type { Call } from '@/base/calls'
import { toFlag } from '@/base/fields'
import { clearAllAudits, clearAllReviews, clearAllTestResults } from '@/model/system-settings/calls'
import type { ClearAllAnswer } from '@/model/system-settings/settings-answers'
import { on } from '../core/calls'
import { readInput } from '../core/input'
import type { Routes } from '../core/services'
import { changeItem, dropRejectedChanges, rejectItem } from '../hub/life-cycle'
import { HubItems } from '../hub/records'
import { InstitutionWorkflow } from '../institutions/institution-workflow'
import { Institutions, isWaiting } from '../institutions/records'
import { deleteAppeals } from '../learners/appeals'
import { AssessmentResults } from '../level-test/result-records'
import { ReviewFollowups, Reviews, ReviewsCleared } from '../reviews/records'
import { TemplateSubmissions } from '../teaching-materials/records'

const routes: Routes = (app, services) => {
  const { db, media } = services

  function clearAll(clearing: Call<{ confirm: true }, ClearAllAnswer>, clear: () => Record<string, number>): void {
    on(app, clearing, async ({ body }) => {
      readInput(body, { confirm: value => toFlag(value) || undefined })
      return { counts: db.transaction(clear) }
    })
  }

  function clearReviews() {
    const reviews = db.collection(Reviews)
    for (const { uid, images, videos, audio } of reviews.find()) {
      for (const file of [...images, ...videos, audio]) {
        if (file && media.isUploadOf(uid, file.key)) media.delete(file.key)
      }
    }
    const pendingWipeAt = Date.now()
    db.write(ReviewsCleared, { at: pendingWipeAt })
    return {
      hubReviews: reviews.delete({ institutionId: null }),
      userReviews: reviews.delete({}),
      reviewFollowups: db.collection(ReviewFollowups).delete({}),
      pendingWipeAt,
    }
  }

  function clearListingAudits() {
    const workflow = new InstitutionWorkflow(db)
    const audited = db
      .collection(Institutions)
      .find()
      .filter(each => isWaiting(each) || each.reviewedAt || each.rejectReason)
    for (const institution of audited) workflow.forgetAudits(institution)
    const items = db.collection(HubItems)
    const waiting = items
      .find()
      .filter(({ status, has_pending }) => status !== 'deleted' && (status === 'pending' || has_pending))
    for (const { id } of waiting) changeItem(items, id, null, item => rejectItem(item, ''))
    for (const { id } of items.find()) changeItem(items, id, null, dropRejectedChanges)
    return {
      institutionsPendingCleared: audited.length,
      institutionsApprovedAuditCleared: audited.filter(each => each.status === 'approved' && !isWaiting(each)).length,
      hubPendingCleared: waiting.length,
    }
  }

  clearAll(clearAllReviews, clearReviews)

  clearAll(clearAllTestResults, () => ({ results: db.collection(AssessmentResults).delete({}) }))

  clearAll(clearAllAudits, () => {
    const listings = clearListingAudits()
    const { userReviews, hubReviews, reviewFollowups } = clearReviews()
    return {
      ...listings,
      userReviews: userReviews + hubReviews,
      reviewFollowups,
      idCardAppeals: deleteAppeals(services, {}),
      teachingMaterialReviews: db.collection(TemplateSubmissions).delete({}),
      // Slogans are audited with their school here.
      sloganTagReviews: 0,
    }
  })
}

export default routes
