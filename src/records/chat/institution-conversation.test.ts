/*
 * Runs the lookup of a school's conversation id against a fake server. It is one long test whose
 * steps build on each other: the ids stored and the requests counted by one step are what the next
 * one starts from.
 */
import { expect, it, vi } from 'vitest'
import { storeAuthTokens } from '@/api/tokens'
import { requests, setServer } from '@/phone/testing/http'
import { setSession } from '@/session/session-store'
import { ensureInstitutionConvId, getCachedInstitutionConvId } from './institution-conversation'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const signIn = (uid: number) => {
  storeAuthTokens({ token: `${uid}.b.c` })
  setSession({ user: { uid, phone: String(uid), role: 'user' } })
}

it('asks once for the chat with a school, and keeps nothing for the next person', async () => {
  setServer(() => ({ data: { conversation: { id: 70 } } }))
  expect([await ensureInstitutionConvId(7), requests.length], 'signed out').toEqual([0, 0])
  signIn(1)
  // Number and text both give the key "1:7", so the second call joins the first lookup while it
  // runs.
  expect(await Promise.all([ensureInstitutionConvId(7), ensureInstitutionConvId('7')])).toEqual([70, 70])
  expect([getCachedInstitutionConvId(7), await ensureInstitutionConvId(7), requests.length]).toEqual([70, 70, 1])
  // This lookup is still waiting when person 2 signs in, so it finds another uid and gives 0
  // without saving. The call for person 2 has the key "2:8", not "1:8", and asks for itself.
  const late = ensureInstitutionConvId(8)
  signIn(2)
  setServer(() => ({ data: { conversation: { id: 80 } } }))
  expect(await Promise.all([late, ensureInstitutionConvId(8)])).toEqual([0, 80])
  setServer(() => ({ status: 500 }))
  expect(await ensureInstitutionConvId(9)).toBe(0)
})
