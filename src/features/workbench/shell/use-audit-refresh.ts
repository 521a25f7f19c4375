import { onScopeDispose, ref, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { atLeastZero } from '@/base/fields'
import { latestOnly } from '@/base/latest'
import { countWaitingAppeals } from '@/model/learners/calls'
import type { AdminAuditPendingCounts } from '@/model/reviews/audit-answers'
import { markAdminListsStale, readAdminAuditPendingCounts } from '@/records/staff/admin-lists'
import { send } from '@/session/auth-request'
import { refreshNotificationSummary } from '@/shell/push/notices'

const FRESH_FOR_MS = 15_000

export interface OpenList {
  /** Resolves once the newest request has been answered. */
  reload(): Promise<void>
  hasEntries(): boolean
  isLoading(): boolean
}

/** The counts of what waits, and the list of the open panel. */
export function useAuditRefresh() {
  const pendingCounts = shallowRef<AdminAuditPendingCounts>({})
  const appealPendingCount = ref(0)
  const openList = shallowRef<OpenList | null>(null)
  const latestAppealCount = latestOnly()
  let refreshedAt = 0
  let counting = Promise.resolve()

  /** One after the other, so that the counts from before a decision never replace those after it. */
  function refreshCounts(): Promise<void> {
    refreshedAt = Date.now()
    counting = counting.then(async () => {
      await refreshNotificationSummary()
      pendingCounts.value = readAdminAuditPendingCounts()
    })
    return counting
  }

  // The badge of the messages tab is counted anew by others, too.
  onScopeDispose(appEventBus.on('ADMIN_AUDIT_COUNTS_UPDATED', counts => (pendingCounts.value = counts)))

  async function loadAppealPendingCount(): Promise<void> {
    const isCurrent = latestAppealCount.begin()
    const answer = await send(countWaitingAppeals).catch(() => null)
    if (!isCurrent()) return
    appealPendingCount.value = atLeastZero(answer?.pending)
    appEventBus.emit('APPEAL_PENDING_COUNT_UPDATED', appealPendingCount.value)
  }

  /** Call it before opening a page on which something may be decided: the way back then loads everything anew. */
  function markStale(): void {
    refreshedAt = 0
    markAdminListsStale()
  }

  async function refreshAdminAudit(): Promise<void> {
    await Promise.all([refreshCounts(), openList.value?.reload()])
  }

  function maybeRefreshAdminAudit(): void {
    const isFresh = Date.now() - refreshedAt < FRESH_FOR_MS && openList.value?.hasEntries()
    if (isFresh) pendingCounts.value = readAdminAuditPendingCounts()
    else void refreshAdminAudit()
  }

  return {
    pendingCounts,
    appealPendingCount,
    openList,
    refreshCounts,
    loadAppealPendingCount,
    refreshAdminAudit,
    maybeRefreshAdminAudit,
    markStale,
  }
}
