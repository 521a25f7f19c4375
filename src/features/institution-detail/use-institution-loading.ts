/** The record of one school: at once what is known of it, then what the server says, and that again when it changes. */
import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { ApiError } from '@/api/api-error'
import { appEventBus } from '@/base/event-bus'
import { latestOnly } from '@/base/latest'
import { writeLogLine } from '@/base/log'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { resolveGalleryVideoPlayRef } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { pickInstitutionReviewStats } from '@/model/reviews/ratings'
import {
  consumeInstitutionChangedMark,
  getInstitutionDetailCache,
  hasInstitutionChangedMark,
  invalidateInstitutionDetailCache,
  putInstitutionDetailCache,
} from '@/records/institutions/detail-cache'
import { DECISION_FRESH_MS, DETAIL_PREFETCH_FRESH_MS } from '@/records/institutions/detail-prefetch'
import { galleryFieldsOf } from '@/records/institutions/detail-preparation'
import { fetchPublicInstitution } from '@/records/institutions/institution-calls'
import { mergeInstitutionRecord } from '@/records/institutions/institution-merge'
import type { LoadState } from '@/ui/use-loader'

interface OpenInstitution {
  id: number
  /** What the opener knows of the school, such as a row of a list. It may learn more while the school is open. */
  seed: Readonly<Ref<InstitutionRecord | null>>
  isActive: Readonly<Ref<boolean>>
  /** Answers wait until then, since a new record would make the page stutter while it slides in. */
  isSettled: Readonly<Ref<boolean>>
}

export function useInstitutionLoading({ id, seed: row, isActive, isSettled }: OpenInstitution) {
  const seed = computed(() => row.value && readInstitution(row.value))
  const inst = shallowRef(knownRecord(id, seed.value))
  /** Why there is nothing to show. */
  const failure = ref<'missing' | 'failed' | null>(null)
  /** The school's card knows neither its calendar nor most pictures. */
  const isWhole = ref(getInstitutionDetailCache(id)?.apiPrefetchCore === true)
  const hasFailed = ref(false)
  const state = computed<LoadState>(() => (isWhole.value ? 'ready' : hasFailed.value ? 'failed' : 'loading'))
  const latest = latestOnly()
  /** When the last load began, 0 after one that failed. */
  let loadedAt = 0
  let hasAskedForVideo = false

  async function load({
    cacheBust = hasInstitutionChangedMark(id) || lacksIntroVideo(inst.value),
  } = {}): Promise<void> {
    const isCurrent = latest.begin()
    const reviewStats = cacheBust ? null : pickInstitutionReviewStats(inst.value)
    loadedAt = Date.now()
    failure.value = null
    hasFailed.value = false
    try {
      const query = { scope: 'core', cacheBust, skipStats: reviewStats !== null, reviewStats }
      const { institution } = await fetchPublicInstitution(id, query)
      await whenTrue(isSettled)
      if (!isCurrent()) return
      if (!institution) throw new Error('The answer has no school')
      take(institution)
    } catch (error) {
      if (!isCurrent()) return
      writeLogLine('error', 'institution-detail', 'loadInstitution failed', { id, error })
      loadedAt = 0
      hasFailed.value = true
      if (error instanceof ApiError && error.statusCode === 404) forget()
      else if (!inst.value) failure.value = 'failed'
      return
    }
    if (!lacksIntroVideo(inst.value) || hasAskedForVideo) return
    hasAskedForVideo = true
    await load({ cacheBust: true })
  }

  function take(answer: InstitutionRecord): void {
    const record = mergeInstitutionRecord(answer, inst.value)
    invalidateStaleMediaForRecord(record)
    consumeInstitutionChangedMark(id)
    inst.value = record
    isWhole.value = true
    const gallery = galleryFieldsOf(record)
    if (!gallery.gallerySlides?.length) return
    const { faculty } = getInstitutionDetailCache(id) ?? {}
    putInstitutionDetailCache(id, { inst: record, faculty, ...gallery, fetchedAt: loadedAt, apiPrefetchCore: true })
  }

  /** What this phone still knows of a school that is gone would only be up for sale. */
  function forget(): void {
    invalidateInstitutionDetailCache(id)
    inst.value = null
    failure.value = 'missing'
    // Its card goes too.
    appEventBus.emit('institutions_list_changed', { id: null })
  }

  /** For a family that wants to enroll: the page may have been open for long. */
  function renew(): void {
    if (Date.now() - loadedAt >= DECISION_FRESH_MS) void load()
  }

  function loadWhenDue(): void {
    const isOld = Date.now() - loadedAt >= DETAIL_PREFETCH_FRESH_MS
    if (isActive.value && (isOld || hasInstitutionChangedMark(id) || lacksIntroVideo(inst.value))) void load()
  }

  watch(isActive, loadWhenDue, { immediate: true })
  watch(seed, known => {
    if (!inst.value) inst.value = known
    else if (changedAt(known) > changedAt(inst.value)) {
      inst.value = mergeInstitutionRecord(known, inst.value)
      void load({ cacheBust: true })
    }
  })
  const stopListening = [
    appEventBus.on('institutions_list_changed', changed => {
      if (changed.id !== id) return
      hasAskedForVideo = false
      void load({ cacheBust: true })
    }),
    appEventBus.on('institution_review_stats_changed', ({ id: changedId, reviewCount, ...ratings }) => {
      if (changedId !== id || !inst.value) return
      const rating = ratings.displayRating ?? ratings.rating
      inst.value = { ...inst.value, reviewCount, ...(rating !== null && { rating, displayRating: rating }) }
    }),
  ]
  onScopeDispose(() => {
    latest.cancel()
    for (const stop of stopListening) stop()
  })

  return { inst, state, failure, load, renew }
}

/** What the opener and earlier visits know together; where they differ, the newer one counts. */
function knownRecord(id: number, seed: InstitutionRecord | null): InstitutionRecord | null {
  const cached = getInstitutionDetailCache(id)?.inst ?? null
  if (!seed || !cached) return seed ?? cached
  return changedAt(cached) > changedAt(seed)
    ? mergeInstitutionRecord(cached, seed)
    : mergeInstitutionRecord(seed, cached)
}

function changedAt(record: InstitutionRecord | null): number {
  return Date.parse(record?.updatedAt ?? '') || 0
}

/** Rows and older answers say that there is a video, and leave it out. */
function lacksIntroVideo(record: InstitutionRecord | null): boolean {
  if (!record?.hasGalleryIntroVideo) return false
  return !Object.values(record.galleryTagVideos ?? {}).some(video => resolveGalleryVideoPlayRef(video))
}

async function whenTrue(flag: Readonly<Ref<boolean>>): Promise<void> {
  if (!flag.value) await new Promise(resolve => watch(flag, resolve, { once: true }))
}
