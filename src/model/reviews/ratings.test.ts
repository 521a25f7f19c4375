import { afterEach, describe, expect, it } from 'vitest'
import { applyLocale } from '@/locale/lookup'
import {
  buildRatingStarString,
  buildRatingSummary,
  computeWeightedDisplayRating,
  formatRatingDecimal,
  formatRatingNumber,
  formatRatingStarsText,
  formatReviewCountText,
  pickInstitutionReviewStats,
  ratingLevelWord,
  ratingStarFillPercent,
  resolveDisplayRating,
} from './ratings'

afterEach(() => applyLocale('zh-Hans'))

describe('the rating of an institution', () => {
  it.each([
    ['without reviews', {}, 5],
    ['of five reviews is their mean', { count: 5, sumRating: 15 }, 3],
    ['counts only those with stars', { count: 6, ratedCount: 5, sumRating: 18 }, 3.6],
    ['of a few more leans on the prior', { count: '6', sumRating: '18' }, 4.4],
    ['gives way where many are low', { count: 40, sumRating: 120, lowCount: 20 }, 3.4],
    ['never lifts a good mean', { count: 100, sumRating: 470, weightTotal: 100 }, 4.7],
  ])('%s', (_, stats, rating) => expect(computeWeightedDisplayRating(stats)).toBe(rating))

  it.each([
    [{ displayRating: 4.2 }, 5],
    [{ count: 9, displayRating: null, rating: '4.24' }, 4.2],
    [{ count: 9, displayRating: '', rating: 4 }, 5],
    [{ count: 5, sumRating: 15, displayRating: 4.2 }, 3],
    [{ count: 5, sumRating: 5, displayRating: 4.2 }, 4.2],
  ])('of %j is shown as %d', (stats, rating) => expect(resolveDisplayRating(stats)).toBe(rating))

  it('is shown from five rated reviews on', () => {
    expect(buildRatingSummary({ count: 10, ratedCount: 4, rating: 4 }, { locale: 'en-US' })).toMatchObject({
      ratingIsNewListing: true,
      recommendPct: null,
      socialProofPrimary: 'New',
    })
    expect(buildRatingSummary(null).socialProofPrimary).toBe('新入驻')
    expect(buildRatingSummary({ reviewCount: 8, goodCount: 7, rating: 4.6 })).toEqual({
      showRating: true,
      ratingIsNewListing: false,
      rating: 4.6,
      ratingNum: '4.6',
      ratingDisplay: '★★★★⯨',
      recommendPct: 88,
      recommendLabel: '88%家长推荐',
      socialProofPrimary: '4.6',
      socialProofSecondary: '88%家长推荐',
    })
    const recommend = (stats: object) => buildRatingSummary({ count: 8, rating: 4.6, ...stats }).recommendPct
    expect([recommend({ recommendPct: '101' }), recommend({ recommendPct: '' }), recommend({ goodCount: 0 })]).toEqual([
      100, 90, 0,
    ])
  })

  it('is drawn in half stars', () => {
    expect([3.74, 0.1, 'x'].map(buildRatingStarString)).toEqual(['★★★⯨☆', '⯨☆☆☆☆', '★★★★★'])
    expect([0, 1, 3, 4, 5, 6].map(star => ratingStarFillPercent(3.5, star))).toEqual([0, 100, 100, 50, 0, 0])
    expect([1, 1.5, 4, 4.3].map(ratingLevelWord)).toEqual(['很差', '较差', '满意', '超赞'])
    expect([formatRatingStarsText(4.1), formatRatingDecimal(4.1), formatRatingDecimal(4.5)]).toEqual([
      '4星',
      '4.0',
      '4.5',
    ])
    expect([0, 4, '4.65', 'x'].map(formatRatingNumber)).toEqual(['--', '4.0', '4.7', '--'])
  })
})

it('counts reviews in the language of the moment', () => {
  expect(formatReviewCountText('12.9')).toBe('12条评论')
  applyLocale('en')
  expect(formatReviewCountText(-1)).toBe('0 reviews')
})

it('hands on the figures that a record holds', () => {
  expect(pickInstitutionReviewStats({ reviewCount: '7.5', displayRating: null, rating: 4 })).toEqual({
    count: 7,
    displayRating: 4,
  })
  expect(pickInstitutionReviewStats({ reviewsCount: 0, rating: '' })).toEqual({ count: 0 })
  for (const bad of [null, {}, { reviewCount: '' }, { reviewCount: -1 }])
    expect(pickInstitutionReviewStats(bad)).toBeNull()
})
