/** What a user may do is a pair: a role, and whether they answer in the platform's customer service. */
import type { UserRow } from '@/model/user-admin/user-answers'
import type { UserRole } from '@/model/account/roles'
import { normalizeRole, USER_ROLES } from '@/session/roles'

export interface RoleChoice {
  role: UserRole
  isCsAgent: boolean
  /** What switching the administrator off again goes back to. */
  beforeAdmin?: UserRole
}

export type RoleCell = UserRole | 'agent'

export function choiceOf({ role, isCsAgent = false }: Pick<UserRow, 'role' | 'isCsAgent'>): RoleChoice {
  return { role: normalizeRole(role), isCsAgent }
}

/** A merchant is never made an agent as well. The cell of the plain user ends that duty and leaves the other roles. */
export function withCell(choice: RoleChoice, cell: RoleCell): RoleChoice {
  const { role, isCsAgent, beforeAdmin = 'user' } = choice
  const unlessMerchant = role === 'merchant' ? 'user' : role
  switch (cell) {
    case 'user':
      return { ...choice, role: unlessMerchant, isCsAgent: false }
    case 'agent':
      return { ...choice, role: isCsAgent ? role : unlessMerchant, isCsAgent: !isCsAgent }
    case 'admin':
      return role === 'admin' ? { role: beforeAdmin, isCsAgent } : { role: 'admin', isCsAgent, beforeAdmin: role }
    default:
      return role === cell ? { role: 'user', isCsAgent } : { role: cell, isCsAgent: isCsAgent && cell !== 'merchant' }
  }
}

export function isCellChosen({ role, isCsAgent }: RoleChoice, cell: RoleCell): boolean {
  if (cell === 'agent') return isCsAgent
  return role === cell && !(cell === 'user' && isCsAgent)
}

export function choiceLabel({ role, isCsAgent }: RoleChoice): string {
  const [label] = USER_ROLES[role]
  if (!isCsAgent || role === 'merchant') return label
  return role === 'user' ? '平台客服' : `${label}·平台客服`
}
