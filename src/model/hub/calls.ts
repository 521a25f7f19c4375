/** What families and staff ask about services: rooms, trips, trainers, ... */
import { call, type NoFields } from '@/base/calls'
import type { OptionChange } from '../institution/options'
import type { HubReviewListAnswer, ReviewEligibility } from '../reviews/review-answers'
import type { ReviewSort } from '../reviews/review-sorts'
import type { HubAppOptions, HubItemAnswer, HubListAnswer, SportCsHubsAnswer } from './hub-answers'
import type { HubItem } from './hub-items'

/** Keys of a section and of a kind, as records name them. */
interface OfKind {
  module: string
  sub: string
}
interface OfService {
  id: number | string
}

export const listServices = call<OfKind, HubListAnswer>('GET', '/hub/public')
export const readService = call<OfService, HubItemAnswer>('GET', '/hub/public/:id')
export const listServiceReviews = call<OfService & { sort?: ReviewSort }, HubReviewListAnswer>(
  'GET',
  '/hub/public/:id/reviews',
)
/** Whether the caller may review it. */
export const checkServiceReview = call<OfService, ReviewEligibility>('GET', '/hub/public/:id/reviews/eligibility')

/** Those whose chats the caller answers. */
export const listOwnSportDesks = call<NoFields, SportCsHubsAnswer>('GET', '/cs/sport/hub-items')

// --- by staff --------------------------------------------------------------------------------------------------------

/** Of every status. */
export const listEditedServices = call<Partial<OfKind>, HubListAnswer>('GET', '/admin/hub/items')
export const readEditedService = call<OfService, HubItemAnswer>('GET', '/admin/hub/items/:id')

/** What others than administrators save waits for a review. */
export const addService = call<HubItem, HubItemAnswer>('POST', '/admin/hub/items')
export const changeService = call<HubItem & { id: number }, HubItemAnswer>('PUT', '/admin/hub/items/:id')

/** `revision` is that of the service as the caller has seen it. */
interface Step {
  id: number
  revision?: number
}
export const setServiceStatus = call<Step & { status: 'online' | 'offline' }, HubItemAnswer>(
  'PATCH',
  '/admin/hub/items/:id/status',
)
/** `seenSubmission` is the item's `submitted_at`, "" without one: what was submitted since, nobody has looked at. */
export const approveService = call<Step & { seenSubmission: string }, HubItemAnswer>(
  'POST',
  '/admin/hub/items/:id/approve',
)
export const rejectService = call<Step & { reason: string }, HubItemAnswer>('POST', '/admin/hub/items/:id/reject')
/** By whoever made the changes that were not approved. */
export const dropRefusedChanges = call<Step, HubItemAnswer>('DELETE', '/admin/hub/items/:id/rejected')
export const deleteService = call<Step, HubItemAnswer>('DELETE', '/admin/hub/items/:id')
/** Back to the status that it had. */
export const restoreService = call<Step, HubItemAnswer>('PATCH', '/admin/hub/items/:id/restore')

// --- regions and slogan tags of a section ----------------------------------------------------------------------------

export const readServiceOptions = call<{ module: string }, HubAppOptions>('GET', '/hub/app-options')
export const readEditedServiceOptions = call<{ module: string }, HubAppOptions>('GET', '/admin/hub/app-options')
export const changeServiceOptions = call<OptionChange & { module: string }, HubAppOptions>(
  'PATCH',
  '/admin/hub/app-options',
)
