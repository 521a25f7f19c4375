import { defineCollection, type Documents, type Stored } from '../documents'

export const roles = ['user', 'merchant', 'supervisor', 'sport_supervisor', 'admin'] as const
export type Role = (typeof roles)[number]

/** Its id is the uid. Everything in here goes to the user's own phone, so secrets live elsewhere. */
export interface User {
  /** Plain digits for mainland China, "+" and all digits for other countries. */
  phone: string
  nickName: string
  avatarUrl: string | { key: string; updatedAt: number }
  email: string
  role: Role
  isCsAgent: boolean
  isSportCsAgent: boolean
  isInstitutionCsMerchant: boolean
  phoneVerifySource: '' | 'sms' | 'admin' | 'wx' | 'univerify'
  needsPhoneReverify: boolean
  mustChangePassword: boolean
  pendingDeletion: boolean
  createdAt: number
  /** The app tells all its pages when this changes: raise it with every change that a page shows. */
  updatedAt: number
}

export const Users = defineCollection<User>('users', ['phone', 'role'])

/** Under the uid. An account without one has no password yet. */
export interface Credential {
  passwordHash: string
  /** Its password is known to everybody. */
  isDemo: boolean
}

export const Credentials = defineCollection<Credential>('credentials')

export function newUser(fields: Partial<User> & Pick<User, 'phone' | 'nickName'>): User {
  const now = Date.now()
  return {
    avatarUrl: '',
    email: '',
    role: 'user',
    isCsAgent: false,
    isSportCsAgent: false,
    isInstitutionCsMerchant: false,
    phoneVerifySource: 'sms',
    needsPhoneReverify: false,
    mustChangePassword: false,
    pendingDeletion: false,
    createdAt: now,
    updatedAt: now,
    ...fields,
  }
}

/** The user as the app's session keeps it. */
export function sessionUserOf(db: Documents, { id, ...user }: Stored<User>) {
  return { uid: id, ...user, hasPassword: db.collection(Credentials).get(id) !== undefined }
}
