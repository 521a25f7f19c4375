/** Signing in with the number of the SIM card, which the carrier vouches for. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import { signInWithCarrierToken } from '@/model/sign-in/calls'
import { findCarrier } from '@/model/sign-in/carriers'
import { PhoneFailure } from '@/phone/failure'
import { closeCarrierPage, hasMobileData, preLoginWithCarrier, signInWithCarrier } from '@/phone/identity/sign-in'
import { getNetworkType } from '@/phone/network/network'
import type { LoginResponse } from '@/session/user'
import { legalPageUrl } from '@/shell/links/web-pages'
import { sendForSignIn } from '../../auth-calls'

export interface CarrierNumber {
  /** "138****0001" */
  number: string
  /** What the person agrees to with the carrier. */
  agreement: { title: string; url: string } | null
}

/** The carrier knows a phone only by its mobile data. */
export function canAskCarrier(): boolean {
  return hasMobileData() && getNetworkType() !== 'none'
}

/** The number that the carrier would vouch for; rejects when it can't. Shows nothing. */
export async function askCarrierForNumber(): Promise<CarrierNumber> {
  const { number, slogan } = await preLoginWithCarrier()
  return { number, agreement: carrierAgreement(slogan, number) }
}

function carrierAgreement(slogan: string, number: string): CarrierNumber['agreement'] {
  const agreement = findCarrier(slogan, number)?.agreement
  if (!agreement) return null
  const title = getAppLocale() === 'en' ? t('login.univerifyCarrierAgreementFallback') : agreement.name
  return { title, url: agreement.url }
}

/** Null when the person has left the carrier's page. */
export async function signInByCarrier(): Promise<LoginResponse | null> {
  const credential = await askCarrierForCredential()
  if (!credential) return null
  return sendForSignIn(signInWithCarrierToken, credential)
}

/** The terms were agreed to before the page opens, so its box is ticked. */
async function askCarrierForCredential(): Promise<{ openid: string; access_token: string } | null> {
  try {
    const { authResult } = await signInWithCarrier({
      buttonText: t('login.univerifyBtn'),
      agreementPrefix: t('login.univerifyAgreePrefix'),
      agreements: [
        { title: t('login.userAgreement'), url: legalPageUrl('terms', 'login') },
        { title: t('login.privacyPolicy'), url: legalPageUrl('privacy', 'login') },
      ],
      agreementsChecked: true,
    })
    if (authResult.openid && authResult.access_token) return authResult
    // The answer itself may hold a token, which no log must see.
    writeLogLine('error', 'one-click-login', 'no credential in the answer', Object.keys(authResult))
  } catch (error) {
    if (isLeft(error)) return null
    const { code, errMsg } = error as PhoneFailure
    writeLogLine('error', 'one-click-login', 'refused', { code, errMsg })
    throw new Error(explainCarrierFailure(code, errMsg), { cause: error })
  } finally {
    closeCarrierPage()
  }
  throw new Error(t('login.carrierDidNotConfirm'))
}

/** Another way was chosen, the page was closed by the person, or by the app. */
function isLeft(error: unknown): boolean {
  return error instanceof PhoneFailure && [30002, 30003, 30008].includes(Number(error.code))
}

const FAILURES: readonly (readonly [codes: readonly number[], text: RegExp, MessageKey])[] = [
  [[30005], /wi.?fi|蜂窝|数据网络/i, 'login.carrierNeedsMobileData'],
  [[30001], /不支持/, 'login.carrierNotSupported'],
  [[], /超时|timeout/i, 'login.carrierTimedOut'],
]

function explainCarrierFailure(code: unknown, text: unknown): string {
  const words = toText(text)
  const known = FAILURES.find(([codes, pattern]) => codes.includes(Number(code)) || pattern.test(words))
  return t(known?.[2] ?? 'login.carrierFailed')
}
