/**
 * The gate of a staff page, which may also stand as a panel in a host page.
 *
 *     const { isAllowed } = useStaffPage({ allows: isAdmin, onActivated: () => orders.reload() })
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
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, usePageTimers } from '@/phone/pages'
import { ensureLogin } from '@/session/login-redirect'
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
  /** Who may stay: `isAdmin`, `isStaff` and the others of `session/current-role`. */
  allows: () => boolean
  /** The toast for everybody else, null for none. "仅管理员可访问" by default. */
  refusal?: MessagePair | null
  /** How long a refused person has to read it. */
  leaveAfterMs?: number
  /** Runs for those who may stay, each time the page is shown or the panel becomes active. */
  onActivated?: () => unknown
  /** Only for panels; a page has `onPageHide`. */
  onDeactivated?: () => unknown
  embedding?: { props: EmbeddingProps; close: () => void }
}

const ADMINS_ONLY: MessagePair = ['仅管理员可访问', 'Administrators only']

export function useStaffPage(options: StaffPageOptions) {
  const { allows, refusal = ADMINS_ONLY, leaveAfterMs = 500, onActivated, onDeactivated, embedding } = options
  const { later, laterOnTop } = usePageTimers()
  const panel = embedding?.props.embedded ? embedding : undefined

  function activate(): void {
    if (!ensureLogin()) return
    if (allows()) onActivated?.()
    else refuse()
  }

  function refuse(): void {
    if (refusal) showToast(localText(refusal))
    if (panel) later(panel.close, leaveAfterMs)
    else laterOnTop(backOrToMineTab, leaveAfterMs)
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
    isAllowed: computed(allows),
    /** For a page that learns later that the role is gone. */
    refuse,
  }
}
