/*
 * Gives `currentOfferOf` one school from a fake server and lines listed at different prices, to
 * see which differences it reports and when it refuses.
 */
import { expect, test, vi } from 'vitest'
import { setServer } from '@/phone/testing/http'
import { currentOfferOf } from './current-offers'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

test('a listed line learns what its price is now, and what of it are fees', async () => {
  const institution = {
    id: 4,
    enrollmentConfig: { classDefs: [{ key: 'a', label: '听说班' }], classes: { a: { maxCount: 6 } } },
    tuitionTable: { '4周': 'RM 1500' },
    tuitionIncludeExtraFees: true,
    registrationFee: 'RM 100',
  }
  setServer(() => ({ data: { institution } }))
  const line = {
    type: 'institution',
    productId: 4,
    classKey: 'a',
    tuitionPeriod: '4周',
    classTerm: '',
  } as const
  const listed = (priceText: string, feesText: string) => currentOfferOf({ ...line, priceText, feesText })
  // The tuition of RM 1500 and the registration fee of RM 100 make RM:1600, of which RM 100 are
  // fees.
  const current = { priceText: 'RM:1600', feesText: 'RM 100' }
  expect(await listed('RM:1600', 'RM 100')).toEqual({ ok: true, current: null })
  // The price is right here, but "" differs from "RM 100", and one differing text is enough to
  // report changes.
  expect(await listed('RM:1600', '')).toMatchObject({ ok: true, current })
  expect(await listed('RM:1500', '')).toMatchObject({ ok: true, current })

  // A month that is over has to be chosen anew.
  const december = { ...line, ...current, classTerm: '2024-12' }
  // Price and fees are up to date, so only the month can cause the refusal. It is checked before
  // the texts are compared.
  expect(await currentOfferOf(december)).toMatchObject({ ok: false, hasOthers: true })
})
