/** Keeps the session alive: newer tokens, a newer user record, and the session of the last run. */
import { errorCodeOf, type ApiError } from '@/api/api-error'
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { tradeRefreshToken } from '@/api/token-trade'
import {
  clearRefreshToken,
  isAccessTokenExpiring,
  readAccessToken,
  readRefreshToken,
  storeAuthTokens,
} from '@/api/tokens'
import { readOwnAccount } from '@/model/account/calls'
import type { UserRole } from '@/model/account/roles'
import { showToast } from '@/phone/layers/feedback'
import { inOneWindow } from '@/phone/storage/one-window'
import { redirectToLogin } from './login-redirect'
import { forgetDataOfAccount } from './accounts/account-traces'
import { performForcedRemoteLogout } from './logout'
import { profilePoll } from './polls'
import { renewRememberedTokens } from './accounts/remembered-accounts'
import { normalizeRole, roleChangeMessage } from './roles'
import {
  clearLocalSession,
  getCurrentRole,
  getCurrentUser,
  getSessionGeneration,
  isAuthQuietWindowOpen,
  setSession,
  storedUser,
} from './session-store'
import { sessionSnapshot, type LoginResponse, type SessionUser } from './user'

const PROFILE_FETCH_GAP_MS = 8000
const PROFILE_POLL_MS = 20_000

// --- the access token ------------------------------------------------------------------------------------------------

let running: { refreshToken: string; answer: Promise<LoginResponse | null> } | undefined

/**
 * Trades the refresh token for new tokens; callers at the same time share one request. Never rejects: null means that
 * there are no new tokens. The refresh token then still stands in the storage unless the server has refused it, so
 * that a phone without network stays signed in (`canStillRefresh`).
 */
export function refreshAccessToken(): Promise<LoginResponse | null> {
  const refreshToken = readRefreshToken()
  if (!refreshToken) return Promise.resolve(null)
  if (running?.refreshToken !== refreshToken) {
    const answer = renewStoredTokens(refreshToken)
    const mine = (running = { refreshToken, answer })
    void answer.finally(() => {
      if (running === mine) running = undefined
    })
  }
  return running!.answer
}

/** False once the refresh token is missing or was refused: the session can't be saved any more. */
export function canStillRefresh(): boolean {
  return readRefreshToken() !== ''
}

function renewStoredTokens(refreshToken: string): Promise<LoginResponse | null> {
  return inOneWindow('token-refresh', async () =>
    // Another window has traded it meanwhile. Had each its own new one, the server would take the older for stolen.
    readRefreshToken() === refreshToken ? tradeStoredToken(refreshToken) : null,
  )
}

async function tradeStoredToken(refreshToken: string): Promise<LoginResponse | null> {
  const result = await tradeRefreshToken(refreshToken)
  // Whoever signed out or switched accounts meanwhile has no use for the outcome until they come back.
  if (readRefreshToken() !== refreshToken) {
    if ('tokens' in result) renewRememberedTokens(refreshToken, result.tokens)
    return null
  }
  if ('tokens' in result) {
    storeAuthTokens(result.tokens)
    return result.tokens
  }
  if (result.isRefusal) clearRefreshToken()
  forgetDataIfDeleted(result.error)
  return null
}

// --- the user record -------------------------------------------------------------------------------------------------

interface ProfileRefresh {
  user: SessionUser | null
  roleChanged: boolean
  profileChanged: boolean
  previousRole: UserRole | null
  newRole: UserRole | null
  /** No request was made: the last one is only seconds old. */
  cached?: boolean
}

interface ProfileRefreshOptions {
  /** Tells the person when their role has changed. */
  notify?: boolean
  clearOnAuthError?: boolean
  force?: boolean
}

let lastFetch = { generation: -1, at: 0 }
let lastAnnounced = ''

/**
 * Fetches the signed-in person's record, with a new access token when the old one is about to end. Never rejects; null
 * when nothing came that still counts.
 */
