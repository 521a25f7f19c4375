/** The record of a signed-in person, and what can be told from it alone. */
import { rewriteLegacyApiHost } from '@/api/base-url'
import { isRecord, toText } from '@/base/fields'
import { clamp } from '@/base/numbers'
import type { UserRole } from '@/model/account/roles'
import type { SignInAnswer } from '@/model/sign-in/answers'
import { normalizeRole, roleLabel } from './roles'

/** As the server gives it; fields that stand here are those that more than one feature reads. */
export interface SessionUser {
  uid: number | string
  role: UserRole
  roleLabel: string
  /** Plain digits for mainland numbers, else "+" and digits. The key of remembered accounts. */
  phone?: string
  nickName?: string
  /** A media reference, or a URL in older records. */
  avatarUrl?: unknown
  updatedAt?: number | string
  hasPassword?: boolean
  mustChangePassword?: boolean
  /** The account is in its cooling-off period before deletion. */
  pendingDeletion?: boolean
  needsPhoneReverify?: boolean
  phoneVerifySource?: string
  phoneRestrictionLevel?: string
  phoneCorrectionAvailable?: boolean
  isCsAgent?: boolean
  isSportCsAgent?: boolean
  isInstitutionCsMerchant?: boolean
  [field: string]: unknown
}

/** The answer of every way to sign in, and of the token refresh. */
export interface LoginResponse extends SignInAnswer {
  /** Set by the phone. */
  isByWeixin?: boolean
}

/** Null for a record that names nobody. */
export function toSessionUser(record: unknown): SessionUser | null {
  if (!isRecord(record) || record.uid === undefined || record.uid === null || record.uid === '') return null
  const role = normalizeRole(record.role)
  return {
    ...record,
    uid: record.uid as SessionUser['uid'],
    role,
    roleLabel: roleLabel(role),
    avatarUrl: normalizeAvatarRef(record.avatarUrl),
  }
}

function normalizeAvatarRef(value: unknown): unknown {
  if (!value) return value
  if (typeof value === 'string') return rewriteLegacyApiHost(value)
  if (!isRecord(value) || !value.key) return value
  return { key: toText(value.key), updatedAt: Number(value.updatedAt) || 0 }
}

/** A text that changes when the account does: another person, role, name or picture, or a newer record. */
export function sessionSnapshot(user: SessionUser | null): string {
  if (!user) return ''
  const { uid, role, updatedAt = null, nickName = '', avatarUrl } = user
  return JSON.stringify([uid, role, updatedAt, nickName, avatarUrl || ''])
}

const VERIFIED_BY = new Set(['sms', 'admin', 'wx', 'univerify'])

export function isPhoneVerified(user: SessionUser | null | undefined): boolean {
  if (!toText(user?.phone) || user?.needsPhoneReverify) return false
  return VERIFIED_BY.has(toText(user?.phoneVerifySource))
}

export function isPhoneMissing(user: SessionUser | null | undefined): boolean {
  return !!user && !toText(user.phone)
}

/** "138****8000", "+86 138****8000", "+60 1****6789": four digits are hidden, whatever the country. */
export function maskPhoneNumber(phone: unknown): string {
  const text = toText(phone)
  const digits = text.replace(/\D/g, '')
  if (!text.startsWith('+')) return digits.length < 7 ? text : mask(digits)
  if (digits.length < 8) return text
  if (digits.startsWith('86') && digits.length === 13) return `+86 ${mask(digits.slice(2))}`
  const codeLength = /^[17]/.test(digits) ? 1 : 2
  const rest = digits.slice(codeLength)
  if (rest.length < 7) return `+${digits.slice(0, 3)}****${digits.slice(-4)}`
  return `+${digits.slice(0, codeLength)} ${mask(rest)}`
}

function mask(digits: string): string {
  return `${digits.slice(0, clamp(digits.length - 8, 0, 3))}****${digits.slice(-4)}`
}
