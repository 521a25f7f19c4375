/** Keeps the schools of the home page up to date: from its start on, when it shows, when something has changed. */
import { onScopeDispose, ref } from 'vue'
import { appEventBus, type AppEvents } from '@/base/event-bus'
import { mapInSteps } from '@/base/steps'
import { isMediaWeakCheckDue, markMediaWeakCheckDone, pruneMediaDiskCache } from '@/media/cache/disk-cache'
import { afterFirstPicture } from '@/media/cache/first-pictures'
import { consumeReturnFromDetail } from '@/media/cache/page-seeds'
import { scoreOf } from '@/model/institution/home/home-order'
import { onPageHide, onPageShow, usePageTimers } from '@/phone/pages'
import {
  loadHomeInstitutions,
  loadTopHomeInstitutions,
  renewFirstHomeInstitution,
} from '@/records/institutions/home-list'
import { isTabShowRefreshDue, renewMediaSignaturesInObjects } from '@/records/list-refresh'
import { getTabSwitchQuietMs } from '@/shell/tabs/tab-switch'
import type { InstitutionListState } from './use-institution-list'

/** Deferred so that showing the page isn't delayed. */
const AFTER_SHOW_MS = 350
const FRESH_MS = 90_000
/** The pause after a load that failed or brought no schools. */
const RETRY_MS = 3_000
/** When the server takes longer than this, the stored list is shown meanwhile. */
const SLOW_SERVER_MS = 1_500

export function useListRefresh({ rows, noteLoad, updateRows, replaceAllRows, readStoredRows }: InstitutionListState) {
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let loadedAt = 0
  let load: Promise<void> | undefined
  let isWantedAgain = false

  /** One load at a time; all that is asked for meanwhile becomes one more. Never rejects. */
  function refresh(): Promise<void> {
    if (load) isWantedAgain = true
    load ??= loadRows()
    noteLoad(load)
    return load
  }

  async function loadRows(): Promise<void> {
    isLoading.value = true
    do {
      isWantedAgain = false
      try {
        if (rows.value.length === 0) await showTop()
        const fresh = await loadHomeInstitutions(rows.value)
        await mapInSteps(fresh, scoreOf)
        replaceAllRows(fresh)
        loadedAt = Date.now()
        hasFailed.value = false
      } catch {
        hasFailed.value = true
        await readStoredRows()
      }
    } while (isWantedAgain)
    load = undefined
    isLoading.value = false
  }

  /** On a slow line, all the others would hold up the first picture. */
  async function showTop(): Promise<void> {
    const top = await loadTopHomeInstitutions()
    if (top.length === 0) return
    updateRows(top)
    await new Promise<void>(afterFirstPicture)
  }

  function refreshWhenDue(): void {
    const isMissing = hasFailed.value || rows.value.length === 0
    if (!load && isTabShowRefreshDue(loadedAt, { staleMs: isMissing ? RETRY_MS : FRESH_MS })) void refresh()
  }

  /** Once a day the addresses of the pictures are signed anew; a start has just got them. */
  async function maintainPictures(isStart: boolean): Promise<void> {
    pruneMediaDiskCache()
    if (consumeReturnFromDetail() || isStart || load || !isMediaWeakCheckDue()) return
    markMediaWeakCheckDone()
    const before = rows.value
    const { items, objects } = await renewMediaSignaturesInObjects(before)
    if (items.length > 0 && rows.value === before) updateRows(objects)
  }

  function applyReviewStats({ id, ...figures }: AppEvents['institution_review_stats_changed']): void {
    const known = Object.fromEntries(Object.entries(figures).filter(([, figure]) => figure !== null))
    updateRows(rows.value.map(row => (row.id === id ? { ...row, ...known } : row)))
    renewFirstHomeInstitution(id, known)
  }

  const timers = usePageTimers()
  let cancelRefresh = () => {}
  let isStart = true
  onPageShow(() => {
    cancelRefresh = timers.later(
      () => {
        refreshWhenDue()
        maintainPictures(isStart).catch(() => {})
        isStart = false
      },
      Math.max(AFTER_SHOW_MS, getTabSwitchQuietMs()),
    )
  })
  onPageHide(() => cancelRefresh())

  const listeners = [
    appEventBus.on('institutions_list_changed', () => void refresh()),
    appEventBus.on('home_network_recovered', refreshWhenDue),
    appEventBus.on('institution_review_stats_changed', applyReviewStats),
  ]
  onScopeDispose(() => listeners.forEach(stop => stop()))

  // With schools to show, the news can wait until those stand.
  if (rows.value.length > 0) timers.later(refresh, 0)
  else void refresh()
  timers.later(readStoredRows, SLOW_SERVER_MS)

  return { isLoading, hasFailed, refresh }
}

export type ListRefreshState = ReturnType<typeof useListRefresh>
