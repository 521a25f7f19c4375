/*
 * Checks which schools are offered for a review and how a sync changes that list. Each test starts
 * as person 1, with storage emptied and then filled with paid orders for schools 7, 8, 8 and 9.
 * Most tests then set a server answer, sync, and read the outcome through `waiting`. The session
 * mock reads one shared object at each call, so a test can change the account in the middle of a
 * request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { emptyReviewForm, type ReviewMode, type ReviewScope } from '@/model/reviews/review-form'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { saveEnrollmentItems } from '../enrollment/enrollment-list'
import {
  listPendingReviews,
  listReviewDrafts,
  readPendingReviewDismissMap,
  wipeLocalReviewData,
} from './pending-reviews'
import { syncPendingReviews } from './pending-sync'
import { buildReviewDraftKey, writeReviewDraft } from './review-drafts'

/**
 * Hoisted because `vi.mock` factories are moved above the imports, where an ordinary constant
 * would not be set yet.
 */
const signedIn = vi.hoisted(() => ({ uid: 1 }))
vi.mock('@/session/session-store', async original => ({
  ...(await original<object>()),
  // Gives "u1" for person 1, the owner under which `pay` saves the orders.
  getUserOwnerKey: () => `u${signedIn.uid}`,
  getCurrentUser: () => signedIn,
}))
vi.mock('@/base/log', () => ({ writeLogLine: () => {} }))
vi.mock('../enrollment/order-sync', () => ({ syncEnrollmentOrders: vi.fn() }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const waiting = (reviews: unknown[] = []) => listPendingReviews(reviews).map(({ institutionId }) => institutionId)
const answerOf = (...ids: number[]) => ({ data: { items: ids.map(institutionId => ({ institutionId })) } })

function saveDraft(uid: number, targetId: number, mode: ReviewMode, scope: ReviewScope): void {
  const draft = { form: emptyReviewForm(), institutionName: '', cover: '', reviewId: 0 }
  writeReviewDraft(buildReviewDraftKey(uid, targetId, mode, scope), draft)
}

function pay(...schools: number[]): void {
  const orders = schools.map((productId, at) => {
    return { id: `o${at}`, type: 'institution', productId, title: `School ${productId}`, status: 'paid' }
  })
  saveEnrollmentItems(orders, 'u1', { skipSync: true })
}

// The uid is put back because the test on a change of account leaves it at 2. School 8 is paid for
// twice, so that the list has a duplicate to merge.
beforeEach(() => {
  signedIn.uid = 1
  for (const key of storage.keys()) storage.remove(key)
  pay(7, 8, 8, 9)
})

test('only a person’s own first review of a school takes it off the list, and a service is never taken for a school', () => {
  saveDraft(1, 7, 'write', 'institution')
  saveDraft(1, 8, 'write', 'hub')
  saveDraft(1, 8, 'followup', 'institution')
  saveDraft(2, 8, 'write', 'institution')
  // School 7 has a begun first review and 9 a finished one. For 8 there are only a draft about the
  // service with that number, a follow-up and another person's draft, none of which count.
  expect(waiting([{ institution_id: 9 }])).toEqual([8])
  // The drafts were saved without names. School 7 gets its name from the paid order, while nothing
  // on the phone knows service 8.
  const drafts = listReviewDrafts().map(({ scope, targetId, institutionName }) => [scope, targetId, institutionName])
  expect(drafts.sort()).toEqual([
    ['hub', 8, ''],
    ['institution', 7, 'School 7'],
  ])
})

test('the server’s list decides; what leaves it is dismissed for good, and reported', async () => {
  setServer(() => answerOf(7, 8))
  await syncPendingReviews([])
  expect(listPendingReviews([]).map(({ institutionName }) => institutionName)).toEqual(['School 7', 'School 8'])
  setServer(() => ({ data: { items: [{ institutionId: 8, isOffline: true }] } }))
  // Two syncs, because a dismissal is settled when an answer arrives and can only be reported by a
  // later request: `exchange` reads the dismissals before it asks.
  await Promise.all([syncPendingReviews([]), syncPendingReviews([])])
  expect(requests[1]!.data).toMatchObject({ removed: [{ institutionId: 7 }] })
  // It can't be reviewed while it is offline, and comes back with its school.
  expect(waiting()).toEqual([])
  wipeLocalReviewData()
  // With the server's list gone, the paid orders 7, 8 and 9 decide again. The dismissal of 7
  // outlives the wipe; 9 was never on the server's list, so it was never dismissed.
  expect(waiting().sort()).toEqual([8, 9])
})

test('a school that is paid for after the last sync waits at once', async () => {
  setServer(() => answerOf(8))
  await syncPendingReviews([])
  pay(7, 8, 9, 10)
  // Schools 7 and 9 were paid for before the sync, so their absence from the answer holds. School
  // 10 is not among the stored `paidIds` and goes in front of the listed ones.
  expect(waiting()).toEqual([10, 8])
  expect(waiting([{ institutionId: 10 }])).toEqual([8])
})

test('after a failed sync the list is only read, which dismisses nothing', async () => {
  setServer(() => answerOf(7, 8))
  await syncPendingReviews([])
  // Only the merging request fails. The plain list still answers, and 7 disappears from view
  // without being dismissed.
  setServer(({ path }) => (path.endsWith('/sync') ? noNetwork() : answerOf(8)))
  await syncPendingReviews([])
  expect([waiting(), readPendingReviewDismissMap().size]).toEqual([[8], 0])
})

test('an answer that comes after a change of account is dropped', async () => {
  setServer(() => {
    signedIn.uid = 2
    return answerOf(7)
  })
  await syncPendingReviews([])
  // The prefix covers the keys of both accounts, so the answer must have been stored for neither.
  expect(storage.keys().filter(key => key.startsWith('pending_reviews'))).toEqual([])
})
