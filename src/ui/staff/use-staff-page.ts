/**
 * The gate of a staff page, which may also stand as a panel in a host page. The page table says whom the page is for,
 * and nobody else gets here; this one turns away whoever has lost the role since.
 *
 *     const { isAllowed } = useStaffPage({ onActivated: () => orders.reload() })
 *
 *     <main v-if="isAllowed">…</main>
 *
 * A page that can be embedded adds these, and leaves out its own bar while `embedded` is set:
 *
 *     const props = defineProps<EmbeddingProps>()
 *     const emit = defineEmits<{ 'embedded-close': [] }>()
 *     useStaffPage({ …, embedding: { props, close: () => emit('embedded-close') } })
 *
 * Beside it: `useStaffLoader` (loading through the page cache), `AdminListSkeleton`, and `useAction` for buttons.
 */
import { computed, nextTick, watch } from 'vue'
import { onPageShow, usePage, usePageTimers } from '@/phone/pages'
import type { Audience } from '@/routes/page-table'
import { ensureLogin } from '@/session/login-redirect'
import { audienceOf, isInAudience, tellRefusal } from '@/session/page-access'
import { backOrToMineTab } from '@/shell/tabs/back-or-mine'

export interface EmbeddingProps {
  embedded?: boolean
  /** The host shows this panel now. */
  active?: boolean
  /** Where the panel opens, in place of a page's query. */
  initNav?: string
  initSection?: string
}

interface StaffPageOptions {
  /** Only where the page's address decides it. By default whom the page table names. */
  audience?: Audience
  /** Runs for those who may stay, each time the page is shown or the panel becomes active. */
  onActivated?: () => unknown
  /** Only for panels; a page has `onPageHide`. */
  onDeactivated?: () => unknown
  embedding?: { props: EmbeddingProps; close: () => void }
}

/** How long a refused person has to read why. */
const LEAVE_AFTER_MS = 500

export function useStaffPage(options: StaffPageOptions = {}) {
  const { onActivated, onDeactivated, embedding } = options
  const audience = options.audience ?? audienceOf(usePage().route.path) ?? 'admins'
  const { later, laterOnTop } = usePageTimers()
  const panel = embedding?.props.embedded ? embedding : undefined

  function activate(): void {
    if (!ensureLogin()) return
    if (isInAudience(audience)) onActivated?.()
    else refuse()
  }

  function refuse(): void {
    tellRefusal(audience)
    if (panel) later(panel.close, LEAVE_AFTER_MS)
    else laterOnTop(backOrToMineTab, LEAVE_AFTER_MS)
  }

  if (panel) {
    watch(
      () => Boolean(panel.props.active),
      (isActive, wasActive) => {
        if (isActive) void nextTick(() => panel.props.active && activate())
        else if (wasActive) onDeactivated?.()
      },
      { immediate: true },
    )
  } else {
    onPageShow(activate)
  }

  return {
    /** Show nothing without it: the page cache may hold what another account has loaded. */
    isAllowed: computed(() => isInAudience(audience)),
    /** For a page that learns later that the role is gone. */
    refuse,
  }
}
