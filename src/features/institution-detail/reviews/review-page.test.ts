import { expect, test, vi } from 'vitest'
import type { SentReview } from '@/model/reviews/review-answers'
import { fetchInstitutionReviews } from '@/records/reviews/review-calls'
import { fetchReviewPage } from './review-page'

vi.mock('@/records/reviews/review-calls', () => ({ fetchInstitutionReviews: vi.fn() }))

const list = [5, 4].map((rating, id) => ({ id, rating }) as SentReview)

test.each([
  ["the server's", list, { count: 2, displayRating: 4.1 }, 4.1],
  ['that of the page when it holds every review', list, { count: 2 }, 4.5],
  ["the record's when it holds only some", list, { count: 30 }, 3.9],
  ['5 without reviews', [], { count: 0, displayRating: 1 }, 5],
])('the rating is %s', async (_, list, stats, rating) => {
  vi.mocked(fetchInstitutionReviews).mockResolvedValue({ list, stats, hasMore: false })
  expect((await fetchReviewPage(1, 'latest', { rating: 3.9 })).stats.displayRating).toBe(rating)
})

test('a sort that finds nothing gives way to the latest reviews', async () => {
  vi.mocked(fetchInstitutionReviews).mockImplementation(async (_, sort) => {
    return { list: sort === 'latest' ? list : [], stats: { count: 2 }, hasMore: false }
  })
  expect(await fetchReviewPage(1, 'bad', {})).toMatchObject({ sort: 'latest', items: list })
})
