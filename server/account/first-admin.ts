import { randomBytes } from 'node:crypto'
import type { Services } from '../core/services'
import { hashPassword } from './passwords'
import { accountPhoneOf } from './phone-numbers'
import { Credentials, newUser, Users } from './records'

/**
 * On a new site, somebody has to make the others administrators. Gives the password that this account has to change at its
 * first sign-in; null for a number that has an account, which may be anybody's.
 */
export function makeFirstAdmin({ db }: Services, typedPhone: string): string | null {
  const phone = accountPhoneOf({ phone: typedPhone })
  const users = db.collection(Users)
  if (users.first({ phone })) return null
  const password = `a1${randomBytes(9).toString('base64url')}`
  const { id } = users.insert(newUser({ phone, nickName: '管理员', role: 'admin', mustChangePassword: true }))
  db.collection(Credentials).insert({ id, passwordHash: hashPassword(password), isDemo: false })
  return password
}
