/** What administrators ask about accounts. */
import { call, type NoFields } from '@/base/calls'
import type { UserRole } from '../account/roles'
import type { AccountChange, RoleListAnswer, UserListAnswer, UserRowAnswer } from './user-answers'

export const listRoles = call<NoFields, RoleListAnswer>('GET', '/admin/roles')
/** A search goes through everybody, so it names no `role`. */
export const listUsers = call<{ limit: number; offset: number; q: string; role: string }, UserListAnswer>(
  'GET',
  '/admin/users',
)
export const setRole = call<{ uid: number; role: UserRole }, UserRowAnswer>('PATCH', '/admin/users/:uid/role')
export const changeAccount = call<AccountChange & { uid: number }, UserRowAnswer>('PATCH', '/admin/users/:uid/account')
export const deleteAccount = call<{ uid: number }>('DELETE', '/admin/users/:uid')
