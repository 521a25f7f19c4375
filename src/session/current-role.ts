/** What the signed-in person may see and do. All false while nobody is signed in. */
import type { UserRole } from '@/model/account/roles'
import { getCurrentRole, getCurrentUser } from './session-store'

const hasRole =
  (...roles: UserRole[]) =>
  (): boolean =>
    roles.includes(getCurrentRole()!)

export const isAdmin = hasRole('admin')
export const isSupervisor = hasRole('supervisor')
export const isSportSupervisor = hasRole('sport_supervisor')
export const isMerchant = hasRole('merchant')
export const isStaff = hasRole('admin', 'supervisor', 'sport_supervisor')

/** Answers in the platform's customer service. */
export const isCsAgentUser = (): boolean => !!getCurrentUser()?.isCsAgent
export const isSportCsAgentUser = (): boolean => !!getCurrentUser()?.isSportCsAgent
