/** What people read and change of their own account. */
import { call, type NoFields } from '@/base/calls'
import type { PhoneNumber } from '../sign-in/calls'
import type { AccountDeletionStatus, DeletionRequestAnswer, DeviceListAnswer, UserAnswer } from './account-answers'
import type { EnrollmentInfoChange } from './enrollment-info'

export const readOwnAccount = call<NoFields, UserAnswer>('GET', '/user/me')

export type ProfileChange = EnrollmentInfoChange & { nickName?: string; email?: string }
export const saveProfile = call<ProfileChange, UserAnswer>('PATCH', '/user/profile')
/** A picture in a form, like the passport. */
export const uploadAvatar = call<NoFields, UserAnswer>('POST', '/user/avatar/upload')
export const uploadGuardianPassport = call<NoFields, UserAnswer>('POST', '/user/passport/upload')
/** A picture. */
export const readGuardianPassport = call('GET', '/user/passport/file')

/** The first one. Some time after the sign-in it needs a code, too. */
export const setFirstPassword = call<{ password: string; code?: string }, UserAnswer>('POST', '/user/password/set')
export const replacePassword = call<{ oldPassword: string; newPassword: string }, UserAnswer>(
  'POST',
  '/user/password/change',
)

export const bindPhone = call<PhoneNumber & { code: string }, UserAnswer>('POST', '/user/phone/bind')
/** The account's own number is proven once more. */
export const reverifyPhone = call<{ code: string }, UserAnswer>('POST', '/user/phone/reverify')
/** For a number that was mistyped. */
export const correctPhone = call<{ countryCode: string; newPhone: string; code: string }, UserAnswer>(
  'POST',
  '/user/phone/correct',
)

export const listDevices = call<NoFields, DeviceListAnswer>('GET', '/user/devices')
export const signOutDevice = call<{ deviceId: string }>('DELETE', '/user/devices/:deviceId')

export const readDeletionStatus = call<NoFields, AccountDeletionStatus>('GET', '/user/account/deletion')
export const requestDeletion = call<{ code?: string; immediate?: boolean }, DeletionRequestAnswer>(
  'POST',
  '/user/account/deletion',
)
export const callOffDeletion = call('POST', '/user/account/deletion/cancel')
