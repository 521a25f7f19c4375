/** The number of an account as the security pages show and check it. */
import { toText } from '@/base/fields'
import { translateMessage } from '@/locale/lookup'
import { PHONE_DIAL_COUNTRIES } from '@/model/countries/phone-numbers'
import { maskPhoneNumber, type SessionUser } from '@/session/user'
import type { PhoneStep } from './security-calls'

/** These pages send codes to mainland numbers only. */
export const isMainlandMobile = (phone: string): boolean => /^1\d{10}$/.test(phone)

/** `dial` is "" for a country that the app doesn't know. */
export function boundPhoneParts(stored: unknown): { dial: string; local: string } {
  const phone = toText(stored)
  const digits = phone.replace(/\D/g, '')
  if (!phone.startsWith('+')) return { dial: phone && '86', local: digits }
  const dial = PHONE_DIAL_COUNTRIES.find(country => digits.startsWith(country.dial))?.dial ?? ''
  return { dial, local: digits.slice(dial.length) }
}

/** "+60 123****6789" */
export function maskBoundPhone(stored: unknown): string {
  const { dial, local } = boundPhoneParts(stored)
  return [dial && `+${dial}`, maskPhoneNumber(local) || '—'].filter(Boolean).join(' ')
}

/** What a person has to know who must prove their number again; "" for everybody else. */
export function phoneStatusHint(user: SessionUser): string {
  if (!toText(user.phone) || !user.needsPhoneReverify) return ''
  if (user.phoneRestrictionLevel === 'soft' || user.phoneRestrictionLevel === 'hard')
    return translateMessage('accountSecurity.phoneRestricted')
  const deadline = new Date((user.reverifyDeadlineAt as string | number | null) || NaN)
  if (Number.isNaN(deadline.getTime())) return ''
  const date = `${deadline.getMonth() + 1}月${deadline.getDate()}日`
  return translateMessage('accountSecurity.phoneVerifyBefore', { date })
}

/** What it means for this account when `typed` is proven. */
export function phoneStepFor(user: SessionUser | null, typed: string): PhoneStep {
  if (!toText(user?.phone)) return 'bind'
  if (typed === boundPhoneParts(user?.phone).local) return 'reverify'
  return user?.phoneCorrectionAvailable ? 'correct' : 'bind'
}
