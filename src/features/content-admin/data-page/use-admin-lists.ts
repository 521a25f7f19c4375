/** The lists of the data page: at once from the last visit, and from the server when they are missing or old. */
import { computed, onScopeDispose, type Ref } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { t, type MessageKey } from '@/locale/lookup'
import { collectListCoverRefs, invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { reuseSignedMediaUrlsInList } from '@/media/cache/record-media'
import type { HubItem } from '@/model/hub/hub-items'
import type { AdminContentItem } from '@/model/institution/content-sections'
import { onPageHide, onPageUnload } from '@/phone/pages'
import { fetchAdminHubItems } from '@/records/hub/hub-calls'
import { resumeDetailPrefetch, stopDetailPrefetch } from '@/records/institutions/detail-prefetch'
import { fetchAdminInstitutions, fetchAdminPendingInstitutions } from '@/records/institutions/institution-calls'
import {
  ADMIN_LIST_REFRESH_MS,
  getAdminListsCache,
  restoreAdminListsFromDisk,
  saveAdminListsCache,
} from '@/records/staff/admin-lists'
import { isAdmin, isSportSupervisor } from '@/session/current-role'
import { wordsOf } from '@/ui/use-action'
import { useLoader, type LoadState } from '@/ui/use-loader'
import type { SchoolLists, SchoolRow, StatusFilter } from './content-rows'

const orText = (key: MessageKey) => (error: unknown) => wordsOf(error) || t(key)
const ifAny = <Row>(rows: readonly Row[]) => (rows.length ? rows : undefined)

export function useAdminLists(nav: Readonly<Ref<AdminContentItem>>) {
  const { ownerKey, allList, hubList } = getAdminListsCache()
  if (!allList.length && !hubList.length) restoreAdminListsFromDisk()

  const all = useLoader(fetchSchools, {
    cached: () => (isSportSupervisor() ? undefined : ifAny(getAdminListsCache().allList)),
    failureToast: orText('dataAdmin.loadInstFail'),
    onLoaded(rows) {
      collectListCoverRefs(rows)
      saveAdminListsCache({ ownerKey, allList: rows, lastInstRefreshAt: Date.now() })
    },
  })

  async function fetchSchools(): Promise<readonly SchoolRow[]> {
    if (isSportSupervisor()) return []
    stopDetailPrefetch()
    return reuseSignedMediaUrlsInList((await fetchAdminInstitutions()).list, all.data.value)
  }

  const pending = useLoader(fetchSubmissions, {
    cached: () => ifAny(getAdminListsCache().pendingList),
    failureToast: orText('dataAdmin.loadPendingFail'),
    onLoaded: pendingList => saveAdminListsCache({ ownerKey, pendingList }),
  })

  async function fetchSubmissions(): Promise<readonly SchoolRow[]> {
    if (!isAdmin()) return []
    return reuseSignedMediaUrlsInList((await fetchAdminPendingInstitutions()).list, pending.data.value)
  }

  const hub = useLoader(fetchServices, {
    cached() {
      const { hubList, hubNavKey } = getAdminListsCache()
      return hubNavKey === nav.value.key && hubList.length ? { hubList, hubNavKey } : undefined
    },
    failureToast: orText('dataAdmin.loadFail'),
    onLoaded(loaded) {
      invalidateStaleMediaForRecord(loaded.hubList)
      saveAdminListsCache({ ownerKey, ...loaded, lastHubRefreshAt: Date.now() })
    },
  })

  async function fetchServices(): Promise<{ hubList: readonly HubItem[]; hubNavKey: string }> {
    const item = nav.value
    const fresh = item.kind === 'hub' ? await fetchAdminHubItems(item.module, item.sub) : []
    return { hubList: reuseSignedMediaUrlsInList(fresh, hub.data.value?.hubList), hubNavKey: item.key }
  }

  const isSchools = computed(() => nav.value.kind === 'institution')
  const schools = computed<SchoolLists>(() => ({ all: all.data.value ?? [], pending: pending.data.value ?? [] }))
  const services = computed(() => hub.data.value?.hubList ?? [])
  const isOfOtherKind = () => hub.data.value?.hubNavKey !== nav.value.key
  const isEmpty = computed(() => (isSchools.value ? schools.value.all : services.value).length === 0)

  function stateOf(filter: StatusFilter): LoadState {
    if (isSchools.value) return (filter === 'pending' ? pending : all).state.value
    // The cards of the kind before stay until the answer is there; that there were none does not.
    return isEmpty.value && isOfOtherKind() && !hub.hasFailed.value ? 'loading' : hub.state.value
  }

  async function loadCurrent(): Promise<void> {
    if (isSchools.value) return void (await Promise.all([all.load(), pending.load()]))
    await hub.load()
    if (hub.hasFailed.value && isOfOtherKind()) hub.data.value = undefined
  }

  function isDue(): boolean {
    const { lastInstRefreshAt, lastHubRefreshAt } = getAdminListsCache()
    const age = Date.now() - (isSchools.value ? lastInstRefreshAt : lastHubRefreshAt)
    const isMissing = isEmpty.value || stateOf('pending') !== 'ready' || (!isSchools.value && isOfOtherKind())
    return isMissing || age > ADMIN_LIST_REFRESH_MS
  }

  onScopeDispose(
    appEventBus.on('institution_review_stats_changed', ({ id, reviewCount, rating, displayRating }) => {
      const live = { liveReviewCount: reviewCount, liveRating: displayRating ?? rating }
      all.data.value = all.data.value?.map(row => (row.id === id ? { ...row, ...live } : row))
    }),
  )
  onPageHide(resumeDetailPrefetch)
  onPageUnload(resumeDetailPrefetch)

  return { schools, services, isSchools, stateOf, loadCurrent, isDue }
}
