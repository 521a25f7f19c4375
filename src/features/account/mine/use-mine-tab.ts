/** When the profile tab reads what. It opens from the phone's own data, and stays cheap while a person flips tabs. */
import { computed, onScopeDispose, ref } from 'vue'
import { openChangePasswordPage } from '@/api/account-gates'
import { appEventBus } from '@/base/event-bus'
import { onPageShow, preloadPage, usePageTimers } from '@/phone/pages'
import { refreshContentRecords } from '@/records/favorites/content-record-sync'
import { fetchInstitutionAppOptions } from '@/records/institutions/app-options'
import { fetchMerchantInstitutions } from '@/records/institutions/institution-calls'
import { isTabShowRefreshDue } from '@/records/list-refresh'
import { isMerchant } from '@/session/current-role'
import { refreshUserProfile } from '@/session/refresh'
import { getCurrentRole, getCurrentUser, getUserOwnerKey, isLoggedIn } from '@/session/session-store'
import { onPushAbout } from '@/shell/push/on-push-about'
import { warmStartAt } from '@/shell/start/start-up'
import { useTabPage } from '@/shell/tabs/tab-page'
import { getTabSwitchQuietMs } from '@/shell/tabs/tab-switch'
import { useLoader } from '@/ui/use-loader'
import { useMineCounts } from './use-mine-counts'

const PROFILE_FRESH_MS = 60_000
const SETTINGS_PRELOAD_MS = 500
const DRAFT_MIGRATION_MS = 2400
const SERVER_DELAY_MS = 600
/** While the app is starting, the home tab needs the network more. */
const STARTING = { forMs: 12_000, serverDelayMs: 2400 }

/**
 * Anyone but a merchant gets an empty list without a request. The options are awaited though their
 * result is dropped, and if either call fails, no list is returned.
 */
async function fetchOwnSchools() {
  if (!isMerchant()) return []
  // The cards name regions and tags by the options.
  const [{ list = [] }] = await Promise.all([fetchMerchantInstitutions(), fetchInstitutionAppOptions()])
  return list
}

/**
 * Page shows, account changes and audit pushes all lead to the same counts and schools.
 * `profileReadAt` and `syncedAt` keep repeated shows from asking the server again, while an
 * account change goes around the first by force and resets the second.
 */
export function useMineTab() {
  const { captureTabShowGeneration, isTabShowGenerationCurrent } = useTabPage()
  const { later } = usePageTimers()
  const { counts, recount, recountIfStale, loadReviews } = useMineCounts()
  const schools = useLoader(fetchOwnSchools)

  const hasSession = ref(isLoggedIn())
  // The role is part of the key, so the same person with a new role counts as another account.
  const currentAccount = () => `${getUserOwnerKey()} ${getCurrentRole()}`
  let shownAccount = currentAccount()
  let profileReadAt = 0
  let syncedAt = 0

  // The showing is noted when the task is planned and compared when the timer fires. Someone who
  // leaves the tab or signs out before then never starts the task.
  function laterWhileShown(task: () => unknown, ms: number): void {
    const generation = captureTabShowGeneration()
    later(() => isTabShowGenerationCurrent(generation) && isLoggedIn() && task(), ms)
  }

  let cancelDraftMigration = () => {}

  /** An arrival card that is only a draft so far counts as a traveler. */
  function scheduleMdacDraftMigrate(): void {
    // Page shows and account changes both plan this, so the earlier timer is dropped and one
    // migration at most is waiting.
    cancelDraftMigration()
    cancelDraftMigration = later(async () => {
      const travelers = await import('@/records/arrival-card/profile-store').catch(() => null)
      if (!travelers || !isLoggedIn()) return
      // A recount is needed only if the migration changed the number on show, say from 1 traveler
      // to 2.
      if (travelers.migrateDraftToProfiles().profiles.length !== counts.value.travelers) recount()
    }, DRAFT_MIGRATION_MS)
  }

  async function refreshLightly(): Promise<void> {
    recountIfStale()
    scheduleMdacDraftMigrate()
    if (getCurrentUser()?.mustChangePassword) openChangePasswordPage()
    if (!isTabShowRefreshDue(profileReadAt, { staleMs: PROFILE_FRESH_MS })) return
    // Set before the request, so showing the tab again within the 60 seconds sends no second one,
    // even while the first is running or after it failed.
    profileReadAt = Date.now()
    await refreshUserProfile({ notify: false })
  }

  function syncContentRecords(): void {
    // A failed sync is swallowed and leaves the counts as they are.
    refreshContentRecords().then(recount, () => {})
  }

  /** What another phone, or a friend with an invitation, has added. */
  async function syncOrdersAndTravelers(): Promise<void> {
    // Taken before the modules load and compared afterwards, so a change of owner in between stops
    // the sync. Both calls get this owner and not whoever is current later.
    const owner = getUserOwnerKey()
    if (!isTabShowRefreshDue(syncedAt)) return
    syncedAt = Date.now()
    const parts = await Promise.all([
      import('@/records/enrollment/order-sync'),
      import('@/records/arrival-card/cloud-sync'),
    ]).catch(() => null)
    if (!parts || owner !== getUserOwnerKey()) return
    const [orders, travelers] = parts
    // One sync may fail without holding back the other, and the recount follows either way.
    await Promise.allSettled([orders.syncEnrollmentOrders(owner), travelers.refreshMdacTravelers(owner)])
    recount()
  }

  function refreshFromServer(): void {
    syncContentRecords()
    void syncOrdersAndTravelers()
    void loadReviews()
    if (isMerchant()) void schools.refresh()
    else schools.data.value = undefined
  }

  // Signed out, this only recounts from storage. The same account syncs its content records again,
  // and another one has its profile fetched before the rest, because the role decides whether
  // schools are read.
  async function followAccount(): Promise<void> {
    const isAnother = shownAccount !== currentAccount()
    if (isAnother) syncedAt = 0
    // Moved on before anything is awaited, so a second event during the profile refresh is
    // compared with the new account and doesn't start the full round again.
    shownAccount = currentAccount()
    hasSession.value = isLoggedIn()
    recount()
    if (!hasSession.value) return
    scheduleMdacDraftMigrate()
    if (!isAnother) return syncContentRecords()
    await refreshUserProfile({ notify: false, force: true })
    // The session may have ended while the profile was being fetched.
    if (isLoggedIn()) refreshFromServer()
  }

  onScopeDispose(appEventBus.on('account-changed', () => void followAccount()))
  onPushAbout('institution_audit', () => {
    // The first school comes with the role, which this phone may not know yet.
    void (isMerchant() ? schools.refresh() : refreshUserProfile({ notify: false, force: true }))
  })
  onPageShow(() => {
    hasSession.value = isLoggedIn()
    // A start time of 0 counts as still starting. Five seconds after a start the server work waits
    // 2400 ms on top of the quiet time, and after twenty seconds it waits 600 ms.
    const isStarting = warmStartAt === 0 || Date.now() - warmStartAt < STARTING.forMs
    laterWhileShown(refreshLightly, 0)
    laterWhileShown(() => preloadPage('/subPkg/mine-settings/mine-settings').catch(() => {}), SETTINGS_PRELOAD_MS)
    laterWhileShown(refreshFromServer, getTabSwitchQuietMs() + (isStarting ? STARTING.serverDelayMs : SERVER_DELAY_MS))
  })

  // `hasSession` is what empties the user on signing out, so both the page show and the account
  // change have to set it.
  return { user: computed(() => (hasSession.value ? getCurrentUser() : null)), counts, schools }
}

export type MerchantSchools = ReturnType<typeof useMineTab>['schools']
