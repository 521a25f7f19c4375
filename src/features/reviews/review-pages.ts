/** What the review pages have in common. */
import type { ApiError } from '@/api/api-error'
import { firstText } from '@/base/fields'
import { getAppLocale, localText } from '@/locale/lookup'
import type { ReviewMode, ReviewScope } from '@/model/reviews/review-form'
import { reviewDateInLocale } from '@/model/reviews/review-text'
import { formatReviewDateText } from '@/model/reviews/reviews'
import { pushPage, type PageQuery } from '@/phone/pages'
import { buildReviewWriteReturnUrl } from '@/session/login-redirect'

/** From the leading digits; 0 when there is no valid one. */
export function targetIdOf({ id = '' }: PageQuery): number {
  return Math.max(0, parseInt(id, 10) || 0)
}

/** For `.catch`: what is gone is an answer, while any other failure is worth another try. */
export function nullWhenGone(error: ApiError): null {
  if (error.statusCode !== 404) throw error
  return null
}

export function targetNameOf(target: unknown): string {
  return localText([firstText(target, 'nameZh', 'name'), firstText(target, 'name', 'nameZh')])
}

export function shownDate(time: string | number): string {
  return reviewDateInLocale(formatReviewDateText(time), getAppLocale())
}

export function openWritePage(id: number, how: { scope?: ReviewScope; mode?: ReviewMode; reviewId?: unknown } = {}) {
  void pushPage(buildReviewWriteReturnUrl(id, how.scope, how.mode, String(how.reviewId ?? '')))
}
