/** What an account has stored on this phone goes when the account is deleted. */
import { requestOf } from '@/api/calls'
import { apiRequest } from '@/api/request'
import { appEventBus } from '@/base/event-bus'
import { toRecord, toText } from '@/base/fields'
import { lookUpAccount } from '@/model/sign-in/calls'
import { storage } from '@/phone/storage/storage'
import { disableBiometricLogin, removePatternLock } from './quick-unlock'
import { forgetRememberedAccount, listRememberedAccounts } from './remembered-accounts'

type Uid = number | string

const DUE_PREFIX = 'account_deletion_due_v1_'

/** Besides those that end in the owner key, a few keys name the bare uid. */
const KEYS_WITH_UID = [
  /_u([^_]+)$/,
  /^(?:cefr_profiles_cache|cs_user_threads|cs_agent_inbox(?:_manifest|_last)?)_v1_([^_]+)/,
  /^review-write-draft:\w+:([^:]+):/,
]

/** Every trace by which the account could be entered quickly. */
export function wipeLocalAccountLoginArtifacts(account: string): void {
  disableBiometricLogin(account)
  removePatternLock(account)
  forgetRememberedAccount(account)
}

export function forgetDataOfAccount(uid: Uid | undefined): void {
  if (!uid) return
  const remembered = listRememberedAccounts().find(entry => entry.uid === String(uid))
  if (remembered) wipeLocalAccountLoginArtifacts(remembered.account)
  const isOwn = (key: string) => KEYS_WITH_UID.some(pattern => pattern.exec(key)?.[1] === String(uid))
  for (const key of storage.keys().filter(isOwn)) storage.remove(key)
  callOffForgetting(uid)
  appEventBus.emit('account_data_forgotten', { uid })
}

/** Nobody tells a signed-out phone that a cooling-off period has ended, so it keeps the date itself. */
export function forgetDataOfAccountAt(uid: Uid | undefined, dueAt: number, phone = ''): void {
  if (uid && dueAt) storage.set(DUE_PREFIX + uid, { dueAt, phone })
}

export function callOffForgetting(uid: Uid): void {
  storage.remove(DUE_PREFIX + uid)
}

/** At the start. Never rejects. */
export async function forgetDataOfDueAccounts(): Promise<void> {
  for (const key of storage.keys().filter(each => each.startsWith(DUE_PREFIX))) {
    const stored = storage.get(key)
    // Earlier versions of the app kept the date alone.
    const { dueAt, phone } = typeof stored === 'number' ? { dueAt: stored, phone: '' } : toRecord(stored)
    if (Number(dueAt) > Date.now()) continue
    const uid = key.slice(DUE_PREFIX.length)
    const isAlive = await mayStillExist(uid, toText(phone))
    // Its owner may have come back meanwhile.
    if (storage.get(key) !== undefined && !isAlive) forgetDataOfAccount(uid)
  }
}

/**
 * The deletion may have been called off on another phone, and the number changed since. As long as no server says that the
 * account is gone, the next start asks again.
 */
async function mayStillExist(uid: string, phone: string): Promise<boolean> {
  const ask = apiRequest(requestOf(lookUpAccount, { phone, uid }))
  return ask.then(
    ({ exists }) => exists !== false,
    () => true,
  )
}
