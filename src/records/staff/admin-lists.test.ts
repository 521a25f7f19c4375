/*
 * Runs the staff's list cache and the editor's seeds with a faked clock and session, so each test
 * decides what time it is and who is signed in. Each test begins as u1 with the stored record
 * removed.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import {
  getAdminListsCache,
  restoreAdminListsFromDisk,
  saveAdminListsCache,
  stashInstitutionEditSeed,
  takeInstitutionEditSeed,
} from './admin-lists'

/**
 * Lifted along with the mock below, whose factory reads it. The key is read afresh on each call,
 * so setting `as` switches the account mid-test.
 */
const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('@/session/session-store', () => ({ getUserOwnerKey: () => signedIn.as }))

const hubList = [{ id: 1 }] as never[]

beforeEach(() => {
  vi.useFakeTimers()
  signedIn.as = 'u1'
  storage.remove('admin_lists_disk_v1')
})

it('keeps lists for a week', () => {
  const { ownerKey } = getAdminListsCache()
  saveAdminListsCache({ ownerKey, hubList, hubNavKey: 'swim' })
  // Names no list, so the merge has to keep `hubList` and `hubNavKey` from the save before.
  saveAdminListsCache({ ownerKey, lastHubRefreshAt: 5 })
  expect(restoreAdminListsFromDisk()).toBe(true)
  expect(getAdminListsCache()).toMatchObject({ hubList, hubNavKey: 'swim', lastHubRefreshAt: 5, allList: [] })
  // Eight days, one more than the cache allows.
  vi.advanceTimersByTime(8 * 24 * 60 * 60 * 1000)
  expect(restoreAdminListsFromDisk()).toBe(false)
})

it('shows nobody the lists of another account, also when its page closes late', () => {
  const { ownerKey } = getAdminListsCache()
  saveAdminListsCache({ ownerKey, hubList })
  signedIn.as = 'u2'
  expect([getAdminListsCache().hubList, restoreAdminListsFromDisk()]).toEqual([[], false])
  saveAdminListsCache({ ownerKey, hubList })
  expect([getAdminListsCache().hubList, restoreAdminListsFromDisk()]).toEqual([[], false])
})

it('hands the best known content to the editor, once', () => {
  // Text '12' and number 12 meet at one key, and `published` wins over `draft`. The id 0 below is
  // never stashed.
  stashInstitutionEditSeed({ id: '12', published: { name: 'online' }, draft: { name: 'draft' } })
  stashInstitutionEditSeed({ id: 0, draft: {} })
  expect([takeInstitutionEditSeed(12), takeInstitutionEditSeed(12), takeInstitutionEditSeed(0)]).toEqual([
    { name: 'online' },
    null,
    null,
  ])
})
