/*
 * Checks that leaving a chat returns to its school. The stubbed goBack either finds a page below
 * or runs what is meant for the first page, and the recorded navigations and the id left for
 * reopening show which way was taken. The expectations share storage and `hasPageBelow`, so their
 * order counts.
 */
import { expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { navigations, openAt } from '@/phone/testing/pages'
import { takePendingReopenInstDetail } from './hand-off'
import { returnToInstitutionDetail } from './institution-pages'

const phone = vi.hoisted(() => ({ hasPageBelow: true }))
vi.mock('@/phone/pages', async () => ({
  ...(await import('@/phone/testing/pages')),
  goBack: async ({ atFirstPage }: { atFirstPage: () => unknown }) => phone.hasPageBelow || atFirstPage(),
}))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))

it('a chat leads back to the school that it was opened from, also when nothing lies below it', async () => {
  const back = async (mode: 'page' | 'drawer') => {
    openAt('/subPkgExtra/institution-cs-chat/institution-cs-chat')
    const isUnderWay = returnToInstitutionDetail({ mode, id: 7 })
    // With a page below there is no navigation to wait for; otherwise this retries until one is
    // recorded.
    await vi.waitFor(() => phone.hasPageBelow || expect(navigations).toHaveLength(1))
    return [isUnderWay, navigations[0], takePendingReopenInstDetail()]
  }
  expect(returnToInstitutionDetail()).toBe(false)
  expect(await back('drawer')).toEqual([true, undefined, 0])
  phone.hasPageBelow = false
  expect(await back('drawer')).toEqual([true, 'switchTab /pages/index/index', 7])
  expect(await back('page')).toEqual([true, 'push /subPkg/institution-detail/institution-detail?id=7', 0])
  // Called without arguments, it falls back on the stored mode and id and uses them up, so the
  // second call gives false.
  storage.set('pending_institution_cs_return_mode', 'page')
  storage.set('pending_institution_cs_return_id', 8)
  expect([returnToInstitutionDetail(), returnToInstitutionDetail()]).toEqual([true, false])
})
