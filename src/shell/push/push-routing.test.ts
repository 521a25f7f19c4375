/*
 * Sends one refused-reply payload through `routePushPayload` and checks the page it opens, with
 * navigation faked and the sign-out and chat hand-off modules emptied.
 */
import { expect, test, vi } from 'vitest'
import { navigations } from '@/phone/testing/pages'
import { routePushPayload } from './push-routing'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/session/logout', () => ({}))
vi.mock('../links/hand-off', () => ({}))

test('a refused reply leads to the schools of the merchant', () => {
  routePushPayload({ payload: { type: 'merchant_reply_audit', institutionId: 102 } })
  expect(navigations).toEqual(['push /subPkgAdmin/merchant/merchant'])
})
