import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { normalizeReviewRecord } from '@/model/reviews/reviews'
import { useMerchantReviews } from './use-merchant-reviews'

vi.mock('@/session/session-store', () => ({ getUserOwnerKey: () => 'u1', getCurrentUser: () => ({}) }))
vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))
vi.mock('@/phone/pages', () => ({ onPageUnload: vi.fn() }))
vi.mock('@/shell/push/on-push-about', () => ({ onPushAbout: vi.fn() }))

test('a reply outlasts a slip beside its sheet, but neither a cancel nor a newer one', () => {
  const { reply, openReply, dropReply } = effectScope().run(() => useMerchantReviews(1))!
  const review = normalizeReviewRecord({ id: 7, rating: 5, merchantReply: '谢谢' })!
  const typeAndSlip = () => {
    openReply(review)
    Object.assign(reply.value, { content: '谢谢您的信任', isOpen: false })
  }
  const reopened = (opened = review) => {
    openReply(opened)
    return reply.value.content
  }
  typeAndSlip()
  expect([reopened(), reopened({ ...review, merchantReply: '已改' })]).toEqual(['谢谢您的信任', '已改'])
  typeAndSlip()
  dropReply()
  expect(reopened()).toBe('谢谢')
})
