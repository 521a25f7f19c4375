import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneFailure } from '@/phone/failure'
import { requests, setServer } from '@/phone/testing/http'
import { signInByApple } from './apple-sign-in'

/** How long the tokens live that Apple hands out, in seconds; a text is its failure. */
const apple = vi.hoisted((): { tokens: (number | string)[] } => ({ tokens: [] }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/identity/sign-in', () => ({
  signOutFromApple: async () => {},
  signInWithApple: async () => {
    const next = apple.tokens.shift()!
    if (typeof next === 'string') throw new PhoneFailure(next)
    const exp = Math.floor(Date.now() / 1000) + next
    return { appleInfo: { identityToken: `${next}.${btoa(JSON.stringify({ exp }))}.s` } }
  },
}))

const sentTokens = () => requests.map(({ data }) => parseInt(String((data as { identityToken: string }).identityToken)))

beforeEach(() => setServer(() => ({ data: { token: 't' } })))

test.each([
  { what: 'a fresh token', tokens: [600], sent: [600] },
  { what: 'one that is about to end is renewed', tokens: [60, 600], sent: [600] },
  { what: 'one that stays too old', tokens: [10, 10], sent: [], fails: '凭证已过期' },
  { what: 'one that the server finds stale is renewed once', tokens: [600, 500], stale: 1, sent: [600, 500] },
  { what: 'and not twice', tokens: [600, 500], stale: 2, sent: [600, 500], fails: 'stale' },
  { what: 'a cancel is no failure', tokens: ['login:fail AuthorizationError 1001'], sent: [], answer: null },
])('$what', async ({ tokens, stale = 0, sent, fails, answer = { token: 't' } }) => {
  apple.tokens = tokens
  let refusals = stale
  setServer(() =>
    refusals-- > 0 ? { status: 401, data: { error: 'APPLE_TOKEN_STALE', message: 'stale' } } : { data: { token: 't' } },
  )
  if (fails) await expect(signInByApple()).rejects.toThrow(fails)
  else expect(await signInByApple()).toEqual(answer)
  expect(sentTokens()).toEqual(sent)
})