export async function refreshUserProfile({
  notify = true,
  clearOnAuthError = true,
  force = false,
}: ProfileRefreshOptions = {}): Promise<ProfileRefresh | null> {
  if (!readAccessToken()) return null
  const before = getCurrentUser()
  const previousRole = getCurrentRole()
  const generation = getSessionGeneration()
  const isRecent = lastFetch.generation === generation && Date.now() - lastFetch.at < PROFILE_FETCH_GAP_MS
  if (!force && before && isRecent)
    return {
      user: before,
      roleChanged: false,
      profileChanged: false,
      previousRole,
      newRole: previousRole,
      cached: true,
    }

  // Without network for the renewal there is none for the record, and a refused old token would end the session.
  if (isAccessTokenExpiring(readAccessToken()) && !(await refreshAccessToken()) && canStillRefresh()) return null
  const attempt = (lastFetch = { generation, at: Date.now() })
  try {
    const user = await fetchOwnRecord()
    if (!user || getSessionGeneration() !== generation) return null
    const newRole = normalizeRole(user.role)
    setSession({ user: { ...getCurrentUser(), ...user } })
    const roleChanged = previousRole !== null && previousRole !== newRole
    if (notify && roleChanged) announceRoleChange(previousRole, newRole)
    const after = getCurrentUser()
    return { user: after, roleChanged, profileChanged: hasChanged(before, after), previousRole, newRole }
  } catch (error) {
    attempt.at = 0
    if (clearOnAuthError && getSessionGeneration() === generation) endRefusedSession(error as ApiError)
    return null
  }
}

/** Nothing while the renewal has no network. */
async function fetchOwnRecord(): Promise<Record<string, unknown> | undefined> {
  const request = requestOf(readOwnAccount, {}, { timeout: 15_000 })
  try {
    return (await apiRequest(request)).user
  } catch (error) {
    // A phone whose clock is slow takes an expired token for a good one.
    if ((error as ApiError).statusCode !== 401 || isRevoked(error)) throw error
    if (await refreshAccessToken()) return (await apiRequest(request)).user
    if (canStillRefresh()) return undefined
    throw error
  }
}

function hasChanged(before: SessionUser | null, after: SessionUser | null): boolean {
  return sessionSnapshot(before) !== sessionSnapshot(after)
}

function endRefusedSession(error: ApiError): void {
  forgetDataIfDeleted(error)
  if (error.statusCode !== 401 || !readAccessToken() || isAuthQuietWindowOpen()) return
  if (isRevoked(error)) performForcedRemoteLogout({ reason: 'security' })
  else setSession(null)
}

/** On another phone, say. */
function forgetDataIfDeleted(error: unknown): void {
  if (errorCodeOf(error) === 'ACCOUNT_DELETED') forgetDataOfAccount(storedUser()?.uid)
}

export function isRevoked(error: unknown): boolean {
  return ['SESSION_REVOKED', 'DEVICE_MISMATCH'].includes(errorCodeOf(error))
}

/** Changes to and from administrator stay quiet. */
function announceRoleChange(from: UserRole, to: UserRole): void {
  const change = `${getSessionGeneration()} ${from} ${to}`
  if (from === 'admin' || to === 'admin' || change === lastAnnounced) return
  lastAnnounced = change
  showToast(roleChangeMessage(from, to), { duration: 3500 })
}

/** While the app is in front. */
export function startProfilePolling(): void {
  profilePoll.start(() => void refreshUserProfile({ force: true }), PROFILE_POLL_MS)
}

// --- the last run ----------------------------------------------------------------------------------------------------

/**
 * Takes up the session of the last run. False when there was one that the server no longer accepts; without network it
 * stays as it is.
 */
export async function restoreSession({ skipLoginRedirect = false } = {}): Promise<boolean> {
  const token = readAccessToken()
  if (token ? !isAccessTokenExpiring(token) : !canStillRefresh()) return true
  const generation = getSessionGeneration()
  const answer = await refreshAccessToken()
  if (answer) {
    setSession({ token: answer.token, user: answer.user ?? storedUser() ?? undefined })
    if (!answer.user) void refreshUserProfile({ notify: false, force: true, clearOnAuthError: false })
    return true
  }
  const hasLeft = getSessionGeneration() !== generation
  if (hasLeft || canStillRefresh()) return true
  clearLocalSession()
  if (!skipLoginRedirect) setTimeout(redirectToLogin)
  return false
}
