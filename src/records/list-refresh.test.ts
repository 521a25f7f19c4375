import { beforeEach, expect, it, vi } from 'vitest'
import { clearMediaExpiresAt, noteMediaExpiresAt } from '@/api/media-expiry'
import { setServer } from '@/phone/testing/http'
import { decideListMediaRefresh, handleMediaListOnShow, isTabShowRefreshDue } from './list-refresh'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/media/signing/region', () => ({ getMediaReadRegion: () => 'intl', rewriteBucketHostForRegion: String }))
vi.stubGlobal('location', { origin: 'http://app.test' })

const now = 1_800_000_000_000
const minutesAgo = (minutes: number) => now - minutes * 60_000

beforeEach(() => {
  vi.useFakeTimers({ now })
  clearMediaExpiresAt()
})

it.each([
  [{ skipNext: true, force: true }, 'skip'],
  [{ force: true }, 'initial'],
  [{ hasData: true, lastRefreshAt: minutesAgo(10) }, 'skip'],
  [{ hasData: true, lastRefreshAt: minutesAgo(10), listChangedPending: true }, 'refresh'],
  [{ hasData: true, lastRefreshAt: minutesAgo(30) }, 'refresh'],
  [{ hasData: true }, 'refresh'],
])('a list with %j: %s', (list, decision) => {
  expect(decideListMediaRefresh(list)).toBe(decision)
})

it('has addresses signed anew before they end', async () => {
  noteMediaExpiresAt(now / 1000 + 500)
  const cover = 'https://app.test/uploads/a.jpg?Signature=old'
  const signed = 'https://app.test/uploads/a.jpg?Signature=new'
  setServer(() => ({ data: { items: [{ raw: cover, signed }] } }))
  const applied: unknown[] = []
  const list = {
    hasData: true,
    getRenewTargets: () => [{ id: 1, cover }],
    applyRenewed: (rows: object[]) => applied.push(rows),
  }
  expect(await handleMediaListOnShow(list)).toBe('renew')
  expect(applied).toEqual([[{ id: 1, cover: signed }]])
})

it('a tab loads again after its time, or when it never has', () => {
  const due = [0, 'x', now - 30_000, now - 29_999].map(loadedAt => isTabShowRefreshDue(loadedAt))
  expect(due).toEqual([true, true, true, false])
})
