/*
 * Brings role values from outside down to the five known roles and picks the texts that go with
 * them. `normalizeRole` comes first for labels and badges, so the lookups behind it always find an
 * entry. `roleChangeMessage` expects roles that have already been through it.
 */
import { toRecord } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import { localText, type MessageKey } from '@/locale/lookup'
import type { UserRole } from '@/model/account/roles'

/**
 * Also the list of valid roles at run time: `normalizeRole` accepts exactly these keys.
 */
export const USER_ROLES = {
  user: ['普通用户', 'User'],
  merchant: ['语言机构', 'Language school'],
  supervisor: ['机构主管', 'School supervisor'],
  sport_supervisor: ['运动主管', 'Sport supervisor'],
  admin: ['管理员', 'Administrator'],
} as const satisfies Record<UserRole, MessagePair>

/** Anything that names no role counts as a family. */
export function normalizeRole(value: unknown): UserRole {
  // Not a key of the table, so without this line it would fall to "user".
  if (value === 'super_admin') return 'admin'
  // `hasOwn` keeps inherited names such as "constructor" from passing as roles.
  return typeof value === 'string' && Object.hasOwn(USER_ROLES, value) ? (value as UserRole) : 'user'
}

export function roleLabel(role: unknown): string {
  return localText(USER_ROLES[normalizeRole(role)])
}

/** Beside the role: whom a person answers for in the customer-service chats. */
export interface CsFlags {
  isCsAgent: boolean
  isSportCsAgent: boolean
  isInstitutionCsMerchant: boolean
}

/**
 * Any truthy value sets a flag, 1 as well as true; a missing one becomes false.
 */
export function pickCsFlags(record: unknown): CsFlags {
  const { isCsAgent, isSportCsAgent, isInstitutionCsMerchant } = toRecord(record)
  return {
    isCsAgent: !!isCsAgent,
    isSportCsAgent: !!isSportCsAgent,
    isInstitutionCsMerchant: !!isInstitutionCsMerchant,
  }
}

/** The message of the role badge on the profile tab. */
export function mineRoleLabelKey(user: unknown): MessageKey {
  const { isCsAgent, isSportCsAgent } = pickCsFlags(user)
  switch (normalizeRole(toRecord(user).role)) {
    case 'merchant':
      return 'mine.roleMerchant'
    case 'supervisor':
      return isCsAgent ? 'mine.roleSupervisorCs' : 'mine.roleSupervisor'
    case 'sport_supervisor':
      return isCsAgent ? 'mine.roleSportSupervisorCs' : 'mine.roleSportSupervisor'
    case 'admin':
      return isCsAgent ? 'mine.roleAdminCs' : 'mine.roleAdmin'
    // With both flags set, `isCsAgent` wins.
    case 'user':
      if (isCsAgent) return 'mine.roleCs'
      return isSportCsAgent ? 'mine.roleSportCs' : 'mine.roleUser'
  }
}

const WELCOME: Partial<Record<UserRole, MessagePair>> = {
  merchant: [
    '您已成为语言机构账号，可在「我的」管理所属机构',
    'You are now a school account. Manage your school in Profile.',
  ],
  supervisor: [
    '您已成为机构主管，可在「我的」管理语言机构与国际学校',
    'You are now a school supervisor. Manage schools in Profile.',
  ],
  sport_supervisor: [
    '您已成为运动主管，可在「我的」管理运动版块并提交审核',
    'You are now a sport supervisor. Manage the sport section in Profile.',
  ],
}

/** What a person is told when an administrator has changed their role. */
export function roleChangeMessage(from: UserRole, to: UserRole): string {
  // The order matters: from admin to user, the message is about the lost rights, not the standard
  // account.
  if (to === 'admin') return localText(['您已获得管理员权限', 'You are now an administrator'])
  if (from === 'admin') return localText(['管理员权限已变更', 'Your administrator rights have changed'])
  if (to === 'user') return localText(['您的账号已调整为普通用户', 'Your account is a standard account now'])
  // Only a former "user" is welcomed: user to merchant gives the welcome text, supervisor to
  // merchant "Your role is now: Language school".
  const welcome = from === 'user' && WELCOME[to]
  return welcome ? localText(welcome) : localText(['账号角色已更新为', 'Your role is now: ']) + roleLabel(to)
}
