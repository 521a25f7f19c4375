/** What follows once the server has let a person in. */
import { openChangePasswordPage } from '@/api/account-gates'
import { sleepMs } from '@/base/timers'
import { t, type MessageKey } from '@/locale/lookup'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { pushPage, relaunchPage, replacePage, switchTab, toPageUrl } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { consumeLoginRedirectTab, isTabRoute } from '@/session/login-redirect'
import { clearBiometricAfterKick } from '@/session/accounts/quick-unlock'
import { rememberCurrentAccount } from '@/session/logout'
import { refreshUserProfile } from '@/session/refresh'
import { getCurrentUser, setSession } from '@/session/session-store'
import { toSessionUser, type LoginResponse } from '@/session/user'

export const MINE_TAB = '/pages/mine/mine'
const DELETION_PENDING_PAGE = '/subPkg/account-deletion-pending/account-deletion-pending'
/** Half-filled forms of the person before. */
const LEFT_OVERS = ['mdac_form_draft_v1', 'mdac_pending_submit_v1']

/** Takes up the new session and leaves the panel by `leave`, which says whether the person got where they wanted. */
export async function finishLogin(answer: LoginResponse, leave: () => Promise<boolean>): Promise<void> {
  if (!answer.token || !toSessionUser(answer.user)) throw new Error(t('login.answerWithoutSession'))
  setSession(answer)
  clearBiometricAfterKick()
  LEFT_OVERS.forEach(key => storage.remove(key))
  rememberCurrentAccount()
  void refreshUserProfile({ notify: false, force: true }).then(fresh => fresh?.user && rememberCurrentAccount())

  const user = getCurrentUser()
  if (answer.pendingDeletion || user?.pendingDeletion) {
    consumeLoginRedirectTab()
    await relaunchPage(DELETION_PENDING_PAGE)
    return welcome()
  }
  if (await leave()) welcome()
  const mustChange = answer.mustChangePassword || user?.mustChangePassword === true
  void suggestPassword(
    mustChange,
    answer.passwordRemoved
      ? 'login.passwordRemoved'
      : answer.isByWeixin
        ? 'login.setPasswordSuggestBody'
        : 'login.noPasswordYet',
  )
}

export function welcome(): void {
  showToast(t('login.loginSuccess'), { icon: 'success' })
}

/** Once the person has seen where they are, and the welcome doesn't cover the question. */
async function suggestPassword(mustChange: boolean, reason: MessageKey): Promise<void> {
  const uid = getCurrentUser()?.uid
  await sleepMs(mustChange ? 400 : 1600)
  const user = getCurrentUser()
  if (!user || user.uid !== uid) return
  if (mustChange) return openChangePasswordPage()
  if (user.hasPassword !== false || !user.phone) return
  const wanted = await showDialog({
    title: t('login.setPasswordSuggestTitle'),
    text: t(reason),
    confirmText: t('login.setPasswordSuggestOk'),
    cancelText: t('login.setPasswordSuggestLater'),
  })
  if (wanted) await pushPage('/subPkg/change-password/change-password?set=1')
}

/** Opens what a person was on the way to. False when they may not see it, which they have been told by then. */
export async function openAfterLogin(address: string): Promise<boolean> {
  // A link of another version of the app may name a page that is gone.
  const target = toPageUrl(address) ?? MINE_TAB
  const open = isTabRoute(target) ? switchTab : replacePage
  try {
    if (await open(target).catch(() => relaunchPage(target))) return true
  } catch {
    await switchTab(MINE_TAB)
    return true
  }
  await switchTab(MINE_TAB)
  return false
}
