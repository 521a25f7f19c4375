/** The one place that knows who is signed in. */
import { shallowRef } from 'vue'
import {
  clearRefreshToken,
  isAccessTokenExpiring,
  isRefreshTokenLive,
  readAccessToken,
  storeAuthTokens,
  writeAccessToken,
} from '@/api/tokens'
import { appEventBus } from '@/base/event-bus'
import { isRecord, toText } from '@/base/fields'
import type { UserRole } from '@/model/account/roles'
import { startAnewAfter, storage } from '@/phone/storage/storage'
import { callOffForgetting } from './accounts/account-traces'
import { followNumberOf } from './accounts/remembered-accounts'
import { stopProfilePolling } from './polls'
import { sessionSnapshot, toSessionUser, type LoginResponse, type SessionUser } from './user'

const USER_KEY = 'user_info'
/** The owner of what a guest leaves behind. */
const NOBODY = 'anonymous'
/** For this long after a sign-out, answers to requests of the old session end nothing. */
const QUIET_WINDOW_MS = 20_000

const sessionUser = shallowRef<SessionUser | null>(null)
let generation = 0
let quietUntil = 0

/** The signed-in person in memory, or null. Reactive. */
export function getCurrentUser(): SessionUser | null {
  return sessionUser.value
}

export function getCurrentRole(): UserRole | null {
  return sessionUser.value?.role ?? null
}

/** Rises whenever the session ends or its token is replaced. Read it before a wait and compare it after. */
export function getSessionGeneration(): number {
  return generation
}

function startAuthErrorQuietWindow(ms = QUIET_WINDOW_MS): void {
  quietUntil = Date.now() + ms
}

export function isAuthQuietWindowOpen(): boolean {
  return Date.now() < quietUntil
}

/** Signs in, takes over newer tokens or a newer record, or signs out with null. */
export function setSession(answer: LoginResponse | null): void {
  if (!answer) return signOut()
  const before = sessionSnapshot(sessionUser.value)
  const isNewToken = !!answer.token && answer.token !== readAccessToken()
  if (isNewToken) {
    generation++
    stopProfilePolling()
    storeAuthTokens(answer)
  }
  if (answer.user !== undefined) keepUser(toSessionUser(answer.user))
  if (isNewToken || sessionSnapshot(sessionUser.value) !== before) emitAccountChanged()
}

function signOut(): void {
  const existed = sessionUser.value !== null || readAccessToken() !== ''
  if (existed) startAuthErrorQuietWindow()
  clearLocalSession()
  clearRefreshToken()
  if (existed) emitAccountChanged()
}

/** Drops the session without a word, where another account follows at once. The refresh token stays. */
export function clearLocalSession(): void {
  generation++
  stopProfilePolling()
  writeAccessToken('')
  keepUser(null)
}

function keepUser(user: SessionUser | null): void {
  if (user) followNumberOf(user, sessionUser.value)
  sessionUser.value = user
  if (user && !user.pendingDeletion) callOffForgetting(user.uid)
  if (user) storage.set(USER_KEY, user)
  else storage.remove(USER_KEY)
}

function emitAccountChanged(): void {
  const user = sessionUser.value
  appEventBus.emit('account-changed', { user: user && { ...user }, role: getCurrentRole() })
}

/** Brings the stored user back into memory. */
export function loadStoredUser(): void {
  const stored = storage.get(USER_KEY)
  const user = readAccessToken() ? toSessionUser(stored) : null
  const isFormerLogin = !user && isRecord(stored) && !!stored.openid && toSessionUser(stored) === null
  if (isFormerLogin) clearLocalSession()
  else sessionUser.value = user
}

/** When another window of the app signs somebody else in, or out, this one starts anew. */
export function followOtherWindows(): void {
  startAnewAfter((key, value) => key === USER_KEY && (ownerKeyOf(value) || NOBODY) !== getUserOwnerKey())
}

/** The record under which the last session was stored, also when its token is gone. */
export function storedUser(): SessionUser | null {
  return toSessionUser(storage.get(USER_KEY))
}

/** Also when the next request has to renew the access token first: a phone without network stays signed in. */
export function isLoggedIn(): boolean {
  const token = readAccessToken()
  if (!token || (isAccessTokenExpiring(token) && !isRefreshTokenLive())) return false
  if (!sessionUser.value) loadStoredUser()
  return sessionUser.value !== null
}

/** Belongs at the end of every storage key that holds somebody's own data. */
export function getUserOwnerKey(): string {
  return ownerKeyOf(sessionUser.value) || ownerKeyOf(storage.get(USER_KEY)) || NOBODY
}

function ownerKeyOf(user: unknown): string {
  if (!isRecord(user)) return ''
  if (toText(user.uid)) return `u${toText(user.uid)}`
  return toText(user.phone) && `p${toText(user.phone)}`
}
