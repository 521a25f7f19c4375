/**
 * The gate of a staff page. The page table says whom the page is for, and nobody else gets here; this one turns away
 * whoever has lost the role since.
 *
 *     const { isAllowed } = useStaffPage({ onActivated: () => orders.reload() })
 *
 *     <main v-if="isAllowed">…</main>
 *
 * Beside it: `useStaffLoader` (loads anew each time the page is shown), `AdminListSkeleton`, and `useAction` for buttons.
 */
import { computed } from 'vue'
import { onPageShow, usePage, usePageTimers } from '@/phone/pages'
import type { Audience } from '@/routes/page-table'
import { ensureLogin } from '@/session/login-redirect'
import { audienceOf, isInAudience, tellRefusal } from '@/session/page-access'
import { backOrToMineTab } from '@/shell/tabs/back-or-mine'

interface StaffPageOptions {
  /** Where the page is stricter than the page table, or its address decides it. By default whom the table names. */
  audience?: Audience
  /** Runs for those who may stay, each time the page is shown. */
  onActivated?: () => unknown
}

/** How long a refused person has to read why. */
const LEAVE_AFTER_MS = 500

export function useStaffPage({ onActivated, ...options }: StaffPageOptions = {}) {
  const { path } = usePage().route
  const audience = options.audience ?? audienceOf(path) ?? 'admins'
  const { laterOnTop } = usePageTimers()

  function activate(): void {
    if (!ensureLogin()) return
    if (isInAudience(audience)) onActivated?.()
    else refuse()
  }

  function refuse(): void {
    tellRefusal(path, audience)
    laterOnTop(backOrToMineTab, LEAVE_AFTER_MS)
  }

  onPageShow(activate)

  return {
    /** Show nothing without it: the page cache may hold what another account has loaded. */
    isAllowed: computed(() => isInAudience(audience)),
    /** For a page that learns later that the role is gone. */
    refuse,
  }
}
