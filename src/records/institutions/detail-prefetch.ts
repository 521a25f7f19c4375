/** Brings the records of schools that a person is near onto the phone, so that a tap on one opens a full page. */
import { atLeastZero } from '@/base/fields'
import { prefetchGallerySignedUrls } from '@/media/cache/prefetch'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { pickInstitutionReviewStats } from '@/model/reviews/ratings'
import { getNetworkType } from '@/phone/network/network'
import { getInstitutionDetailCache, peekInstitutionDetailCache, putInstitutionDetailCache } from './detail-cache'
import { galleryFieldsOf } from './detail-preparation'
import { fetchPublicInstitution } from './institution-calls'
import { mergeInstitutionRecord } from './institution-merge'

/** For so long a record that came ahead needs no second request. */
export const DETAIL_PREFETCH_FRESH_MS = 600_000
/** Nobody is to enroll by a school or service that was loaded longer ago. */
export const DECISION_FRESH_MS = 60_000
const FAILURE_HOLD_MS = 60_000
const MAX_RUNNING = 2
/** So few of each school, since the signer takes one request at a time, and cards on the screen wait for it too. */
const PICTURES = 2

/** The rows of a list whose turn has not come yet, the most wanted first. */
let waiting: readonly InstitutionRecord[] = []
/** Their pictures are signed last, all together. */
let unsigned: readonly InstitutionRecord[] = []
let isStopped = false
const running = new Map<number, Promise<void>>()
const failedAt = new Map<number, number>()

/** Takes the place of what still waited: the person has moved on. */
export function queueDetailPrefetch(rows: readonly InstitutionRecord[]): void {
  if (isStopped || !isPrefetchNetworkAllowed()) return
  waiting = unsigned = rows
  startNext()
}

/** While something else needs the network: an opened school, a page of staff. What is under way comes to its end. */
export function stopDetailPrefetch(): void {
  isStopped = true
  waiting = unsigned = []
}

export function resumeDetailPrefetch(): void {
  isStopped = false
}

function startNext(): void {
  while (running.size < MAX_RUNNING && waiting.length > 0) {
    const [row, ...others] = waiting
    waiting = others
    void prefetch(row!).then(startNext)
  }
  if (running.size > 0 || unsigned.length === 0) return
  const pictures = unsigned.flatMap(({ galleryThumbRefs }) => galleryThumbRefs?.slice(0, PICTURES) ?? [])
  unsigned = []
  // What can't be signed now is signed when it is shown.
  prefetchGallerySignedUrls(pictures).catch(() => {})
}

function isFresh(id: number): boolean {
  const { inst, apiPrefetchCore, fetchedAt, savedAt } = peekInstitutionDetailCache(id) ?? {}
  return Boolean(inst && apiPrefetchCore) && Date.now() - (fetchedAt || savedAt || 0) <= DETAIL_PREFETCH_FRESH_MS
}

/** Never rejects. */
function prefetch(row: InstitutionRecord): Promise<void> {
  const id = atLeastZero(row.id)
  const underWay = running.get(id)
  if (underWay) return underWay
  const isHeld = Date.now() - (failedAt.get(id) ?? -Infinity) < FAILURE_HOLD_MS
  if (!id || isHeld || isFresh(id) || !isPrefetchNetworkAllowed()) return Promise.resolve()
  const work = fetchIntoCache(id, row)
    .catch(() => void failedAt.set(id, Date.now()))
    .finally(() => running.delete(id))
  running.set(id, work)
  return work
}

function isPrefetchNetworkAllowed(): boolean {
  return !['none', '2g', '3g'].includes(getNetworkType())
}

async function fetchIntoCache(id: number, row: InstitutionRecord): Promise<void> {
  const reviewStats = pickInstitutionReviewStats(row)
  const { institution } = await fetchPublicInstitution(id, { skipStats: reviewStats !== null, reviewStats })
  if (!institution) return
  const { teachers, teachingMaterials } = institution
  const inst = mergeInstitutionRecord(institution, readInstitution(row))
  const entry = {
    ...getInstitutionDetailCache(id),
    inst,
    faculty: { teachers, teachingMaterials },
    ...galleryFieldsOf(inst),
    fetchedAt: Date.now(),
    apiPrefetchCore: true,
  }
  putInstitutionDetailCache(id, entry, { lasting: false })
}
