/** The server's paths for people who are not signed in, or who must show once more who they are. */
import { apiRequest } from '@/api/request'
import type { LooseRecord } from '@/base/fields'
import type { LoginResponse } from '@/session/user'

/** As the server takes it: the country apart, the number in plain digits without dial code. */
export interface PhoneNumber {
  readonly countryCode: string
  readonly phone: string
}

/** A number with its country, or as an account keeps it. */
export type CodeTarget = PhoneNumber | { readonly phone: string }

export interface AccountLookup {
  exists?: boolean
  hasPassword?: boolean
  mustChangePassword?: boolean
}

/** What a code by text message is asked for; it is good for nothing else. */
export type CodePurpose = 'login' | 'reset' | 'security' | 'verify' | 'bind'

function post<Answer>(path: string, data: LooseRecord, timeout = 30_000): Promise<Answer> {
  return apiRequest<Answer>({ path, method: 'POST', data, timeout })
}

export function lookUpAccount(number: PhoneNumber): Promise<AccountLookup> {
  return post('/auth/account-lookup', { ...number }, 12_000)
}

export function signInByPassword(number: PhoneNumber, password: string): Promise<LoginResponse> {
  return post('/auth/password/login', { ...number, password })
}

/** Opens an account for a new number. */
export function signInByCode(number: PhoneNumber, code: string): Promise<LoginResponse> {
  return post('/auth/sms/login', { ...number, code })
}

export function registerWithPassword(number: PhoneNumber, password: string): Promise<LoginResponse> {
  return post('/auth/register', { ...number, password, confirmPassword: password })
}

export function sendTextCode(number: CodeTarget, purpose: CodePurpose, captchaVerifyParam: string): Promise<unknown> {
  return post('/auth/sms/send', { ...number, purpose, captchaVerifyParam })
}

export function checkResetCode(number: PhoneNumber, code: string): Promise<unknown> {
  return post('/auth/sms/check', { ...number, code }, 15_000)
}

export function resetPassword(number: PhoneNumber, code: string, password: string): Promise<unknown> {
  return post('/auth/password/reset', { ...number, code, password })
}

export function verifyByPassword(number: PhoneNumber, password: string): Promise<unknown> {
  return post('/auth/verify-credential', { ...number, method: 'password', password })
}

export function verifyByCode(number: PhoneNumber, code: string): Promise<unknown> {
  return post('/auth/verify-credential', { ...number, method: 'sms', code })
}
