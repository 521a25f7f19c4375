import { beforeEach, describe, expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { setSession } from '@/session/session-store'
import { putInstitutionDetailCache } from '../institutions/detail-cache'
import { hubItemToContentRecord, institutionToContentRecord, normalizeContentRecord } from './content-record'
import { isContentFavorited, loadBrowseHistory, loadFavorites, loadHistoryClearedAt } from './content-record-lists'
import { syncContentRecords } from './content-record-sync'
import {
  clearBrowseHistory,
  recordBrowseHistory,
  removeFavorite,
  removeHistoryRecords,
  setFavorite,
  toggleFavorite,
  wipeLocalContentRecords,
} from './content-records'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

type Sent = Record<string, { id: unknown }[]> & { clearHistory: boolean; historyClearedAt: number }

const school = (id: number | string) => ({ type: 'institution', id, title: `学校${id}` })
const idsOf = (list: readonly { id: unknown }[] = []) => list.map(({ id }) => id)
const sent = () => requests.map(({ data }) => data as unknown as Sent)
const signIn = (uid: number) => setSession({ token: `${uid}.e.f`, user: { uid } })

/** A server that answers when the test says so. */
function slowServer() {
  const answers: ((reply: object) => void)[] = []
  setServer(() => new Promise(resolve => answers.push(data => resolve({ data }))))
  return { answer: (reply: object) => answers.shift()!(reply) }
}

beforeEach(() => {
  vi.useFakeTimers()
  for (const key of storage.keys()) storage.remove(key)
  setServer(() => ({ data: {} }))
  signIn(1)
})

describe('the lists', () => {
  it('hold each thing once, the newest first', () => {
    for (const id of [1, 2, '1']) setFavorite(school(id))
    expect(idsOf(loadFavorites())).toEqual(['1', 2])
    expect([toggleFavorite(school(2)), toggleFavorite(school(3)), setFavorite({ title: '无' })]).toEqual([
      false,
      true,
      false,
    ])
    expect([isContentFavorited('institution', '3'), isContentFavorited('hub', 3)]).toEqual([true, false])
  })

  it('remember the last 50 views', () => {
    for (let id = 1; id <= 51; id++) recordBrowseHistory(school(id))
    recordBrowseHistory(school(2))
    const history = idsOf(loadBrowseHistory())
    expect([history.length, ...history.slice(0, 2), history.at(-1)]).toEqual([50, 2, 51, 3])
    expect(removeHistoryRecords([2, 1].map(id => normalizeContentRecord(school(id))!))).toBe(1)
  })
})

describe('a sync', () => {
  it('follows soon after a change, and brings what other phones have', async () => {
    setServer(() => ({ data: { favorites: [school(7), { title: 'x' }], history: [], historyClearedAt: 5 } }))
    setFavorite(school(1))
    removeFavorite('institution', 2)
    await vi.advanceTimersByTimeAsync(5_000)
    expect(sent()).toMatchObject([{ favorites: [{ id: 1 }], removedFavorites: [{ type: 'institution', id: '2' }] }])
    expect([idsOf(loadFavorites()), loadHistoryClearedAt()]).toEqual([[7], 5])
    await syncContentRecords()
    expect(sent().at(-1)?.removedFavorites).toEqual([])
  })

  it('undoes nothing that changes while it is under way', async () => {
    const server = slowServer()
    recordBrowseHistory(school(1))
    const waiting = Promise.all([syncContentRecords(), syncContentRecords()])
    await vi.advanceTimersByTimeAsync(0)
    setFavorite(school(2))
    clearBrowseHistory()
    const clearedAt = Date.now()
    server.answer({ favorites: [], history: [school(1)] })
    await vi.advanceTimersByTimeAsync(0)
    expect([idsOf(loadFavorites()), loadBrowseHistory()]).toEqual([[2], []])
    expect(sent().at(-1)).toMatchObject({ history: [], clearHistory: true, historyClearedAt: clearedAt })
    server.answer({ favorites: [school(2), school(3)], history: [] })
    await waiting
    // Whoever waited since the first request reads what the last one brought.
    expect(idsOf(loadFavorites())).toEqual([2, 3])
    await vi.advanceTimersByTimeAsync(5_000)
    expect(requests).toHaveLength(2)
  })

  it('brings nothing back that staff have emptied meanwhile', async () => {
    const server = slowServer()
    setFavorite(school(1))
    const sync = syncContentRecords()
    await vi.advanceTimersByTimeAsync(0)
    wipeLocalContentRecords()
    server.answer({ favorites: [school(1)] })
    await vi.advanceTimersByTimeAsync(0)
    server.answer({ favorites: [] })
    await sync
    expect(loadFavorites()).toEqual([])
  })

  it('carries and changes only the lists of whoever is signed in', async () => {
    const server = slowServer()
    setFavorite(school(1))
    const first = syncContentRecords()
    await vi.advanceTimersByTimeAsync(0)
    setFavorite(school(2))
    signIn(9)
    const second = syncContentRecords()
    await vi.advanceTimersByTimeAsync(0)
    server.answer({ favorites: [] })
    server.answer({ favorites: [school(5)] })
    expect(await first).toBeNull()
    await second
    await vi.advanceTimersByTimeAsync(5_000)
    expect(requests.map(({ headers }) => headers?.Authorization)).toEqual(['Bearer 1.e.f', 'Bearer 9.e.f'])
    expect([idsOf(sent()[1]!.favorites), idsOf(loadFavorites()), idsOf(loadFavorites('u1'))]).toEqual([[], [5], [2, 1]])
    setSession(null)
    setFavorite(school(8))
    await vi.advanceTimersByTimeAsync(5_000)
    expect([idsOf(loadFavorites()), requests.length]).toEqual([[8], 2])
  })

  it('of a long list sends all of it, or nothing when the account changes while it is read', async () => {
    for (let id = 1; id <= 45; id++) setFavorite(school(id))
    void syncContentRecords()
    await vi.advanceTimersByTimeAsync(100)
    void syncContentRecords()
    signIn(9)
    await vi.advanceTimersByTimeAsync(5_000)
    expect(sent().map(({ favorites }) => favorites!.length)).toEqual([45])
  })

  it('that fails leaves everything for the next one', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    setServer(noNetwork)
    setFavorite(school(1))
    removeFavorite('institution', 1)
    expect(await syncContentRecords()).toBeNull()
    await syncContentRecords()
    expect(idsOf(sent().at(-1)!.removedFavorites)).toEqual(['1'])
  })
})

describe('a kept school', () => {
  it('has the names, the price and the cover of its card', () => {
    const cover = { key: 'a/b.jpg', updatedAt: 3 }
    const institution = { id: 4, nameZh: '双棕', name: 'Palms', region: '槟城', tuition: 'RM 800', homeImages: [cover] }
    const record = institutionToContentRecord(institution)!
    expect(record).toMatchObject({ type: 'institution', title: '双棕', subtitle: '槟城', cover, coverRef: cover })
    expect(record.priceLine).toContain('RM 800')
    expect(normalizeContentRecord(record)).toEqual(record)
    const card = { homeCoverImageMode: 'aspectFit', institutionCsEnabled: true }
    expect(normalizeContentRecord({ id: 4, homeCoverImageMode: '', institutionCsEnabled: false, card })).toMatchObject(
      card,
    )

    putInstitutionDetailCache(4, { inst: institution })
    expect(normalizeContentRecord({ id: '4' })).toMatchObject({ title: '语言机构', cover, coverRef: cover })
    expect(normalizeContentRecord({ id: 4, type: 'hub' })).toMatchObject({ title: '内容', cover: '' })
    expect([institutionToContentRecord({}), hubItemToContentRecord(null)]).toEqual([null, null])
  })
})
