import type { UserRole } from '@/model/account/roles'
import { defineCollection } from '../core/documents'

/** Its id is the uid. Everything in here goes to the user's own phone, so secrets live elsewhere. */
export interface User {
  /** Plain digits for mainland China, "+" and all digits for other countries. Empty without one; never shared by two. */
  phone: string
  nickName: string
  avatarUrl: string | { key: string; updatedAt: number }
  email: string
  role: UserRole
  isCsAgent: boolean
  isSportCsAgent: boolean
  isInstitutionCsMerchant: boolean
  /** How somebody has proven that the number is theirs; empty as long as nobody has. */
  phoneVerifySource: '' | 'sms' | 'admin' | 'wx' | 'univerify'
  needsPhoneReverify: boolean
  /** Until then an account with an unproven number can still do everything. Null: until the date in the system settings. */
  reverifyDeadlineAt: number | null
  /** Once, a number that was mistyped can be replaced without a message to the old one. */
  phoneCorrectionAvailable: boolean
  mustChangePassword: boolean
  /** Set while the account waits for its deletion. */
  deletionDueAt: number | null
  createdAt: number
  /** The app tells all its pages when this changes: raise it with every change that a page shows. */
  updatedAt: number
}

export const Users = defineCollection<User>('users', [
  'phone',
  'isCsAgent',
  'deletionDueAt',
  'createdAt',
  // For searches by a part of a name or number.
  ['role', 'nickName', 'phone'],
])

/** Under the uid. An account without one has no password yet. */
interface Credential {
  passwordHash: string
  /** Its password is known to everybody. */
  isDemo: boolean
}

export const Credentials = defineCollection<Credential>('credentials')

/** A person whom the chat app or Apple has vouched for, and the account that is theirs. */
export interface Identity {
  provider: 'weixin' | 'apple'
  subject: string
  uid: number
}

export const Identities = defineCollection<Identity>('identities', ['subject', 'uid'])

export function newUser(fields: Partial<User> & Pick<User, 'phone' | 'nickName'>): User {
  const now = Date.now()
  return {
    avatarUrl: '',
    email: '',
    role: 'user',
    isCsAgent: false,
    isSportCsAgent: false,
    isInstitutionCsMerchant: false,
    phoneVerifySource: fields.phone ? 'sms' : '',
    needsPhoneReverify: false,
    reverifyDeadlineAt: null,
    phoneCorrectionAvailable: false,
    mustChangePassword: false,
    deletionDueAt: null,
    createdAt: now,
    updatedAt: now,
    ...fields,
  }
}
