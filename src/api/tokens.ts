/** The tokens of the session, as they lie in the storage. */
import { toText } from '@/base/fields'
import type { TokenAnswer } from '@/model/sign-in/answers'
import { storage } from '@/phone/storage/storage'
import { isScrambledValue, scrambleForStorage, unscrambleStoredValue } from './secret-text'

const ACCESS_KEY = 'auth_token'
const REFRESH_KEY = 'auth_refresh_token'
const REFRESH_EXPIRY_KEY = 'auth_refresh_expires_at'

/** Three non-empty parts. Anything else is no access token and leaves the storage when it is met. */
export function isJwt(token: string): boolean {
  return /^[^.]+\.[^.]+\.[^.]+$/.test(token)
}

export function readAccessToken(): string {
  const token = readSecret(ACCESS_KEY)
  if (isJwt(token)) return token
  storage.remove(ACCESS_KEY)
  return ''
}

export function writeAccessToken(token: string): void {
  writeSecret(ACCESS_KEY, token)
}

export function readRefreshToken(): string {
  return readSecret(REFRESH_KEY)
}

function writeRefreshToken(token: string): void {
  writeSecret(REFRESH_KEY, token)
}

/** What was read last under each key. Every request asks for a token, and decrypting it takes a slow phone a while. */
const lastRead = new Map<string, { stored: string; secret: string }>()

/** Earlier versions stored plain texts; one that is met is scrambled on the spot. */
function readSecret(key: string): string {
  const stored = toText(storage.get(key))
  if (stored && !isScrambledValue(stored)) writeSecret(key, stored)
  const known = lastRead.get(key)
  if (known?.stored === stored) return known.secret
  const secret = unscrambleStoredValue(stored)
  if (secret) lastRead.set(key, { stored, secret })
  else lastRead.delete(key)
  return secret
}

function writeSecret(key: string, secret: string): void {
  if (secret) storage.set(key, scrambleForStorage(secret))
  else storage.remove(key)
}

/** Milliseconds; 0 when none is known. */
export function getRefreshExpiresAt(): number {
  return Number(storage.get(REFRESH_EXPIRY_KEY)) || 0
}

export function writeRefreshExpiresAt(value: unknown): void {
  const time = toTimestamp(value)
  if (time) storage.set(REFRESH_EXPIRY_KEY, time)
  else storage.remove(REFRESH_EXPIRY_KEY)
}

/** Expiries arrive as milliseconds or as a date text; 0 for anything else. */
export function toTimestamp(value: unknown): number {
  if (typeof value === 'number') return value || 0
  return typeof value === 'string' ? Date.parse(value) || 0 : 0
}

/** Whether it can still bring a new access token, as far as this phone's clock tells. */
export function isRefreshTokenLive(): boolean {
  const expiresAt = getRefreshExpiresAt()
  return readRefreshToken() !== '' && (expiresAt === 0 || expiresAt > Date.now())
}

export function clearRefreshToken(): void {
  storage.remove(REFRESH_KEY)
  storage.remove(REFRESH_EXPIRY_KEY)
}

/** Came from the server and had ended by this phone's clock, which must be fast. The server says when it really ends. */
let tokenOfFastClock = ''

/** An answer without a refresh token leaves the stored one as it is. */
export function storeAuthTokens({ token, refreshToken, refreshExpiresAt }: TokenAnswer): void {
  if (!token) return
  writeAccessToken(token)
  tokenOfFastClock = ''
  if (isAccessTokenExpiring(token)) tokenOfFastClock = token
  if (!refreshToken) return
  writeRefreshToken(refreshToken)
  writeRefreshExpiresAt(toTimestamp(refreshExpiresAt) > Date.now() ? refreshExpiresAt : 0)
}

/** Milliseconds; 0 when the token doesn't tell. */
export function readJwtExpiry(token: string): number {
  try {
    const payload = token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/')
    const { exp } = JSON.parse(atob(payload)) as { exp?: unknown }
    return typeof exp === 'number' && Number.isFinite(exp) ? exp * 1000 : 0
  } catch {
    return 0
  }
}

/** Whether the token ends within `skew` ms. One that doesn't tell its end never counts as ending. */
export function isAccessTokenExpiring(token: string, skew = 60_000): boolean {
  const expiry = readJwtExpiry(token)
  return expiry !== 0 && token !== tokenOfFastClock && Date.now() + Math.max(0, skew || 0) >= expiry
}

/** First step of the start: a token that an earlier version stored plainly doesn't stay so. */
export function migratePlainAccessToken(): void {
  readSecret(ACCESS_KEY)
}
