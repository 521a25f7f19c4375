/*
 * Checks how openAddressInMaps gets from an address to a map search: by the remembered app, by the
 * person's choice, or not at all. The link is built by the real code, and the recorded navigations
 * show the outcome.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { showActionSheet, showToast } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'
import { navigations, openAt } from '@/phone/testing/pages'
import { openAddressInMaps } from './web-pages'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/device/device', () => ({}))
vi.mock('@/phone/layers/feedback', () => ({ showActionSheet: vi.fn(), showToast: vi.fn() }))

const onCopy = vi.fn()

beforeEach(() => {
  openAt('/pages/index/index')
  storage.remove('defaultNavApp')
  vi.clearAllMocks()
})

it('an address opens in the map app that the phone remembers', async () => {
  storage.set('defaultNavApp', '2')
  await openAddressInMaps(' 满家乐 ', { onCopy })
  // Encoded twice: once as the search text, and once more as the `url` of the page around it.
  const page = encodeURIComponent(`https://map.baidu.com/search?query=${encodeURIComponent('满家乐')}`)
  expect(navigations).toEqual([`push /subPkg/common-webview/common-webview?url=${page}`])
  expect(showActionSheet).not.toHaveBeenCalled()
})

// Entries 0 to 3 are map apps, so 1 opens a page and 4 copies; null is a cancelled sheet, which
// does neither.
it.each([
  [1, 1, 0],
  [4, 0, 1],
  [null, 0, 0],
])('without one the person chooses: %j', async (chosen, pages, copies) => {
  // 7 is no index of a map app, so the sheet opens as if nothing were remembered.
  storage.set('defaultNavApp', 7)
  vi.mocked(showActionSheet).mockImplementation(async () => chosen ?? Promise.reject(new Error('cancel')))
  await openAddressInMaps('KL', { onCopy })
  expect([navigations.length, onCopy.mock.calls.length]).toEqual([pages, copies])
})

it('no address is said to be none', async () => {
  await openAddressInMaps(' ')
  expect(showToast).toHaveBeenCalledWith('暂无地址')
})
