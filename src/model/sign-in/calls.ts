/** What people ask who come in, or who must show once more who they are. */
import { call } from '@/base/calls'
import type { AccountLookup, SignInAnswer } from './answers'

/** With its country in plain digits without dial code, or alone, as an account keeps it. */
export interface AccountNumber {
  readonly countryCode?: string
  readonly phone: string
}

/** As somebody types it. */
export interface PhoneNumber extends AccountNumber {
  readonly countryCode: string
}

/** What a code by text message is asked for; it is good for nothing else. */
export const CODE_PURPOSES = ['login', 'reset', 'security', 'verify', 'bind'] as const
export type CodePurpose = (typeof CODE_PURPOSES)[number]

/** With `uid` a phone asks whether an account is gone that was signed in on it: its number may have changed since. */
export const lookUpAccount = call<AccountNumber & { uid?: number | string }, AccountLookup>(
  'POST',
  '/auth/account-lookup',
)

/** The web page of the security check. It leaves a `captchaVerifyParam`, which is good for one text message. */
export const openSecurityCheck = call<{ t: number; locale: string; auto?: 1 }>('GET', '/captcha/')
export const requestTextCode = call<AccountNumber & { purpose: CodePurpose; captchaVerifyParam: string }>(
  'POST',
  '/auth/sms/send',
)

/** Opens an account for a new number. */
export const signInWithCode = call<AccountNumber & { code: string }, SignInAnswer>('POST', '/auth/sms/login')
export const signInWithPassword = call<AccountNumber & { password: string }, SignInAnswer>(
  'POST',
  '/auth/password/login',
)
export const register = call<AccountNumber & { password: string; confirmPassword: string }, SignInAnswer>(
  'POST',
  '/auth/register',
)

/** By the number of the SIM card. */
export const signInWithCarrierToken = call<{ openid: string; access_token: string }, SignInAnswer>(
  'POST',
  '/auth/univerify/login',
)
export const signInWithWeixinCode = call<{ code: string; client: 'app' }, SignInAnswer>('POST', '/auth/wx/login')
/** Apple tells the name and the address only to the phone, and only at the first sign-in. */
export const signInWithAppleToken = call<
  {
    /** A JWT. */
    identityToken: string
    authorizationCode?: string
    email?: string
    fullName?: { familyName: string; givenName: string }
    /** Apple's id of the person. */
    appleUser?: string
  },
  SignInAnswer
>('POST', '/auth/apple/login')

/** The code stays valid, for `resetPassword`. */
export const checkResetCode = call<AccountNumber & { code: string }>('POST', '/auth/sms/check')
export const resetPassword = call<AccountNumber & { code: string; password: string }>('POST', '/auth/password/reset')

/** Before a phone forgets an account: with a `code` or a `password`, as `method` says. */
export const verifyOwner = call<AccountNumber & { method: 'sms' | 'password'; code?: string; password?: string }>(
  'POST',
  '/auth/verify-credential',
)

export const renewTokens = call<{ refreshToken: string }, SignInAnswer>('POST', '/auth/token/refresh')

export interface SignOutFields {
  /** The phone keeps its tokens, to come back without a password. */
  softSignOut?: boolean
  refreshToken?: string
  /** With every other sign-out. */
  revokeDevice?: boolean
}
export const endSession = call<SignOutFields>('POST', '/auth/logout')
