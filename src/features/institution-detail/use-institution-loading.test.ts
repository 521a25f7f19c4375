import { beforeEach, describe, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef, type EffectScope } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { normalizeGalleryVideo } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import {
  consumeInstitutionChangedMark,
  getInstitutionDetailCache,
  hasInstitutionChangedMark,
  invalidateInstitutionDetailCache,
  notifyInstitutionChanged,
  putInstitutionDetailCache,
} from '@/records/institutions/detail-cache'
import { useInstitutionLoading } from './use-institution-loading'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.spyOn(console, 'error').mockImplementation(() => {})

const NOW = 1_800_000_000_000
const MINUTE = 60_000
const id = 5
const images = [{ key: 'school.jpg', updatedAt: 1 }]
const galleryIntroVideo = normalizeGalleryVideo({ status: 'ready', fileBase: 'school' })
const queries = () => requests.map(({ url }) => new URL(url).search)
const answer = (institution?: object) => setServer(() => ({ data: { institution } }))
const settle = () => vi.advanceTimersByTimeAsync(0)

let scope: EffectScope | undefined

/** Leaves the school that was open before. */
function open({ row = null, settled = true }: { row?: InstitutionRecord | null; settled?: boolean } = {}) {
  scope?.stop()
  scope = effectScope()
  const seed = shallowRef(row)
  const isActive = ref(true)
  const isSettled = ref(settled)
  return { ...scope.run(() => useInstitutionLoading({ id, seed, isActive, isSettled }))!, seed, isActive, isSettled }
}

beforeEach(() => {
  scope?.stop()
  vi.useFakeTimers({ now: NOW })
  invalidateInstitutionDetailCache(id)
  consumeInstitutionChangedMark(id)
  answer({ id, name: 'Palm' })
})

describe('a school that opens', () => {
  it.each<[string, InstitutionRecord | null, string[]]>([
    ['nothing is known', null, ['?scope=core']],
    ['its card has no review figures', { id }, ['?scope=core']],
    [
      'its card has them',
      { id, reviewCount: 7, displayRating: 4.5 },
      ['?scope=core&skipStats=1&reviewCount=7&displayRating=4.5'],
    ],
    ['its video is known', { id, hasGalleryIntroVideo: true, galleryIntroVideo }, ['?scope=core']],
    [
      'there should be a video, and even the newest answer has none',
      { id, reviewCount: 7, hasGalleryIntroVideo: true },
      [`?scope=core&t=${NOW}`, `?scope=core&t=${NOW}`],
    ],
  ])('asks the server when %s', async (_, row, asked) => {
    open({ row })
    await settle()
    expect(queries()).toEqual(asked)
  })

  it('asks past every cache after a change, once', async () => {
    notifyInstitutionChanged(id)
    for (const search of [`?scope=core&t=${NOW}`, '?scope=core']) {
      answer({ id })
      open()
      await settle()
      expect(queries()).toEqual([search])
    }
  })

  it('shows what its card and earlier visits know, the newer of them where they differ', () => {
    const cached = { id, name: 'Old', phone: '+60 1', updatedAt: '2026-05-01T00:00:00Z' }
    putInstitutionDetailCache(id, { inst: cached })
    const shown = (updatedAt: string) => open({ row: { id, name: 'Row', homeSlogan: 'Hi', updatedAt } }).inst.value
    expect(shown('2026-05-02T00:00:00Z')).toMatchObject({ name: 'Row', phone: '+60 1', homeSlogan: 'Hi' })
    expect(shown('2026-04-02T00:00:00Z')).toMatchObject({ name: 'Old', phone: '+60 1', homeSlogan: 'Hi' })
    expect(open().inst.value).toMatchObject(cached)
  })

  it('is there the next time without network, if it has pictures', async () => {
    answer({ id, name: 'Palm', images })
    open()
    await settle()
    setServer(noNetwork)
    const { inst, failure } = open()
    await settle()
    expect(inst.value).toMatchObject({ name: 'Palm', images })
    expect(failure.value).toBeNull()
  })

  it.each([
    ['missing', () => ({ status: 404 })],
    // A public network that wants a login first answers with a page of its own.
    ['failed', () => ({ data: '<html></html>' })],
    ['failed', () => ({ status: 502 })],
    ['failed', noNetwork],
  ])('is %s when nothing is known and nothing comes', async (reason, server) => {
    setServer(server)
    const { inst, failure, load } = open()
    await settle()
    expect([inst.value, failure.value]).toEqual([null, reason])
    answer({ id, name: 'Palm' })
    await load()
    expect([inst.value?.name, failure.value]).toEqual(['Palm', null])
  })

  it('takes an answer only once it has slid in, and none after it was left', async () => {
    const { inst, isSettled } = open({ row: { id, name: 'Row' }, settled: false })
    await settle()
    expect(inst.value?.name).toBe('Row')
    isSettled.value = true
    await settle()
    expect(inst.value?.name).toBe('Palm')

    answer({ id, name: 'Late', images })
    const left = open({ row: { id, name: 'Row' } })
    scope?.stop()
    await settle()
    expect(left.inst.value?.name).toBe('Row')
    expect(getInstitutionDetailCache(id)).toBeNull()
  })
})

