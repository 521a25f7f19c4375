/*
 * Holds the compared entries and the columns shown for them. Stored entries appear at once as
 * snapshot columns; the loader then fetches option names and full columns, and `loaded` keeps the
 * last result so that a column can be shown again without a new answer. Adding and removing both
 * go through `replaceEntries`, which writes storage and `entries` together. When the page is shown
 * again, storage is read anew, since the list there may differ from the one held here.
 */
import { computed, shallowRef } from 'vue'
import { writeLogLine } from '@/base/log'
import { getAppLocale, t } from '@/locale/lookup'
import { isMediaWeakCheckDue, markMediaWeakCheckDone, pruneMediaDiskCache } from '@/media/cache/disk-cache'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { onPageShow } from '@/phone/pages'
import {
  loadCompareItems,
  MAX_COMPARE,
  MIN_COMPARE,
  saveCompareItems,
  type CompareEntry,
} from '@/records/favorites/compare-list'
import { keyOf } from '@/records/favorites/content-record-lists'
import { isCompareCompatible, resolveRecordModuleSub } from '@/records/favorites/record-categories'
import { fetchPublicHubItem } from '@/records/hub/hub-calls'
import { fetchPublicHubAppOptions } from '@/records/hub/hub-options'
import { fetchInstitutionAppOptions } from '@/records/institutions/app-options'
import { fetchPublicInstitution } from '@/records/institutions/institution-calls'
import { fetchInstitutionReviews } from '@/records/reviews/review-calls'
import { useLoader } from '@/ui/use-loader'
import { fullHubColumn, fullInstitutionColumn, snapshotColumn, type CompareColumn } from './compare-columns'

/**
 * The keys are also the reasons that `compareRefusal` can return, so a new reason needs its
 * message here.
 */
const REFUSAL_TOASTS = {
  listed: 'comparePage.alreadyCompared',
  otherKind: 'cart.compareOnlySame',
  full: 'comparePage.full',
} as const

/** Why a record can't join these entries; null when it can. */
export function compareRefusal(
  entries: readonly CompareEntry[],
  record: CompareEntry,
): keyof typeof REFUSAL_TOASTS | null {
  // The order decides which reason is told: a record that is already in a full list gives
  // 'listed', not 'full'.
  if (entries.some(entry => keyOf(entry) === keyOf(record))) return 'listed'
  if (!isCompareCompatible(entries, record)) return 'otherKind'
  return entries.length >= MAX_COMPARE ? 'full' : null
}

/** The compared schools or services: at once as they were stored, then as the server has them. */
export function useComparison() {
  const entries = shallowRef<readonly CompareEntry[]>(loadCompareItems())

  // A column stays as it is shown when another one comes or goes, and when its reload fails.
  let loaded: readonly CompareColumn[] = []
  // Matches by object identity, not by `keyOf`: another object for the same record starts from its
  // snapshot again.
  const knownColumn = (entry: CompareEntry) => loaded.find(({ record }) => record === entry) ?? snapshotColumn(entry)

  /** Their tags and regions are named by options, which a start by a link hasn't got yet. */
  const fetchNames = () =>
    Promise.all(
      entries.value.map(entry =>
        entry.type === 'hub'
          ? fetchPublicHubAppOptions(resolveRecordModuleSub(entry).module)
          : fetchInstitutionAppOptions(),
      ),
    )

  async function fetchCompareColumns(): Promise<CompareColumn[]> {
    // Unlike a failed column, a rejected options call rejects the whole load, as nothing here
    // catches it.
    await fetchNames()
    // `Promise.all` keeps the columns in the order of the entries, and a null puts the known
    // column in its place, so one failure neither shifts nor drops a column.
    return Promise.all(entries.value.map(async entry => (await fetchColumn(entry)) ?? knownColumn(entry)))
  }

  const { data, refresh } = useLoader(fetchCompareColumns, {
    // The locale belongs to the key because the columns contain texts that depend on the language.
    key: () => [getAppLocale(), ...entries.value.map(keyOf)],
    cached: () => entries.value.map(knownColumn),
    isPublic: true,
    onLoaded(columns) {
      loaded = columns
      invalidateStaleMediaForRecord(columns)
    },
  })
  void refresh()

  // The load for the first show has been started by `refresh` above, so only later shows catch up.
  let isFirstShow = true
  onPageShow(() => {
    if (!isFirstShow) catchUp()
    isFirstShow = false
  })

  function catchUp(): void {
    const stored = loadCompareItems()
    // A stored list that is too short to compare leaves the page as it is.
    if (stored.length < MIN_COMPARE) return
    // The joined keys compare order too: the same records in another order count as a new list. It
    // is taken over without the media check below.
    if (stored.map(keyOf).join() !== entries.value.map(keyOf).join()) return void (entries.value = stored)
    pruneMediaDiskCache()
    if (!isMediaWeakCheckDue()) return
    // Marked before the load, so the check counts as done even if that load fails.
    markMediaWeakCheckDone()
    void refresh()
  }

  function replaceEntries(next: readonly CompareEntry[]): void {
    // Stored first: if saving throws, the shown list stays as it was.
    saveCompareItems(next)
    entries.value = next
  }

  async function removeColumn({ key, title }: CompareColumn): Promise<void> {
    const confirmed = await showDialog({
      title: t('comparePage.removeTitle'),
      text: t('comparePage.removeConfirm', { title }),
    })
    if (!confirmed) return
    // Worked out after the dialog, from the entries as they are by then.
    const rest = entries.value.filter(entry => keyOf(entry) !== key)
    if (rest.length < MIN_COMPARE) showToast(t('comparePage.keepTwo'))
    else replaceEntries(rest)
  }

  function addEntry(record: CompareEntry): void {
    const refusal = compareRefusal(entries.value, record)
    if (refusal) return showToast(t(REFUSAL_TOASTS[refusal]))
    replaceEntries([...entries.value, record])
    showToast(t('comparePage.added'), { icon: 'success' })
  }

  return { entries, columns: computed(() => data.value ?? []), removeColumn, addEntry }
}

/** Null when it is gone or can't be read. */
async function fetchColumn(entry: CompareEntry): Promise<CompareColumn | null> {
  try {
    if (entry.type === 'hub') {
      const item = await fetchPublicHubItem(entry.id)
      return item ? fullHubColumn(entry, item) : null
    }
    // Reviews are optional: their failure becomes null and ends as a count of 0. A failure of the
    // institution itself goes to the catch below.
    const [{ institution }, reviews] = await Promise.all([
      fetchPublicInstitution(entry.id),
      fetchInstitutionReviews(entry.id).catch(() => null),
    ])
    // An institution without an id is treated like one that is gone.
    return institution?.id ? fullInstitutionColumn(entry, institution, reviews?.stats ?? { count: 0 }) : null
  } catch (error) {
    writeLogLine('warn', 'compare', 'load failed', error)
    return null
  }
}
