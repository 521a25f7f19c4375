/** The ways out of a session. */
import { buildApiUrl } from '@/api/base-url'
import { deviceHeaders, getDeviceId } from '@/api/device'
import { bearer, isWebPage } from '@/api/request'
import { scrambleForStorage, unscrambleStoredValue } from '@/api/secret-text'
import { getRefreshExpiresAt, readAccessToken, readRefreshToken } from '@/api/tokens'
import { toText } from '@/base/fields'
import { localText } from '@/locale/lookup'
import { endSession, type SignOutFields } from '@/model/sign-in/calls'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { closeLayers } from '@/phone/layers/open-layers'
import { sendRequest } from '@/phone/network/http'
import { relaunchPage, switchTab, type PageUrl } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { LOGIN_ROUTE } from '@/routes/page-table'
import { clearAllUnreadBadges } from './badges'
import { isTabRoute, redirectToLogin } from './login-redirect'
import { stopNotificationSummaryPolling } from './polls'
import { wipeLocalAccountLoginArtifacts } from './accounts/account-traces'
import { demandBiometricAfterKick } from './accounts/quick-unlock'
import { rememberAccountSession } from './accounts/remembered-accounts'
import { pickCsFlags } from './roles'
import { getCurrentUser, setSession } from './session-store'

/** Before the session is left: its tokens are the only way back without a password. */
export function rememberCurrentAccount(): void {
  const user = getCurrentUser()
  if (!user?.phone) return
  rememberAccountSession({
    account: user.phone,
    uid: user.uid,
    nickName: user.nickName,
    role: user.role,
    ...pickCsFlags(user),
    token: readAccessToken(),
    refreshToken: readRefreshToken(),
    refreshExpiresAt: getRefreshExpiresAt(),
  })
}

/** Ends the session and keeps the account with its tokens, so that a person can come back by one tap. */
export function prepareSignInWithOtherAccount(): void {
  stopNotificationSummaryPolling()
  rememberCurrentAccount()
  tellServer({ softSignOut: true })
  setSession(null)
  clearAllUnreadBadges()
}

interface LogoutOptions {
  /** "" stays on the page. */
  navigateTo?: PageUrl | ''
  toast?: boolean
}

export function performLogout({ navigateTo = '/pages/index/index', toast = true }: LogoutOptions = {}): void {
  prepareSignInWithOtherAccount()
  if (toast) showToast(localText(['已退出', 'Signed out']))
  if (!navigateTo) return
  const open = isTabRoute(navigateTo) ? switchTab : relaunchPage
  setTimeout(() => void open(navigateTo), toast ? 200 : 0)
}

/** The server has thrown this phone out of the account: nothing on the phone may open it again without a fresh sign-in. */
export function performForcedRemoteLogout({ toast = true, reason = '' } = {}): void {
  const user = getCurrentUser()
  if (!user && !readAccessToken()) return
  if (user?.phone) wipeLocalAccountLoginArtifacts(user.phone)
  demandBiometricAfterKick()
  closeLayers()
  revokeSession()
  goToLoginWithReason(toast, reason)
}

/** An account that only waits for its deletion stays remembered, so that its owner can come back and call it off. */
export function signOutAfterDeletionRequest({ deletedAccount = '' } = {}): void {
  if (deletedAccount) wipeLocalAccountLoginArtifacts(deletedAccount)
  revokeSession()
  void relaunchPage(`/${LOGIN_ROUTE}`)
}

function revokeSession(): void {
  stopNotificationSummaryPolling()
  tellServer({ refreshToken: readRefreshToken() || undefined, revokeDevice: true })
  setSession(null)
  clearAllUnreadBadges()
}

function goToLoginWithReason(toast: boolean, reason: string): void {
  if (toast) {
    const text = localText(
      reason === 'security'
        ? ['该设备登录已失效，请重新验证登录', 'This device is no longer signed in. Please sign in again.']
        : ['该设备已被退出登录，请重新验证身份', 'This device was signed out. Please verify that it is you.'],
    )
    const title = localText(['账号安全', 'Account security'])
    void showDialog({ title, text, confirmText: localText(['重新登录', 'Sign in again']), noCancel: true })
  }
  // Whoever is told that they have to sign in again comes back to where they were.
  setTimeout(() => (toast ? redirectToLogin() : void relaunchPage(`/${LOGIN_ROUTE}`)), toast ? 120 : 0)
}

// --- what the server is told -------------------------------------------------------------------------------------------

/** As long as the server doesn't know of a sign-out, it goes on pushing the account's messages to this phone. */
const UNSENT_KEY = 'sign_out_unsent_v1'

interface SignOut {
  uid: string
  token: string
  data: SignOutFields
}

/** A phone without network signs out all the same, and tells the server later. */
function tellServer(data: SignOutFields): void {
  const signOut: SignOut = { uid: toText(getCurrentUser()?.uid), token: readAccessToken(), data }
  const kept = scrambleForStorage(JSON.stringify(signOut))
  storage.set(UNSENT_KEY, kept)
  void send(signOut, kept)
}

/** For whenever there may be network again. Never rejects. */
export async function sendKeptSignOut(): Promise<void> {
  const kept = toText(storage.get(UNSENT_KEY))
  const opened = unscrambleStoredValue(kept)
  if (!opened) return
  const signOut = JSON.parse(opened) as SignOut
  // Whoever has come back since wants the messages again.
  if (signOut.uid === toText(getCurrentUser()?.uid)) storage.remove(UNSENT_KEY)
  else await send(signOut, kept)
}

/** With the token of the ending session. */
async function send({ token, data }: SignOut, kept: string): Promise<void> {
  const request = sendRequest({
    url: buildApiUrl(endSession.path),
    method: endSession.method,
    headers: { ...deviceHeaders(), ...bearer(token) },
    data: { ...data, deviceId: getDeviceId() },
    timeout: 8000,
  })
  const hasArrived = await request.then(
    ({ statusCode, data }) => statusCode < 500 && !isWebPage(data),
    () => false,
  )
  if (hasArrived && storage.get(UNSENT_KEY) === kept) storage.remove(UNSENT_KEY)
}
