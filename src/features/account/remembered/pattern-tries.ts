import {
  countWrongPattern,
  forgetWrongPatterns,
  removePatternLock,
  verifyPatternLock,
} from '@/session/accounts/quick-unlock'
import { markAccountRememberedAfterLogout } from '@/session/accounts/remembered-accounts'

const MAX_WRONG_PATTERNS = 5

/** "locked": that was one wrong pattern too many, and only a fresh sign-in opens the account now. */
export function tryPattern(account: string, dots: readonly number[]): 'right' | 'wrong' | 'locked' {
  if (verifyPatternLock(account, dots)) {
    forgetWrongPatterns(account)
    return 'right'
  }
  if (countWrongPattern(account) < MAX_WRONG_PATTERNS) return 'wrong'
  removePatternLock(account)
  markAccountRememberedAfterLogout({ account })
  return 'locked'
}
