/** The tabs over a list of reviews. */
import type { MessageKey } from '@/locale/lookup'

const SORT_TABS = [
  { key: 'latest', label: '最新', message: 'instDetail.reviewSortLatest' },
  { key: 'good', label: '好评', message: 'instDetail.reviewSortGood' },
  { key: 'bad', label: '差评', message: 'instDetail.reviewSortBad' },
  { key: 'with_image', label: '有图', message: 'instDetail.reviewSortWithImage' },
  { key: 'with_video', label: '视频', message: 'instDetail.reviewSortWithVideo' },
  { key: 'with_followup', label: '追评', message: 'instDetail.reviewSortWithFollowup' },
] as const

/** What review lists send as their order. */
export type ReviewSort = (typeof SORT_TABS)[number]['key']

export function reviewSortTabs(
  locale = 'zh-Hans',
  translate?: (key: MessageKey) => string,
): { key: ReviewSort; label: string }[] {
  return SORT_TABS.map(({ key, label, message }) => ({
    key,
    label: locale === 'en' && translate ? translate(message) : label,
  }))
}
