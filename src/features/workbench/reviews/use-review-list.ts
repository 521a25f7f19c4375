import { computed, ref, watch } from 'vue'
import type { ApiError } from '@/api/api-error'
import { writeLogLine } from '@/base/log'
import { firstCodePoints } from '@/base/text'
import { AUDIT_SEARCH_LENGTH } from '@/model/reviews/audit-answers'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { wordsOf } from '@/ui/use-action'
import { useWorkList } from '../shell/use-work-list'
import { useWorkbench } from '../shell/workbench'
import { fetchAuditReviews, type AuditReviewItem } from './audit-reviews'
import { withoutRemovedFiles } from './removed-files'

const SEARCH_AFTER_MS = 350
const REPLY_FILTERS = {
  all: 'replyAll',
  pending: 'replyPending',
  approved: 'replyApproved',
  rejected: 'replyRejected',
} as const
const EMPTY_TEXTS = {
  user: { pending: '暂无待审核内容', approved: '暂无已通过评价', rejected: '暂无已驳回评价', all: '暂无评价记录' },
  merchant: {
    pending: '暂无待审机构回复',
    approved: '暂无已通过机构回复',
    rejected: '暂无已驳回机构回复',
    all: '暂无机构回复记录',
  },
}

/** Its toast stays longer than the loader's own, so it is shown here. */
function tellFailure(error: unknown): '' {
  if ((error as ApiError).statusCode === 503) return ''
  showToast(firstCodePoints(wordsOf(error), 40) || '加载失败', { duration: 3200 })
  writeLogLine('error', 'workbench', 'loadAuditList', error)
  return ''
}

export function useReviewList() {
  const { workSub, reviewAuditKind, auditFilter, auditSearchQuery, auditPage } = useWorkbench().place
  const { later } = usePageTimers()
  const isSupported = computed(() => workSub.value.kind === 'institution')

  const typed = () => firstCodePoints(auditSearchQuery.value.trim(), AUDIT_SEARCH_LENGTH)
  const searched = ref(typed())
  watch(typed, (text, _, onCleanup) => onCleanup(later(() => (searched.value = text), SEARCH_AFTER_MS)))

  const query = computed(() =>
    reviewAuditKind.value === 'user'
      ? { filter: auditFilter.value, q: searched.value }
      : { filter: REPLY_FILTERS[auditFilter.value], q: '' },
  )
  const total = ref<number>()
  async function fetchPage(isCurrent: () => boolean): Promise<readonly AuditReviewItem[]> {
    if (!isSupported.value) return []
    const { reviews, count } = await fetchAuditReviews(query.value.filter, query.value.q, auditPage.value)
    if (isCurrent()) total.value = count
    return reviews
  }
  const { entries, state, reload } = useWorkList(fetchPage, {
    key: () => [isSupported.value, query.value, auditPage.value],
    failureToast: tellFailure,
  })

  function searchNow(): void {
    searched.value = typed()
    void reload()
  }

  const emptyHint = computed(() =>
    query.value.q ? '未找到匹配评价' : EMPTY_TEXTS[reviewAuditKind.value][auditFilter.value],
  )

  return {
    isSupported,
    entries: computed(() => entries.value.map(withoutRemovedFiles)),
    total,
    state,
    emptyHint,
    reload,
    searchNow,
  }
}
