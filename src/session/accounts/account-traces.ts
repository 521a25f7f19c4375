/** What an account has stored on this phone goes when the account is deleted. */
import { storage } from '@/phone/storage/storage'

type Uid = number | string

const DUE_PREFIX = 'account_deletion_due_v1_'

/** Besides those that end in the owner key, a few keys name the bare uid. */
const KEYS_WITH_UID = [
  /_u([^_]+)$/,
  /^(?:cefr_profiles_cache|cs_user_threads|cs_agent_inbox(?:_manifest|_last)?)_v1_([^_]+)/,
  /^review-write-draft:\w+:([^:]+):/,
]

export function forgetDataOfAccount(uid: Uid | undefined): void {
  if (!uid) return
  const isOwn = (key: string) => KEYS_WITH_UID.some(pattern => pattern.exec(key)?.[1] === String(uid))
  for (const key of storage.keys().filter(isOwn)) storage.remove(key)
  callOffForgetting(uid)
}

/** Nobody tells a signed-out phone that a cooling-off period has ended, so it keeps the date itself. */
export function forgetDataOfAccountAt(uid: Uid | undefined, dueAt: number): void {
  if (uid && dueAt) storage.set(DUE_PREFIX + uid, dueAt)
}

export function callOffForgetting(uid: Uid): void {
  storage.remove(DUE_PREFIX + uid)
}

/** At the start. */
export function forgetDataOfDueAccounts(): void {
  for (const key of storage.keys()) {
    const isDue = key.startsWith(DUE_PREFIX) && Number(storage.get(key)) <= Date.now()
    if (isDue) forgetDataOfAccount(key.slice(DUE_PREFIX.length))
  }
}
