/** One page of all accounts, or of those that a search finds. */
import { computed, ref, watch } from 'vue'
import { toList } from '@/base/fields'
import { clamp } from '@/base/numbers'
import { listRoles, listUsers } from '@/model/user-admin/calls'
import type { UserListAnswer, UserRow } from '@/model/user-admin/user-answers'
import { usePageTimers } from '@/phone/pages'
import { send } from '@/session/auth-request'
import { useStaffLoader } from '@/ui/staff/use-staff-loader'

const PAGE_SIZE = 100
const SEARCH_DELAY_MS = 350

interface UserPage {
  list: readonly UserRow[]
  roles: readonly string[]
  page: number
  total: number
  roleCounts: UserListAnswer['roleCounts']
  todayNew: number
  weekNew: number
}

const NO_USERS: UserPage = { list: [], roles: [], page: 1, total: 0, roleCounts: {}, todayNew: 0, weekNew: 0 }

/** For a server that doesn't: of the rows at hand. */
function countRoles(users: readonly UserRow[]): UserListAnswer['roleCounts'] {
  const counts: Record<string, number> = {}
  for (const { role } of toList(users)) counts[role] = (counts[role] ?? 0) + 1
  return counts
}

export type UserList = ReturnType<typeof useUserList>

/** `isAgent` is asked where the server's rows don't tell. */
export function useUserList(isAgent: (uid: number) => boolean) {
  const keyword = ref('')
  /** "" for all. A search goes through everybody. */
  const role = ref('')
  let wantedPage = 1
  let knowsRoles = false

  const loader = useStaffLoader(fetchPage)
  const shown = computed<UserPage>(() => loader.data.value ?? NO_USERS)
  const pages = computed(() => Math.max(1, Math.ceil(shown.value.total / PAGE_SIZE)))

  async function fetchPage(): Promise<UserPage> {
    const page = wantedPage
    const q = keyword.value.trim()
    const [{ users, total, roleCounts = countRoles(users), todayNew, weekNew }, { roles }] = await Promise.all([
      send(listUsers, { limit: PAGE_SIZE, offset: (page - 1) * PAGE_SIZE, q, role: q ? '' : role.value }),
      knowsRoles ? shown.value : send(listRoles),
    ])
    knowsRoles = true
    const rows = toList(users).map(user => ({ isCsAgent: isAgent(user.uid), ...user }))
    const sums = { total: total || rows.length, todayNew: todayNew || 0, weekNew: weekNew || 0 }
    // Not every server filters by a role.
    const list = q || !role.value ? rows : rows.filter(user => user.role === role.value)
    return { list, roles, page, roleCounts, ...sums }
  }

  const { later } = usePageTimers()
  let cancelSearch = () => {}

  function loadAll(): Promise<void> {
    wantedPage = 1
    return reloadPage()
  }

  /** For whoever comes back from a page that they had opened from this one. */
  function reloadPage(): Promise<void> {
    cancelSearch()
    return loader.reload()
  }

  function showRole(wanted: string): Promise<boolean> {
    role.value = wanted
    return turnTo(1)
  }

  function turnTo(page: number): Promise<boolean> {
    wantedPage = clamp(page, 1, pages.value)
    return loader.load()
  }

  // At once, so that the search which follows on clearing can still call it off.
  watch(
    keyword,
    () => {
      cancelSearch()
      cancelSearch = later(loadAll, SEARCH_DELAY_MS)
    },
    { flush: 'sync' },
  )

  /** The totals stay until the next load. */
  function setRows(list: readonly UserRow[]): void {
    if (loader.data.value) loader.data.value = { ...shown.value, list }
  }

  function patchRow(user: UserRow): void {
    const before = shown.value.list.find(row => row.uid === user.uid)
    setRows(shown.value.list.map(row => (row === before ? user : row)))
    // How many have each role is only known to the server.
    if (before && before.role !== user.role) void loader.refresh()
  }

  return {
    keyword,
    role,
    shown,
    pages,
    state: loader.state,
    isLoading: loader.isLoading,
    loadAll,
    reloadPage,
    showRole,
    turnTo,
    markAgents: (isAgent: (uid: number) => boolean) =>
      setRows(shown.value.list.map(row => ({ ...row, isCsAgent: isAgent(row.uid) }))),
    patchRow,
    removeRow: (uid: number) => setRows(shown.value.list.filter(row => row.uid !== uid)),
  }
}
