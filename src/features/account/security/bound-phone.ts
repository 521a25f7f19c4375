/** The number of an account as the security pages show and check it. */
import { calendarDateKey } from '@/base/dates'
import { toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { PHONE_DIAL_COUNTRIES } from '@/model/countries/phone-numbers'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { formatMonthDayLabel } from '@/records/travel/exchange-rate'
import { maskPhoneNumber, type SessionUser } from '@/session/user'
import type { PhoneStep } from './security-calls'

/** `dial` and `countryCode` are "" for a country that the app doesn't know. */
export function boundPhoneParts(stored: unknown): { dial: string; countryCode: string; local: string } {
  const phone = toText(stored)
  const digits = phone.replace(/\D/g, '')
  if (!phone.startsWith('+')) return { dial: phone && '86', countryCode: phone && 'CN', local: digits }
  const { dial = '', code = '' } = PHONE_DIAL_COUNTRIES.find(country => digits.startsWith(country.dial)) ?? {}
  return { dial, countryCode: code, local: digits.slice(dial.length) }
}

/** "+60 1****6789" */
export function maskBoundPhone(stored: unknown): string {
  const { dial, local } = boundPhoneParts(stored)
  return [dial && `+${dial}`, maskPhoneNumber(local) || '—'].filter(Boolean).join(' ')
}

/** What a person has to know who must prove their number again; "" for everybody else. */
export function phoneStatusHint(user: SessionUser): string {
  if (!toText(user.phone) || !user.needsPhoneReverify) return ''
  if (user.phoneRestrictionLevel === 'soft' || user.phoneRestrictionLevel === 'hard')
    return t('accountSecurity.phoneRestricted')
  const deadline = new Date((user.reverifyDeadlineAt as string | number | null) || NaN)
  if (Number.isNaN(deadline.getTime())) return ''
  return t('accountSecurity.phoneVerifyBefore', { date: formatMonthDayLabel(calendarDateKey(deadline)) })
}

export function isPhoneOf(user: SessionUser | null, { countryCode, phone }: PhoneNumber): boolean {
  const bound = boundPhoneParts(user?.phone)
  return phone !== '' && bound.local === phone && bound.countryCode === countryCode
}

/** What it means for this account when `typed` is proven. */
export function phoneStepFor(user: SessionUser | null, typed: PhoneNumber): PhoneStep {
  if (!toText(user?.phone)) return 'bind'
  if (isPhoneOf(user, typed)) return 'reverify'
  return user?.phoneCorrectionAvailable ? 'correct' : 'bind'
}
