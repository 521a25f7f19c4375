import { appendQueryParams } from '@/api/query'
import type { AccountChange, RoleListAnswer, UserListAnswer, UserRowAnswer } from '@/model/user-admin/user-answers'
import { authApiRequest } from '@/session/auth-request'
import type { UserRole } from '@/session/roles'

export function fetchUsers(query: { limit: number; offset: number; q: string; role: string }) {
  return authApiRequest<UserListAnswer>({ path: appendQueryParams('/admin/users', query) })
}

export function fetchRoles() {
  return authApiRequest<RoleListAnswer>({ path: '/admin/roles' })
}

export function setUserRole(uid: number, role: UserRole) {
  return authApiRequest<UserRowAnswer>({ path: `/admin/users/${uid}/role`, method: 'PATCH', data: { role } })
}

export function changeAccount(uid: number, change: AccountChange) {
  return authApiRequest<UserRowAnswer>({ path: `/admin/users/${uid}/account`, method: 'PATCH', data: { ...change } })
}

export function deleteAccount(uid: number) {
  return authApiRequest<unknown>({ path: `/admin/users/${uid}`, method: 'DELETE' })
}
