/** Locks of remembered accounts: face or fingerprint, or a drawn pattern. */
import { scrambleForStorage, unscrambleStoredValue } from '@/api/secret-text'
import { toRecord, toText } from '@/base/fields'
import { storage } from '@/phone/storage/storage'

const BIOMETRIC_KEY = 'login_biometric_accounts_v1'
const PATTERN_KEY = 'login_pattern_accounts_v1'
/** Of the check that biometric-checks.ts makes. */
export const AFTER_KICK_KEY = 'oauth_need_device_bio_after_kick_v1'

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

export function isBiometricLoginEnabled(account: string): boolean {
  return !!readEntry(BIOMETRIC_KEY, account)
}

export function setBiometricLoginEnabled(account: string, on: boolean): void {
  putEntry(BIOMETRIC_KEY, account, on ? 1 : undefined)
}

export function disableBiometricLogin(account: string): void {
  setBiometricLoginEnabled(account, false)
}

/** The next sign-in through an outside account must prove that the phone is still in its owner's hands. */
export function demandBiometricAfterKick(): void {
  storage.set(AFTER_KICK_KEY, { at: Date.now(), need: 1 })
}

/** A fresh sign-in has settled it. */
export function clearBiometricAfterKick(): void {
  storage.remove(AFTER_KICK_KEY)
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
