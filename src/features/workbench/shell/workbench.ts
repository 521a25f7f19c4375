/** What the panels of the workbench share. It lives as long as the messages tab keeps the workbench. */
import { inject, provide, ref, type InjectionKey } from 'vue'
import { createDecisions } from '@/ui/staff/decisions'
import { CHINESE_BUTTONS } from './ask-for-reason'
import { useAuditMedia } from './use-audit-media'
import { useAuditRefresh } from './use-audit-refresh'
import { createWorkPlace } from './work-place'

function createWorkbench() {
  const refresh = useAuditRefresh()
  /** Is through as soon as the next entry has moved up; the counts may take longer. */
  async function reload(): Promise<void> {
    refresh.markStale()
    void refresh.refreshCounts()
    void refresh.loadAppealPendingCount()
    await refresh.openList.value?.reload()
  }
  return {
    /** Its section is in sight. */
    pageActive: ref(false),
    place: createWorkPlace(),
    refresh,
    media: useAuditMedia(),
    ...createDecisions(reload, { ...CHINESE_BUTTONS, failed: '操作失败' }),
  }
}

type Workbench = ReturnType<typeof createWorkbench>

const WORKBENCH: InjectionKey<Workbench> = Symbol('workbench')

export function provideWorkbench(): Workbench {
  const workbench = createWorkbench()
  provide(WORKBENCH, workbench)
  return workbench
}

export const useWorkbench = (): Workbench => inject(WORKBENCH)!
