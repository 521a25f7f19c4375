import { computed, ref, shallowReactive } from 'vue'
import { atLeastZero } from '@/base/fields'
import { countAssistRequests } from '@/model/arrival-card/calls'
import { onPageHide, onPageShow } from '@/phone/pages'
import { readAdminAuditPendingCounts } from '@/records/staff/admin-lists'
import type { MsgHubSection } from '@/routes/page-table'
import { send } from '@/session/auth-request'
import { consumePendingMsgHubSection } from '@/session/message-hub'
import { onAppEvent } from '../use-app-event'
import type { Viewer } from '../viewer'
import type { DockedView } from './docked-views'

export type Section = 'cs' | MsgHubSection

const fetchMdacSubmitPendingCount = () => send(countAssistRequests)

/** An administrator's three sections with their counts. Everybody else stays in "cs". */
export function useSections({ isAdmin }: Viewer, { onDockOpened }: { onDockOpened: () => void }) {
  const section = ref<Section>('cs')
  /** False from a hide until the tab has settled again. */
  const isAwake = ref(false)
  const activeDock = computed(() => (isAwake.value && section.value !== 'cs' ? section.value : null))
  const views = shallowReactive<Partial<Record<MsgHubSection, DockedView | null>>>({})
  const auditPendingCount = ref(0)
  const mdacSubmitPendingCount = ref(0)

  function setMsgHubSection(target: Section): void {
    if (!isAdmin || target === section.value) return
    section.value = target
    isAwake.value = true
    if (target !== 'cs') onDockOpened()
  }

  /** For anybody else the request stays stored: an administrator may sign in next. */
  function applyPendingMsgHubSection(): void {
    const asked = isAdmin ? consumePendingMsgHubSection() : 'cs'
    if (asked !== 'cs') setMsgHubSection(asked)
  }

  async function refreshMdacSubmitPendingCount(): Promise<void> {
    if (!isAdmin) return
    mdacSubmitPendingCount.value = atLeastZero((await fetchMdacSubmitPendingCount().catch(() => null))?.pending)
  }

  function onMdacSubmitPush(): void {
    void refreshMdacSubmitPendingCount()
    if (activeDock.value === 'mdac') views.mdac?.pageActivated()
  }

  function handleBackPress(): boolean {
    const view = activeDock.value && views[activeDock.value]
    return Boolean(view?.handleMediaBackPress?.() || view?.handleSessionBackPress?.())
  }

  onPageShow(() => (auditPendingCount.value = atLeastZero(readAdminAuditPendingCounts().total)))
  onPageHide(() => (isAwake.value = false))
  onAppEvent('ADMIN_AUDIT_COUNTS_UPDATED', ({ total }) => (auditPendingCount.value = atLeastZero(total)))
  onAppEvent('MDAC_SUBMIT_PENDING_COUNT_UPDATED', count => (mdacSubmitPendingCount.value = atLeastZero(count)))

  return {
    section,
    activeDock,
    views,
    auditPendingCount,
    mdacSubmitPendingCount,
    setMsgHubSection,
    applyPendingMsgHubSection,
    activateDock: () => (isAwake.value = true),
    refreshMdacSubmitPendingCount,
    onMdacSubmitPush,
    handleBackPress,
  }
}
