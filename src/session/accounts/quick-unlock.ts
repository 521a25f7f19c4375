/** Locks of remembered accounts: face or fingerprint, or a drawn pattern. */
import { scrambleForStorage, unscrambleStoredValue } from '@/api/secret-text'
import { isRecord, toRecord, toText } from '@/base/fields'
import { biometricSupport, checkBiometric, type BiometricSupport } from '@/phone/identity/biometrics'
import { storage } from '@/phone/storage/storage'

const BIOMETRIC_KEY = 'login_biometric_accounts_v1'
const PATTERN_KEY = 'login_pattern_accounts_v1'
const AFTER_KICK_KEY = 'oauth_need_device_bio_after_kick_v1'

/** Sets or, with undefined, removes the account's entry of a stored record. */
function putEntry(key: string, account: string, entry: unknown): void {
  const name = account.trim()
  if (!name) return
  const { [name]: _old, ...others } = toRecord(storage.get(key))
  storage.set(key, entry === undefined ? others : { ...others, [name]: entry })
}

function readEntry(key: string, account: string): unknown {
  return toRecord(storage.get(key))[account.trim()]
}

/** An account has got another number. */
export function moveLocks(from: string, to: string): void {
  for (const key of [BIOMETRIC_KEY, PATTERN_KEY]) {
    const lock = readEntry(key, from)
    if (lock === undefined) continue
    putEntry(key, to, lock)
    putEntry(key, from, undefined)
  }
}

// --- face and fingerprint --------------------------------------------------------------------------------------------

export const getBiometricSupport = async (): Promise<BiometricSupport> => biometricSupport()

export function isBiometricLoginEnabled(account: string): boolean {
  return !!readEntry(BIOMETRIC_KEY, account)
}

export function setBiometricLoginEnabled(account: string, on: boolean): void {
  putEntry(BIOMETRIC_KEY, account, on ? 1 : undefined)
}

export function disableBiometricLogin(account: string): void {
  setBiometricLoginEnabled(account, false)
}

/** Resolves when the phone's owner has passed; rejects with the code UNSUPPORTED, CANCELLED, FAILED or LOCKOUT. */
export function authenticateBiometric({ reason = '' } = {}): Promise<void> {
  return checkBiometric(reason.trim() || '验证身份以登录')
}

/** The next sign-in through an outside account must prove that the phone is still in its owner's hands. */
export function demandBiometricAfterKick(): void {
  storage.set(AFTER_KICK_KEY, { at: Date.now(), need: 1 })
}

/** A fresh sign-in has settled it. */
export function clearBiometricAfterKick(): void {
  storage.remove(AFTER_KICK_KEY)
}

type AfterKickCheck = { ok: true } | { ok: false; code: 'NEED_PASSWORD' | 'CANCELLED' | 'BIO_FAILED'; message: string }

/** The check that a sign-in through an outside account owes after the server has thrown this phone out. */
export async function verifyDeviceBiometricAfterKick({
  reason = '',
  noBioMessage = '',
  failMessage = '',
} = {}): Promise<AfterKickCheck> {
  if (!isCheckOwed(storage.get(AFTER_KICK_KEY))) return { ok: true }
  const { supported, enrolled, kind } = await getBiometricSupport()
  if (!supported || !enrolled) {
    const message =
      noBioMessage || '该设备登录已失效。请使用密码登录；或在系统设置中录入面容/指纹后再用微信/Apple 登录。'
    return { ok: false, code: 'NEED_PASSWORD', message }
  }
  try {
    const what = kind === 'face' ? '面容' : '指纹'
    await authenticateBiometric({ reason: reason || `验证${what}以确认是本人操作` })
    return { ok: true }
  } catch (error) {
    const { code, message } = toRecord(error)
    if (code === 'CANCELLED' || /cancel|取消/i.test(toText(message)))
      return { ok: false, code: 'CANCELLED', message: '' }
    return { ok: false, code: 'BIO_FAILED', message: failMessage || '生物识别未通过，请改用密码登录' }
  }
}

function isCheckOwed(mark: unknown): boolean {
  return isRecord(mark) ? !!(mark.need || mark.at) : mark === 1 || mark === '1' || mark === true
}

// --- pattern ---------------------------------------------------------------------------------------------------------

const MIN_DOTS = 4
const MAX_DOTS = 9

/** The dots 0 to 8, each where it was first touched. */
function normalizePatternDots(dots: readonly unknown[]): number[] {
  const valid = dots.filter(
    (dot): dot is number => Number.isInteger(dot) && (dot as number) >= 0 && (dot as number) <= 8,
  )
  return [...new Set(valid)]
}

function isValidPattern(dots: readonly unknown[]): boolean {
  const { length } = normalizePatternDots(dots)
  return length >= MIN_DOTS && length <= MAX_DOTS
}

export function patternToText(dots: readonly unknown[]): string {
  return normalizePatternDots(dots).join('-')
}

/** False when the pattern is too short. */
export function savePatternLock(account: string, dots: readonly unknown[]): boolean {
  if (!account.trim() || !isValidPattern(dots)) return false
  putEntry(PATTERN_KEY, account, { enc: scrambleForStorage(patternToText(dots)), updatedAt: Date.now() })
  return true
}

export function hasPatternLock(account: string): boolean {
  return storedPattern(account) !== ''
}

export function removePatternLock(account: string): void {
  putEntry(PATTERN_KEY, account, undefined)
}

export function verifyPatternLock(account: string, dots: readonly unknown[]): boolean {
  const stored = storedPattern(account)
  return stored !== '' && isValidPattern(dots) && unscrambleStoredValue(stored) === patternToText(dots)
}

/**
 * Wrong tries since the last right one. They outlast the pad and the run, so that closing it gains nobody more tries.
 */
export function countWrongPattern(account: string): number {
  const entry = toRecord(readEntry(PATTERN_KEY, account))
  const wrongTries = (Number(entry.wrongTries) || 0) + 1
  putEntry(PATTERN_KEY, account, { ...entry, wrongTries })
  return wrongTries
}

export function forgetWrongPatterns(account: string): void {
  putEntry(PATTERN_KEY, account, { ...toRecord(readEntry(PATTERN_KEY, account)), wrongTries: 0 })
}

function storedPattern(account: string): string {
  return toText(toRecord(readEntry(PATTERN_KEY, account)).enc)
}
