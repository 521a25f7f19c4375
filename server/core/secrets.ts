import { randomBytes } from 'node:crypto'
import { defineSetting, type Documents } from './documents'

/** A random key for this purpose, made once for each database. */
export function secretFor(purpose: string, db: Documents): string {
  const setting = defineSetting(`secret-${purpose}`, { key: '' })
  const { key } = db.read(setting)
  if (key) return key
  db.write(setting, { key: randomBytes(32).toString('base64url') })
  return secretFor(purpose, db)
}
