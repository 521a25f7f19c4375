/** The calls that change how an account is entered. Those that answer with the user bring it into the session. */
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import type { LoginDevice, UserAnswer } from '@/model/account/account-answers'
import {
  bindPhone,
  correctPhone,
  listDevices,
  replacePassword,
  reverifyPhone,
  setFirstPassword,
} from '@/model/account/calls'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { renewExpiringToken, send } from '@/session/auth-request'
import { getUserOwnerKey, setSession } from '@/session/session-store'

async function keepUserOf(call: Promise<UserAnswer>): Promise<void> {
  const owner = getUserOwnerKey()
  const answer = await call
  if (answer.user && owner === getUserOwnerKey()) setSession(answer)
}

/** The first password of an account. The server checks a code when one comes along. */
export function setPassword(password: string, code?: string): Promise<void> {
  return keepUserOf(send(setFirstPassword, { password, code }))
}

export function changePassword(oldPassword: string, newPassword: string): Promise<void> {
  return keepUserOf(send(replacePassword, { oldPassword, newPassword }))
}

export type PhoneStep = 'bind' | 'reverify' | 'correct'

export async function provePhone(step: PhoneStep, { countryCode, phone }: PhoneNumber, code: string): Promise<void> {
  const requests = {
    bind: requestOf(bindPhone, { countryCode, phone, code }),
    reverify: requestOf(reverifyPhone, { code }),
    correct: requestOf(correctPhone, { countryCode, newPhone: phone, code }),
  }
  await renewExpiringToken()
  await keepUserOf(apiRequest(requests[step]))
}

export async function fetchDevices(): Promise<LoginDevice[]> {
  const { list } = await send(listDevices)
  return Array.isArray(list) ? list : []
}
