/** Where in the workbench an administrator stands. Each step leads to the first page of what waits there. */
import { computed, ref, watch } from 'vue'
import { atLeastZero } from '@/base/fields'
import type { AuditScope } from '@/model/chat/inbox-answers'
import { SPORTS_CLASS, type HubModule } from '@/model/hub/hub-tables'
import { ADMIN_CONTENT_SECTIONS, getContentCategory, type AdminContentItem } from '@/model/institution/content-sections'
import type { AdminAuditPendingCounts } from '@/model/reviews/audit-answers'

export type WorkPanel = 'info' | 'review' | 'session' | 'appeal'
type ReviewAuditKind = 'user' | 'merchant'

export const AUDIT_FILTER_LABELS = { all: '全部', pending: '待审核', approved: '已通过', rejected: '已驳回' } as const
export type AuditFilter = keyof typeof AUDIT_FILTER_LABELS

const SCHOOLS = 'institution'

/**
 * A kind of service has its own count under "module:sub", such as 'sport:swim'; any other item
 * shows the one count of schools.
 */
export function listingBadge(counts: AdminAuditPendingCounts, item: AdminContentItem): number {
  return atLeastZero(
    item.kind === 'hub' ? counts.hubPendingByKey?.[`${item.module}:${item.sub}`] : counts.institutionPending,
  )
}

export function reviewBadge(counts: AdminAuditPendingCounts, kind?: ReviewAuditKind): number {
  const waiting = { user: atLeastZero(counts.reviewPending), merchant: atLeastZero(counts.merchantReplyPending) }
  return kind ? waiting[kind] : waiting.user + waiting.merchant
}

/** The kind of service of which most wait; of several, the first that the server names. */
function busiestHubKind({ hubPendingByKey = {} }: AdminAuditPendingCounts): [HubModule, string] {
  const waiting = Object.entries(hubPendingByKey).filter(([, count]) => count > 0)
  // The sort is stable, so kinds with equal counts keep their order. With no count above zero
  // `busiest` is undefined, no item matches it, and the fallback at the end applies.
  const busiest = waiting.sort((a, b) => b[1] - a[1])[0]?.[0]
  for (const { key, items } of ADMIN_CONTENT_SECTIONS) {
    const item = items.find(each => each.kind === 'hub' && `${each.module}:${each.sub}` === busiest)
    // Hands back the keys of the section and the item, which is what `moveTo` takes, not the two
    // halves of the count's key.
    if (item) return [key, item.key]
  }
  return ['sport', SPORTS_CLASS]
}

export function createWorkPlace() {
  const adminWorkPanel = ref<WorkPanel>('info')
  const workCategory = ref<HubModule>('english')
  const workSubKey = ref(SCHOOLS)
  const reviewAuditKind = ref<ReviewAuditKind>('user')
  const auditFilter = ref<AuditFilter>('pending')
  const auditSearchQuery = ref('')
  const auditPage = ref(1)
  const sessionAuditScope = ref<AuditScope>('platform')
  const appealFilter = ref<AuditFilter>('pending')

  const category = computed(() => getContentCategory(workCategory.value))
  // The sub key has to belong to the category, or this is undefined despite the `!`. So `moveTo`
  // sets both, and nothing may read this between its two assignments.
  const workSub = computed(() => category.value.items.find(({ key }) => key === workSubKey.value)!)

  const steps = [adminWorkPanel, workCategory, workSubKey, reviewAuditKind]
  // Sync, so that the reset happens within the assignment itself and a filter set right after a
  // move stays. A later flush would overwrite it with 'pending'.
  watch(steps, () => (auditFilter.value = 'pending'), { flush: 'sync' })
  // A filter that the watcher above resets comes through here too. `sessionAuditScope` and
  // `appealFilter` are not watched, so they leave the page as it is.
  watch([...steps, auditFilter, auditSearchQuery], () => (auditPage.value = 1), { flush: 'sync' })

  function moveTo(module: HubModule, subKey: string): void {
    workCategory.value = module
    workSubKey.value = subKey
  }

  function openPanel(panel: WorkPanel): void {
    adminWorkPanel.value = panel
    if (panel !== 'review') return
    moveTo('english', SCHOOLS)
    reviewAuditKind.value = 'user'
  }

  function setWorkCategory(key: HubModule): void {
    // Picking the current category again keeps the sub key. A new one starts at its first item, so
    // it needs at least one.
    if (key !== workCategory.value) moveTo(key, getContentCategory(key).items[0]!.key)
  }

  function setReviewAuditKind(kind: ReviewAuditKind): void {
    reviewAuditKind.value = kind
    if (kind === 'merchant') auditSearchQuery.value = ''
  }

  /** Only while the workbench stands where it opens, at the schools. True when most work waits right there. */
  function moveToPendingWork(counts: AdminAuditPendingCounts): boolean {
    const [hub, schools] = [atLeastZero(counts.hubPending), atLeastZero(counts.institutionPending)]
    if (hub + schools === 0 || adminWorkPanel.value !== 'info' || workSubKey.value !== SCHOOLS) return false
    // Set by hand, since with 2 schools against 1 service no step changes and the watcher does not
    // run.
    auditFilter.value = 'pending'
    // A tie goes to the services: 3 against 3 moves and returns false, which is also the answer
    // when nothing was done.
    if (hub >= schools) moveTo(...busiestHubKind(counts))
    return hub < schools
  }

  return {
    adminWorkPanel,
    category,
    workSubKey,
    workSub,
    reviewAuditKind,
    auditFilter,
    auditSearchQuery,
    auditPage,
    sessionAuditScope,
    appealFilter,
    openPanel,
    setWorkCategory,
    setReviewAuditKind,
    moveToPendingWork,
  }
}
