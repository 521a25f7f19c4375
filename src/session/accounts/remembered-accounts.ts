/** The accounts that signed in on this phone, with the tokens that let a person come back without a password. */
import { scrambleForStorage, unscrambleStoredValue } from '@/api/secret-text'
import { isAccessTokenExpiring, readJwtExpiry, toTimestamp } from '@/api/tokens'
import { toList, toRecord, toText } from '@/base/fields'
import type { UserRole } from '@/model/account/roles'
import type { TokenAnswer } from '@/model/sign-in/answers'
import { storage } from '@/phone/storage/storage'
import { normalizeRole, pickCsFlags, type CsFlags } from '../roles'
import type { SessionUser } from '../user'
import { moveLocks } from './quick-unlock'

const HISTORY_KEY = 'multi_account_history'
const MAX_ACCOUNTS = 12

export interface RememberedAccount extends CsFlags {
  /** The phone number. */
  account: string
  /** Empty as long as only an earlier version of the app has remembered it. */
  uid: string
  nickName: string
  role: UserRole
  tokenEnc: string
  /** Milliseconds, 0 when unknown; the refresh token's likewise. */
  tokenExpiresAt: number
  refreshTokenEnc: string
  refreshExpiresAt: number
  /** Kept by name only: a fresh sign-in must open it. */
  rememberedAfterLogout: boolean
  updatedAt: number
}

/** Newest first. */
export function listRememberedAccounts(): RememberedAccount[] {
  return readRememberedAccounts()
    .map(toAccount)
    .filter(entry => entry.account !== '')
}

function readRememberedAccounts(): readonly unknown[] {
  return toList(storage.get(HISTORY_KEY))
}

function writeRememberedAccounts(list: readonly unknown[]): void {
  storage.set(HISTORY_KEY, list.slice(0, MAX_ACCOUNTS))
}

function toAccount(value: unknown): RememberedAccount {
  const entry = toRecord(value)
  return {
    account: toText(entry.account),
    uid: toText(entry.uid),
    nickName: toText(entry.nickName),
    role: normalizeRole(entry.role),
    ...pickCsFlags(entry),
    tokenEnc: toText(entry.tokenEnc),
    tokenExpiresAt: Number(entry.tokenExpiresAt) || 0,
    refreshTokenEnc: toText(entry.refreshTokenEnc),
    refreshExpiresAt: Number(entry.refreshExpiresAt) || 0,
    rememberedAfterLogout: !!Number(entry.rememberedAfterLogout),
    updatedAt: Number(entry.updatedAt) || 0,
  }
}

export function findRememberedAccount(account: string): RememberedAccount | undefined {
  return listRememberedAccounts().find(entry => entry.account === account.trim())
}

/** What is known of a person besides their tokens; what is missing stays as it was remembered. */
type AccountInfo = { account: string; uid?: number | string; nickName?: string; role?: string } & Partial<CsFlags>

interface AccountSession extends AccountInfo {
  token: string
  tokenExpiresAt?: number
  refreshToken?: string
  refreshExpiresAt?: number | string
}

/** Puts a signed-in account in front, with its tokens. */
export function rememberAccountSession(info: AccountSession): void {
  const account = info.account.trim()
  const token = info.token.trim()
  if (!account || !token) return
  const known = findRememberedAccount(account)
  putFirst(info, {
    tokenEnc: scrambleForStorage(token),
    tokenExpiresAt: info.tokenExpiresAt || readJwtExpiry(token),
    refreshTokenEnc: info.refreshToken ? scrambleForStorage(info.refreshToken) : (known?.refreshTokenEnc ?? ''),
    refreshExpiresAt: toTimestamp(info.refreshExpiresAt) || known?.refreshExpiresAt || 0,
    rememberedAfterLogout: false,
  })
}

/** The old tokens of an account that was left while they were being renewed are void: the new ones are its way back. */
export function renewRememberedTokens(usedRefreshToken: string, { token = '', ...renewed }: TokenAnswer): void {
  const left = listRememberedAccounts().find(entry => unscrambleStoredValue(entry.refreshTokenEnc) === usedRefreshToken)
  if (left) rememberAccountSession({ account: left.account, token, ...renewed })
}

/** Keeps an account by name only, so that a fresh sign-in must open it. */
export function markAccountRememberedAfterLogout(info: AccountInfo): void {
  putFirst(info, {
    tokenEnc: '',
    tokenExpiresAt: 0,
    refreshTokenEnc: '',
    refreshExpiresAt: 0,
    rememberedAfterLogout: true,
  })
}

function putFirst(info: AccountInfo, state: Partial<RememberedAccount>): void {
  const account = info.account.trim()
  if (!account) return
  const known = findRememberedAccount(account) ?? toAccount({ account })
  const entry: RememberedAccount = {
    ...known,
    uid: toText(info.uid ?? known.uid),
    nickName: toText(info.nickName ?? known.nickName),
    role: info.role ? normalizeRole(info.role) : known.role,
    isCsAgent: info.isCsAgent ?? known.isCsAgent,
    isSportCsAgent: info.isSportCsAgent ?? known.isSportCsAgent,
    isInstitutionCsMerchant: info.isInstitutionCsMerchant ?? known.isInstitutionCsMerchant,
    ...state,
    updatedAt: Date.now(),
  }
  writeRememberedAccounts([entry, ...othersThan(account)])
}

/** An account keeps its entry and its locks when its number changes: the old number may be somebody else's by now. */
export function followNumberOf({ uid, phone: number }: SessionUser, before: SessionUser | null): void {
  const accounts = listRememberedAccounts()
  const isSame = before !== null && String(before.uid) === String(uid)
  const former = isSame ? before.phone : accounts.find(entry => entry.uid === String(uid))?.account
  if (!number || !former || number === former) return
  moveLocks(former, number)
  if (!accounts.some(entry => entry.account === former)) return
  const others = accounts.filter(entry => entry.account !== number)
  writeRememberedAccounts(others.map(entry => (entry.account === former ? { ...entry, account: number } : entry)))
}

export function forgetRememberedAccount(account: string): void {
  writeRememberedAccounts(othersThan(account.trim()))
}

function othersThan(account: string): RememberedAccount[] {
  return listRememberedAccounts().filter(entry => entry.account !== account)
}

export function decodeRememberedToken(entry: RememberedAccount): string {
  return unscrambleStoredValue(entry.tokenEnc)
}

/** Whether neither token can open the account any more. */
export function isRememberedSessionExpired(entry: RememberedAccount | undefined): boolean {
  if (!entry) return true
  const now = Date.now()
  if (entry.tokenExpiresAt > now) return false
  const token = decodeRememberedToken(entry)
  if (token && !isAccessTokenExpiring(token)) return false
  if (entry.refreshTokenEnc && entry.refreshExpiresAt > now) return false
  return entry.tokenExpiresAt !== 0 || !token || readJwtExpiry(token) <= now
}
