/**
 * The phone's ways to vouch for a person: the number on the SIM card, the chat app and Apple. A browser has none of
 * them, so prompts let one of a few test people sign in; `stand-ins/people.ts` tells what their tokens look like.
 * Failures carry the provider's own codes.
 */
import { sleepMs } from '@/base/timers'
import { PhoneFailure } from '../failure'
import CarrierPage from '../stand-ins/CarrierPage.vue'
import { carrierSlogan, findTestPerson, maskedPhone, TEST_PEOPLE, testToken } from '../stand-ins/people'
import { askOnPhone, openPrompt, type OpenPrompt, type PromptChoice } from '../stand-ins/prompt'
import { hasTestPeople, simulatedPhone } from '../stand-ins/settings'
import { say } from '../stand-ins/texts'

/** Whether the chat app and Apple can vouch for somebody. */
export const hasOutsideAccounts = hasTestPeople

export type SignInProvider = 'carrier' | 'weixin' | 'apple'

// --- the number on the SIM card --------------------------------------------------------------------------------------

/** The carrier can vouch for the number only over its own network; the network type alone doesn't tell. */
export function hasMobileData(): boolean {
  return hasTestPeople() && simulatedPhone().mobileData
}

interface CarrierPreLogin {
  /** Masked: "138****0001". */
  number: string
  slogan: string
}

/** Asks the carrier whether it can vouch for this phone's number. Shows nothing. */
export async function preLoginWithCarrier(): Promise<CarrierPreLogin> {
  await sleepMs(200)
  if (!hasMobileData()) throw new PhoneFailure('preLogin:fail 请开启蜂窝数据网络', 30005)
  const owner = findTestPerson(simulatedPhone().simOwner)
  return { number: maskedPhone(owner), slogan: carrierSlogan(owner) }
}

export interface CarrierPageOptions {
  buttonText: string
  /** The way to the other sign-in methods; left out without a text. */
  otherWayText?: string
  agreementPrefix: string
  /** Shown after the carrier's own one. */
  agreements: readonly { title: string; url: string }[]
  agreementsChecked: boolean
}

interface CarrierSignIn {
  authResult: { openid: string; access_token: string }
}

type CarrierAnswer = 'login' | 'other' | 'fault' | 'closed-by-app'

let carrierPage: OpenPrompt<CarrierAnswer> | undefined

/**
 * Opens the carrier's page, where the person agrees. Ends with 30002 when another way was chosen, 30003 when the page
 * was left, 30008 when the app has closed it.
 */
export async function signInWithCarrier(options: CarrierPageOptions): Promise<CarrierSignIn> {
  carrierPage = openPrompt<CarrierAnswer>(CarrierPage, options)
  const answer = await carrierPage.answer
  if (answer === 'other') throw new PhoneFailure('login:fail 用户选择其他登录方式', 30002)
  if (answer === undefined) throw new PhoneFailure('login:fail 用户关闭授权页', 30003)
  if (answer === 'closed-by-app') throw new PhoneFailure('login:fail 授权页已关闭', 30008)
  if (answer === 'fault') throw new PhoneFailure('login:fail 当前上网卡不支持一键登录', 30001)
  const owner = findTestPerson(simulatedPhone().simOwner)
  return { authResult: { openid: owner.id, access_token: testToken('carrier', owner) } }
}

export function closeCarrierPage(): void {
  carrierPage?.close('closed-by-app')
}

// --- the chat app ----------------------------------------------------------------------------------------------------

interface WeixinSignIn {
  code?: string
  authResult?: { access_token: string }
}

/**
 * With `onlyAuthorize` the answer holds a one-time code, else an access token.
 * Code -8: the chat app is not installed; -100: this app was built without its module.
 */
export async function signInWithWeixin({ onlyAuthorize = false } = {}): Promise<WeixinSignIn> {
  const answer = await askOnPhone({
    title: say('weixinTitle'),
    text: say('whoSignsIn'),
    choices: people(),
    faults: [
      { value: 'missing', label: say('weixinMissing') },
      { value: 'module-missing', label: say('weixinModuleMissing') },
    ],
  }).answer
  if (answer === undefined) throw new PhoneFailure('login:fail user cancel', -2)
  if (answer === 'missing') throw new PhoneFailure('login:fail 未安装微信客户端', -8)
  if (answer === 'module-missing') throw new PhoneFailure('login:fail no provider', -100)
  const token = testToken('weixin', findTestPerson(answer))
  return onlyAuthorize ? { code: token } : { authResult: { access_token: token } }
}

// --- Apple -----------------------------------------------------------------------------------------------------------

export interface AppleUser {
  /** A JWT. */
  identityToken: string
  authorizationCode: string
  email: string
  fullName: { familyName: string; givenName: string }
  /** Apple's id of the person. */
  user: string
}

let appleUser: AppleUser | undefined

/** A cancel is known by the "1001" in its text. */
export async function signInWithApple(): Promise<{ appleInfo: AppleUser }> {
  const answer = await askOnPhone({
    title: say('appleTitle'),
    text: say('whoSignsIn'),
    choices: people(),
    faults: [
      { value: 'expiring', label: say('appleExpiring') },
      { value: 'fault', label: say('appleFault') },
    ],
  }).answer
  if (answer === undefined) throw new PhoneFailure('login:fail AuthorizationError 1001', 1001)
  if (answer === 'fault') throw new PhoneFailure('login:fail AuthorizationError 1000', 1000)
  const person = findTestPerson(answer)
  const secondsToLive = answer === 'expiring' ? 60 : undefined
  appleUser = {
    identityToken: testToken('apple', person, secondsToLive),
    authorizationCode: testToken('apple', person),
    email: person.email,
    fullName: person.fullName,
    user: person.id,
  }
  return { appleInfo: appleUser }
}

/** The person that is signed in with Apple on this phone. */
export async function readAppleUser(): Promise<{ userInfo: AppleUser }> {
  if (!appleUser) throw new PhoneFailure('getUserInfo:fail not signed in')
  return { userInfo: appleUser }
}

/** The next sign-in then brings a fresh token. */
export async function signOutFromApple(): Promise<void> {
  appleUser = undefined
}

function people(): PromptChoice[] {
  return TEST_PEOPLE.map(person => ({ value: person.id, label: person.name }))
}
