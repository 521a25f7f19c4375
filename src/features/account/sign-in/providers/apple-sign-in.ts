import { ApiError, errorCodeOf } from '@/api/api-error'
import { readJwtExpiry } from '@/api/tokens'
import { sleepMs } from '@/base/timers'
import { t } from '@/locale/lookup'
import { signInWithAppleToken } from '@/model/sign-in/calls'
import { PhoneFailure } from '@/phone/failure'
import { readAppleUser, signInWithApple, signOutFromApple, type AppleUser } from '@/phone/identity/sign-in'
import type { LoginResponse } from '@/session/user'
import { sendForSignIn } from '../../auth-calls'

/** What is left of a token's life when it is sent, at best and at least. */
const FRESH_SECONDS = 90
const USABLE_SECONDS = 30

/** Null when the person has called it off. A token that Apple or the server finds too old is renewed once each. */
export async function signInByApple(): Promise<LoginResponse | null> {
  try {
    let user = await authorize()
    if (secondsLeft(user.identityToken) <= FRESH_SECONDS) user = await authorizeAnew()
    return await post(user).catch(async error => {
      if (!isTokenProblem(error)) throw error
      return post(await authorizeAnew())
    })
  } catch (error) {
    if (error instanceof PhoneFailure && /cancel|取消|1001/i.test(error.errMsg)) return null
    throw error
  }
}

/** A phone that knows the person already may tell who it is only when asked again. */
async function authorize(): Promise<AppleUser> {
  const { appleInfo } = await signInWithApple()
  const user = appleInfo.identityToken ? appleInfo : { ...appleInfo, ...(await readAppleUser()).userInfo }
  if (user.identityToken) return user
  throw new Error(t('login.appleWithoutToken'))
}

async function authorizeAnew(): Promise<AppleUser> {
  await signOutFromApple()
  await sleepMs(280)
  return authorize()
}

async function post({ identityToken, authorizationCode, email, fullName, user }: AppleUser): Promise<LoginResponse> {
  if (secondsLeft(identityToken) <= USABLE_SECONDS) {
    throw new Error(t('login.appleExpired'))
  }
  return sendForSignIn(signInWithAppleToken, {
    identityToken,
    authorizationCode: authorizationCode || undefined,
    email: email || undefined,
    fullName: fullName || undefined,
    appleUser: user || undefined,
  })
}

/** None for a token that doesn't tell. */
function secondsLeft(token: string): number {
  return Math.max(0, Math.floor((readJwtExpiry(token) - Date.now()) / 1000))
}

function isTokenProblem(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false
  const isKnown = ['APPLE_TOKEN_EXPIRED', 'APPLE_TOKEN_STALE'].includes(errorCodeOf(error))
  return isKnown || /jwt expired|token expired|凭证已过期|凭证无效/i.test(error.message)
}
