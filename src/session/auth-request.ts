/** The request of every signed-in operation. */
import { handlePasswordChangeRequiredError } from '@/api/account-gates'
import { errorCodeOf, type ApiError } from '@/api/api-error'
import { requestOf, type SentFields } from '@/api/calls'
import { apiRequest, type ApiRequest } from '@/api/request'
import { isAccessTokenExpiring, readAccessToken } from '@/api/tokens'
import type { Call } from '@/base/calls'
import { localText } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { relaunchPage, topPage } from '@/phone/pages'
import { LOGIN_ROUTE } from '@/routes/page-table'
import { forgetDataOfAccount, wipeLocalAccountLoginArtifacts } from './accounts/account-traces'
import { isTabRoute, redirectToLoginKeepingTabBar } from './login-redirect'
import { performForcedRemoteLogout } from './logout'
import { canStillRefresh, isRevoked, refreshAccessToken } from './refresh'
import { getCurrentUser, getSessionGeneration, isAuthQuietWindowOpen, setSession } from './session-store'

const DELETION_PENDING_ROUTE = 'subPkg/account-deletion-pending/account-deletion-pending'

/**
 * `apiRequest`, renewing an expired token on the way. States of the account that the server reports lead to the page
 * that settles them; the caller gets its error in every case.
 */
export async function authApiRequest<Answer>(options: ApiRequest<Answer>): Promise<Answer> {
  const generation = getSessionGeneration()
  const token = readAccessToken()
  try {
    return await apiRequest<Answer>(options)
  } catch (error) {
    // Somebody else has signed in since, whom this refusal must not sign out.
    if (getSessionGeneration() !== generation) throw error
    const isRefused = (error as ApiError).statusCode === 401 && token !== '' && !isAuthQuietWindowOpen()
    if (leadToAccountPage(error) || !isRefused) throw error
    if (isRevoked(error)) {
      performForcedRemoteLogout({ reason: 'security' })
      throw error
    }
    // By another request, or by another window of the app.
    const wasRenewedMeanwhile = () => getSessionGeneration() === generation && !['', token].includes(readAccessToken())
    if (wasRenewedMeanwhile() || (await renewSession()) || wasRenewedMeanwhile()) return apiRequest<Answer>(options)
    if (!canStillRefresh() && readAccessToken() && getSessionGeneration() === generation) askToSignInAgain()
    throw error
  }
}

/** How the app asks the server for anything, see `src/base/calls.ts`. */
export function send<Fields, Answer>(
  call: Call<Fields, Answer>,
  ...fields: SentFields<Fields, Pick<ApiRequest, 'timeout'>>
): Promise<Answer> {
  return authApiRequest<Answer>(requestOf(call, ...fields))
}

/** For what carries the token but does not go by `authApiRequest`: files, up and down. */
export async function renewExpiringToken(): Promise<void> {
  if (isAccessTokenExpiring(readAccessToken())) await refreshAccessToken()
}

async function renewSession(): Promise<boolean> {
  const answer = await refreshAccessToken()
  if (answer) setSession(answer)
  return answer !== null
}

/** True when the error tells of a state that has a page of its own. */
function leadToAccountPage(error: unknown): boolean {
  if (handlePasswordChangeRequiredError(error)) return true
  switch (errorCodeOf(error)) {
    case 'ACCOUNT_PENDING_DELETION':
      if (topPage()?.route.path !== DELETION_PENDING_ROUTE) void relaunchPage(`/${DELETION_PENDING_ROUTE}`)
      return true
    case 'ACCOUNT_DELETED': {
      const user = getCurrentUser()
      wipeLocalAccountLoginArtifacts(user?.phone ?? '')
      setSession(null)
      showToast(localText(['账号已注销', 'This account has been deleted']))
      // Pages store what was typed as they leave.
      void relaunchPage(`/${LOGIN_ROUTE}`).then(() => forgetDataOfAccount(user?.uid))
      return true
    }
    default:
      return false
  }
}

function askToSignInAgain(): void {
  setSession(null)
  const page = topPage()
  if (page && (page.route.path === LOGIN_ROUTE || isTabRoute(page.route.path))) return
  showToast(localText(['请重新登录', 'Please sign in again']))
  redirectToLoginKeepingTabBar(page?.url ?? `/${LOGIN_ROUTE}`)
}
