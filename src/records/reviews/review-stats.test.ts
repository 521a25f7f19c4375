/*
 * Checks that review figures kept apart from the lists are merged, filled into rows and announced
 * as they should be. Figures are recorded for school 5, then read back through a cached list, a
 * bare row or the event that pages listen to. The stored figures are removed before each test,
 * because they would otherwise carry over.
 */
import { beforeEach, expect, it } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { storage } from '@/phone/storage/storage'
import { cacheHomeInstitutionList, readCachedHomeInstitutionList } from '../institutions/home-list'
import { applyLiveReviewStatsToList, recordInstitutionReviewStats, recordListReviewStats } from './review-stats'

beforeEach(() => storage.remove('home_institutions_live_stats_v1'))

it('puts the newest figures into a cached list', async () => {
  const rows = [{ id: 5, name: 'Oak', reviewCount: 3, rating: 4.1, ratingNum: '4.1' }, { id: 6 }]
  recordListReviewStats(rows)
  await cacheHomeInstitutionList(rows)
  // The id may be a string, 4.9 reviews are cut down to 4, and `avgRating` stands in for both
  // ratings.
  recordInstitutionReviewStats('5', { count: 4.9, avgRating: 4.4 })
  const cached = readCachedHomeInstitutionList()
  expect(cached).toEqual([{ id: 5, name: 'Oak' }, { id: 6 }])
  expect(applyLiveReviewStatsToList(cached)).toEqual([
    { id: 5, name: 'Oak', reviewCount: 4, rating: 4.4, displayRating: 4.4 },
    { id: 6 },
  ])
  // A count of 0 is a figure and stays, while an empty string counts as lacking and is filled in.
  expect(applyLiveReviewStatsToList([{ id: 5, reviewCount: 0, rating: '' }])).toEqual([
    { id: 5, reviewCount: 0, rating: 4.4, displayRating: 4.4 },
  ])
})

it('keeps a rating that the newer figures leave out', () => {
  recordInstitutionReviewStats(5, { reviewCount: 3, displayRating: 4.8 })
  // The first row changes the count and keeps 4.8. The second has no figures and is passed over;
  // read as figures, it would set the count to 0.
  recordListReviewStats([
    { id: 5, reviewCount: 4 },
    { id: 5, name: 'light' },
  ])
  expect(applyLiveReviewStatsToList([{ id: 5 }])).toMatchObject([{ reviewCount: 4, rating: 4.8, displayRating: 4.8 }])
})

it('tells the pages that show the school', () => {
  const events: unknown[] = []
  appEventBus.on('institution_review_stats_changed', event => events.push(event))
  // "x" gives no id, so nothing is announced for it. The next call shows that a count below zero
  // becomes 0.
  recordInstitutionReviewStats('x', { count: 1 })
  recordInstitutionReviewStats(5, { count: -1 })
  expect(events).toEqual([{ id: 5, reviewCount: 0, rating: null, displayRating: null }])
})

it('never stores a list without schools over one that has some', async () => {
  await cacheHomeInstitutionList([{ id: 5 }])
  await cacheHomeInstitutionList([{}])
  expect(readCachedHomeInstitutionList()).toEqual([{ id: 5 }])
})
