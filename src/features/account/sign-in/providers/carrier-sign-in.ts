/** Signing in with the number of the SIM card, which the carrier vouches for. */
import { toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import { signInWithCarrierToken } from '@/model/sign-in/calls'
import { PhoneFailure } from '@/phone/failure'
import { closeCarrierPage, hasMobileData, preLoginWithCarrier, signInWithCarrier } from '@/phone/identity/sign-in'
import { getNetworkType } from '@/phone/network/network'
import type { LoginResponse } from '@/session/user'
import { sendForSignIn } from '../../auth-calls'
import { legalPageUrl } from '../agreement/legal-pages'

interface Carrier {
  name: string
  /** How the carrier names itself in its slogan. */
  sign: RegExp
  /** The first three digits of its numbers, for a slogan that doesn't tell. */
  numbers: RegExp
  agreementUrl: string
}

const CARRIERS: readonly Carrier[] = [
  {
    name: '移动',
    sign: /移动|CMCC|cmpassport/i,
    numbers: /^(13[4-9]|14[78]|15[0-27-9]|17[28]|18[2-478]|19[578])/,
    agreementUrl: 'https://wap.cmpassport.com/resources/html/contract.html',
  },
  {
    name: '联通',
    sign: /联通|CUCC|wostore/i,
    numbers: /^(13[0-2]|14[56]|15[56]|16[67]|17[156]|18[56]|196)/,
    agreementUrl: 'https://opencloud.wostore.cn/authz/resource/html/disclaimer.html?fromsdk=true',
  },
  {
    name: '电信',
    sign: /电信|天翼|CTCC|189\.cn/i,
    numbers: /^(133|149|153|17[347]|18[019]|19[0139])/,
    agreementUrl: 'https://e.189.cn/sdk/agreement/detail.do?hidetop=true',
  },
]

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
  const carrier = CARRIERS.find(({ sign }) => sign.test(slogan)) ?? CARRIERS.find(({ numbers }) => numbers.test(number))
  if (!carrier) return null
  const title =
    getAppLocale() === 'en' ? t('login.univerifyCarrierAgreementFallback') : `中国${carrier.name}号码认证系列服务协议`
  return { title, url: carrier.agreementUrl }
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
        { title: t('login.userAgreement'), url: legalPageUrl('terms') },
        { title: t('login.privacyPolicy'), url: legalPageUrl('privacy') },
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
  [[30005], /wi.?fi|蜂窝|数据网络/i, 'login.turnOnMobileDataWith'],
  [[30001], /不支持/, 'login.thisSimCardOrNetwork'],
  [[], /超时|timeout/i, 'login.oneTapSignInTimed'],
]

function explainCarrierFailure(code: unknown, text: unknown): string {
  const words = toText(text)
  const known = FAILURES.find(([codes, pattern]) => codes.includes(Number(code)) || pattern.test(words))
  return t(known?.[2] ?? 'login.notAvailableRightNowPlease')
}
