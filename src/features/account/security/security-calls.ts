/** The calls that change how an account is entered. Those that answer with the user bring it into the session. */
import { apiRequest } from '@/api/request'
import type { LooseRecord } from '@/base/fields'
import type { DeviceListAnswer, LoginDevice, UserAnswer } from '@/model/account/account-answers'
import { authApiRequest, renewExpiringToken } from '@/session/auth-request'
import { getUserOwnerKey, setSession } from '@/session/session-store'
import type { PhoneNumber } from '../auth-calls'

async function keepUserOf(call: Promise<UserAnswer>): Promise<void> {
  const owner = getUserOwnerKey()
  const answer = await call
  if (answer.user && owner === getUserOwnerKey()) setSession(answer)
}

/** The first password of an account. The server checks a code when one comes along. */
export function setPassword(password: string, code?: string): Promise<void> {
  return keepUserOf(
    authApiRequest<UserAnswer>({ path: '/user/password/set', method: 'POST', data: { password, code } }),
  )
}

export function changePassword(oldPassword: string, newPassword: string): Promise<void> {
  const data = { oldPassword, newPassword }
  return keepUserOf(authApiRequest<UserAnswer>({ path: '/user/password/change', method: 'POST', data }))
}

export type PhoneStep = 'bind' | 'reverify' | 'correct'

export async function provePhone(step: PhoneStep, { countryCode, phone }: PhoneNumber, code: string): Promise<void> {
  const bodies: Record<PhoneStep, LooseRecord> = {
    bind: { countryCode, phone, code },
    reverify: { code },
    correct: { countryCode, newPhone: phone, code },
  }
  await renewExpiringToken()
  await keepUserOf(apiRequest<UserAnswer>({ path: `/user/phone/${step}`, method: 'POST', data: bodies[step] }))
}

export async function fetchDevices(): Promise<LoginDevice[]> {
  const { list } = await authApiRequest<DeviceListAnswer>({ path: '/user/devices' })
  return Array.isArray(list) ? list : []
}

export function signOutDevice(deviceId: string) {
  return authApiRequest<unknown>({ path: `/user/devices/${encodeURIComponent(deviceId)}`, method: 'DELETE' })
}
