import { randomBytes } from 'node:crypto'
import { defineSetting } from '../core/documents'
import type { Services } from '../core/services'
import { hashPassword } from './passwords'
import { Credentials, newUser, Users } from './records'

/** A number that was removed since, or given up, may be in other hands at the next start. */
const FirstAdmins = defineSetting('first-admins', { phones: [] as string[] })

/**
 * On a new site, somebody has to make the others administrators. Gives the password that this account has to change at its
 * first sign-in; null for a number that has or had an account, which may be anybody's.
 */
export function makeFirstAdmin({ db }: Services, phone: string): string | null {
  const users = db.collection(Users)
  const { phones } = db.read(FirstAdmins)
  if (phones.includes(phone) || users.first({ phone })) return null
  const password = `a1${randomBytes(9).toString('base64url')}`
  db.transaction(() => {
    const { id } = users.insert(newUser({ phone, nickName: '管理员', role: 'admin', mustChangePassword: true }))
    db.collection(Credentials).insert({ id, passwordHash: hashPassword(password), isDemo: false })
    db.write(FirstAdmins, { phones: [...phones, phone] })
  })
  return password
}