describe('an open school', () => {
  async function openAndAnswer() {
    const school = open({ row: { id, updatedAt: '2026-05-01T00:00:00Z' } })
    await settle()
    requests.length = 0
    return school
  }

  it('loads anew when it comes back after ten minutes, or after a failure', async () => {
    const { isActive } = await openAndAnswer()
    const comeBackAfter = async (minutes: number) => {
      isActive.value = false
      await vi.advanceTimersByTimeAsync(minutes * MINUTE)
      isActive.value = true
      await settle()
      return requests.length
    }
    expect(await comeBackAfter(9)).toBe(0)
    setServer(noNetwork)
    expect(await comeBackAfter(1)).toBe(1)
    answer({ id })
    expect(await comeBackAfter(0)).toBe(1)
    expect(await comeBackAfter(0)).toBe(1)
  })

  it('loads anew when it has changed', async () => {
    const { seed } = await openAndAnswer()
    const bust = `?scope=core&t=${NOW}`
    seed.value = { id, updatedAt: '2026-05-01T00:00:00Z' }
    appEventBus.emit('institutions_list_changed', { id: null })
    notifyInstitutionChanged(id + 1)
    await nextTick()
    expect(queries()).toEqual([])
    notifyInstitutionChanged(id)
    seed.value = { id, updatedAt: '2026-05-02T00:00:00Z' }
    await settle()
    expect(queries()).toEqual([bust, bust])
    expect(hasInstitutionChangedMark(id)).toBe(false)
  })

  it('goes with everything known of it once the server says that it is gone, and stays for any other failure', async () => {
    answer({ id, name: 'Palm', images })
    const { inst, failure, renew } = open()
    await settle()
    for (const server of [noNetwork, () => ({ status: 502 }), () => ({ data: '<html></html>' })]) {
      setServer(server)
      await vi.advanceTimersByTimeAsync(MINUTE)
      renew()
      await settle()
      expect([inst.value?.name, failure.value]).toEqual(['Palm', null])
    }
    setServer(() => ({ status: 404 }))
    renew()
    await settle()
    expect([inst.value, failure.value]).toEqual([null, 'missing'])

    setServer(noNetwork)
    expect(open().inst.value).toBeNull()
  })

  it('has the news of its card already when it opens again', async () => {
    const { inst, seed, isActive, isSettled } = await openAndAnswer()
    isActive.value = isSettled.value = false
    seed.value = { id, name: 'Palm & Fern', updatedAt: '2026-05-02T00:00:00Z' }
    await settle()
    expect(inst.value?.name).toBe('Palm & Fern')
  })

  it('follows new review figures', async () => {
    const { inst } = await openAndAnswer()
    const figures = { reviewCount: 8, rating: 4.2, displayRating: 4.6 }
    appEventBus.emit('institution_review_stats_changed', { ...figures, id: id + 1 })
    expect(inst.value?.reviewCount).toBeUndefined()
    appEventBus.emit('institution_review_stats_changed', { ...figures, id })
    appEventBus.emit('institution_review_stats_changed', { id, reviewCount: 9, rating: null, displayRating: null })
    expect(inst.value).toMatchObject({ name: 'Palm', reviewCount: 9, rating: 4.6, displayRating: 4.6 })
  })
})
