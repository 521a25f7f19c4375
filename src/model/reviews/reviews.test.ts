import { expect, it } from 'vitest'
import { reviewRejectReasonLabel } from './reject-reasons'
import { reviewSortTabs } from './review-sorts'
import { formatReviewDateText, normalizeReviewRecord } from './reviews'

const raw = {
  id: 7,
  user_uid: '57',
  rating: '4.5',
  content: ' 老师很耐心\n',
  images: [
    'uploads/1.jpg',
    { url: 'https://a.test/b.jpg' },
    { key: '2.png', updatedAt: 9 },
    { key: '/c.png' },
    '',
    null,
  ],
  audio_url: '/d.mp3',
  merchant_reply: ' 谢谢 ',
  is_student_review: 1,
  adminWeight: '',
  admin_weight: '0.5',
  created_at: '2025-12-01 8:30:12',
  updatedAt: '',
  updated_at: '2025-12-02',
  followups: [{ id: 1, content: '再来', created_at: '2026-01-02T10:00:00Z', extra: true }, null],
  followupDaysLeft: null,
}

it('a review is read under both names of its fields', () => {
  const review = normalizeReviewRecord(raw)
  expect(review).toMatchObject({
    nickname: '用户57',
    rating: 4.5,
    starsDisplay: '★★★★⯨',
    content: ' 老师很耐心\n',
    images: [{ key: 'uploads/1.jpg', updatedAt: 0 }, 'https://a.test/b.jpg', { key: '2.png', updatedAt: 0 }, '/c.png'],
    audioUrl: '/d.mp3',
    merchantReply: '谢谢',
    isStudentReview: true,
    adminWeight: 0.5,
    translationStatus: 'pending',
    merchantReplyTranslationStatus: '',
    createdAt: '2025年12月1日 08:30',
    updatedAt: '2025年12月2日',
    followups: [{ id: 1, extra: true, translationStatus: 'pending', createdAt: '2026年1月2日 10:00' }],
    followupOpen: true,
    followupDaysLeft: 0,
  })
  expect(review?.followups).toHaveLength(1)
  expect(normalizeReviewRecord(review)).toEqual(review)
  expect([null, 'x', []].map(normalizeReviewRecord)).toEqual([null, null, null])
})

it('an anonymous author stays unknown', () => {
  const author = { nickname: 'Ann', userPhone: '0123', avatar: { key: 'a.jpg' }, isAnonymous: false }
  expect(normalizeReviewRecord(author)).toMatchObject({ nickname: 'Ann', phone: '0123', avatar: { key: 'a.jpg' } })
  expect(normalizeReviewRecord({ ...author, is_anonymous: true })).toMatchObject({
    nickname: '匿名用户',
    phone: '',
    userPhone: '',
    avatar: '',
  })
  expect(normalizeReviewRecord({ userUid: 0 })?.nickname).toBe('用户')
})

it.each([
  ['2025-03-04T9:05:33Z', '2025年3月4日 09:05'],
  [' 2025年3月4日 9点 ', '2025年3月4日 9点'],
  [new Date(2025, 2, 4, 9, 5), '2025年3月4日 09:05'],
  [new Date(2025, 2, 4).getTime(), '2025年3月4日 00:00'],
  ['March 4, 2025 21:05', '2025年3月4日 21:05'],
  ['昨天', '昨天'],
  ['', ''],
  [null, ''],
])('the date %j', (value, text) => {
  expect(formatReviewDateText(value)).toBe(text)
})

it('reasons of a rejection', () => {
  const labels = [[8, ' 图片模糊 '], ['8'], [11, '重复'], [11], [1, '图片模糊'], [12], [null]]
  expect(labels.map(([code, custom]) => reviewRejectReasonLabel(code, custom))).toEqual([
    '图片模糊',
    '手动输入驳回原因',
    '重复',
    '其它',
    '包含辱骂、脏话、人身攻击或不文明用语',
    '',
    '',
  ])
  expect(normalizeReviewRecord({ rejectReasonCode: 8, rejectReasonCustom: ' a ' })?.rejectReasonLabel).toBe('a')
})

it('orders of a list are named in the language of the page', () => {
  const firstLabel = (locale?: string) => reviewSortTabs(locale, key => key)[0]?.label
  expect([firstLabel(), firstLabel('en-US'), firstLabel('en')]).toEqual(['最新', '最新', 'instDetail.reviewSortLatest'])
})
