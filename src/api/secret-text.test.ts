import { expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { scrambleForStorage, unscrambleStoredValue } from './secret-text'
import { readAccessToken, writeRefreshExpiresAt, getRefreshExpiresAt } from './tokens'

const key = vi.hoisted(() => ({ now: new Uint8Array(32).fill(1) }))
vi.mock('@/phone/storage/protected-key', () => ({ protectedKey: () => key.now }))

it('opens what it has scrambled, and only with the key of this phone', () => {
  const secret = 'a.密码 🙂.c'
  const stored = scrambleForStorage(secret)
  expect(stored).toMatch(/^enc:v1:[A-Za-z0-9+/]+=*$/)
  expect(unscrambleStoredValue(stored)).toBe(secret)
  expect(unscrambleStoredValue(stored.replace(/(?<=v1:.{9})./, char => (char === 'A' ? 'B' : 'A')))).toBe('')
  key.now = new Uint8Array(32).fill(2)
  expect(unscrambleStoredValue(stored)).toBe('')
})

it('scrambles a plain token of an earlier version when it is met, and drops what is none', () => {
  storage.set('auth_token', 'a.b.c')
  expect(readAccessToken()).toBe('a.b.c')
  expect(storage.get('auth_token')).toMatch(/^enc:v1:/)
  storage.set('auth_token', 'a..c')
  expect([readAccessToken(), storage.get('auth_token')]).toEqual(['', undefined])
})

it.each([
  [1_800_000_000_000, 1_800_000_000_000],
  ['2027-01-15T08:00:00.000Z', 1_800_000_000_000],
  ['soon', 0],
  [undefined, 0],
])('reads %s as the end of a refresh token', (value, expected) => {
  writeRefreshExpiresAt(value)
  expect(getRefreshExpiresAt()).toBe(expected)
})
