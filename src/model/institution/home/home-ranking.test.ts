/*
 * Pins the numbers behind the home list, from entry price and completeness to the whole score, and
 * the small readers that cards share. Most cases vary one field, so a failure points at one rule.
 */
import { describe, expect, it } from 'vitest'
import {
  institutionStatusText,
  normalizeContentRating,
  parseNumberFromText,
  resolveCardRating,
  stripIntroVideoTags,
} from './card-readers'
import { computeHomeRankingScore, entryPriceRm, scoreInstitutionCompleteness } from './home-ranking'

/**
 * Fills all seven parts of completeness. An empty record counts as a filled tag or teacher, and
 * one written price is enough for the table.
 */
const complete: object = {
  nameZh: '晨光',
  region: '吉隆坡满家乐',
  address: 'Jalan Kiara',
  homeImages: [{ key: 'a.jpg', updatedAt: 0 }],
  homeSlogan: '小班英语',
  intro: '…',
  introImages: ['/a.png'],
  businessHours: '09:00-18:00',
  tuitionTable: { 一周: '', '2周': 'RM 1600' },
  teachers: [{}],
  certTags: [{}],
  classSize: '8',
}

describe('the entry price', () => {
  // USD 300 at 4.7 is 1410, and the fee of RM 200 makes 1610. A currency inside the table beats
  // `tuitionCurrency`, "-" is no price, and fees alone leave Infinity.
  it.each([
    [{ tuitionTable: { '8周': '900', '2周': '1600', '1周': '-' } }, 1600],
    [{ tuitionTable: { 一周: '300' }, tuitionCurrency: 'USD', registrationFee: 'RM 200' }, 1610],
    [{ tuitionTable: { '1周': 'USD300' } }, 1410],
    [{ tuitionTable: { '1周': 'RM 300' }, tuitionCurrency: 'USD' }, 300],
    [{ tuitionWeekPrices: { 三周: '2400' }, bookFee: '100' }, 2500],
    [{ tuition: '一周 USD 300' }, 1410],
    [{ tuition: '面议', registrationFee: 'RM 200' }, Infinity],
    [{ tuitionTable: { '2月': 'RM 1800', '1月': 'RM 980' } }, 980],
    [{}, Infinity],
  ])('of %j', (record, price) => {
    expect(entryPriceRm(record as object)).toBeCloseTo(price, 6)
  })

  it('takes another rate', () => {
    expect(entryPriceRm({ tuition: 'USD 100' }, 4)).toBe(400)
  })
})

it('completeness adds up to exactly 1', () => {
  // Exact equality holds because whole percents are added before the division by 100. Without a
  // price the part worth 20 is lost.
  expect([complete, {}, { ...complete, tuitionTable: { 一周: '-' } }].map(scoreInstitutionCompleteness)).toEqual([
    1, 0, 0.8,
  ])
})

it('the ranking score', () => {
  const score = computeHomeRankingScore({
    ...complete,
    address: '',
    teachers: [],
    reviewCount: 10,
    rating: 4.6,
    homeSloganTags: ['a', 'b', 'c'],
    homeRecommended: true,
    tuitionTable: { '1周': 'USD 300' },
    tuitionCurrency: 'USD',
    registrationFee: 'RM 200',
  })
  // The missing address and teachers cost 15 each.
  expect(score.completenessScore).toBe(0.7)
  // 0.7 × 1.1 / 1.5 + 0.3 × log10(11) / 2.5.
  expect(score.reputationScore).toBeCloseTo(0.6383, 4)
  expect(score.goodReviewScore).toBeCloseTo(0.3471, 4)
  expect(score.total).toBeCloseTo(0.6049, 4)
  // Without reviews the rating of 5 is ignored.
  expect(computeHomeRankingScore({ rating: 5 })).toMatchObject({ reputationScore: 0.35, goodReviewScore: 0 })
  expect(computeHomeRankingScore({ rating: 5, reviewCount: 2 }).reputationScore).toBeCloseTo(0.757, 3)
})

it('numbers and tags that cards read', () => {
  expect(['RM 1,200', 'abc', '1.2.3', null].map(parseNumberFromText)).toEqual([1200, 0, null, null])
  // A blank rating gives way to the score, cut to 5; a 0 stays.
  expect([{ rating: ' ', score: '7' }, { stars: 0 }, {}].map(resolveCardRating)).toEqual([5, 0, null])
  expect([4.86, 7, 'abc', undefined, null].map(value => normalizeContentRating(value))).toEqual([4.9, 5, 4.8, 4.8, 0])
  expect(stripIntroVideoTags(['机构视频', 'a', '', 'Institution video', 'b'])).toEqual(['a', 'b'])
  const texts = [{ status: 'approved', hasPendingUpdate: true }, { status: 'frozen' }, {}].map(institutionStatusText)
  expect(texts).toEqual(['更新审核中', 'frozen', '草稿'])
})
