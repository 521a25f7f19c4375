import type { MessageKey } from '@/locale/lookup'

type PasswordCheck = { ok: true } | { ok: false; code: 'TOO_SHORT' | 'TOO_LONG' | 'WEAK'; messageKey: MessageKey }

/** The rule for every password that is set. The server has the same one. */
export function checkPasswordRule(password: string): PasswordCheck {
  if (password.length < 8) return { ok: false, code: 'TOO_SHORT', messageKey: 'login.passwordTooShort' }
  if (password.length > 64) return { ok: false, code: 'TOO_LONG', messageKey: 'login.passwordTooLong' }
  if (!/[A-Za-z]/.test(password) || !/\d/.test(password))
    return { ok: false, code: 'WEAK', messageKey: 'login.passwordNeedLetterDigit' }
  return { ok: true }
}
