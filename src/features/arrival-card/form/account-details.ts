/** What the signed-in account can lend to a form. */
import { toText } from '@/base/fields'
import { makePhoneCodeValue } from '@/model/countries/dial-codes'
import { getCurrentUser } from '@/session/session-store'
import { maskPhoneNumber } from '@/session/user'

const CHINA = { dial: '86', code: 'CHN', name: 'CHINA' }
const ACCOUNT_COUNTRIES = [
  CHINA,
  { dial: '82', code: 'KOR', name: 'SOUTH KOREA' },
  { dial: '81', code: 'JPN', name: 'JAPAN' },
  { dial: '66', code: 'THA', name: 'THAILAND' },
  { dial: '65', code: 'SGP', name: 'SINGAPORE' },
  { dial: '62', code: 'IDN', name: 'INDONESIA' },
  { dial: '60', code: 'MYS', name: 'MALAYSIA' },
]

export const accountEmail = (): string => toText(getCurrentUser()?.email)

const accountPhone = () => toText(getCurrentUser()?.phone)

/**
 * A new traveler starts with the account holder's country and number. Who has a Malaysian number lives there, and is
 * hardly a Malaysian: those need no arrival card. Only from China is the port known.
 */
export function regFormDefaults(phone = accountPhone()) {
  const digits = phone.replace(/\D/g, '')
  const country = ACCOUNT_COUNTRIES.find(({ dial }) => digits.startsWith(dial) && digits.length > dial.length)
  const { dial, code, name } = country ?? CHINA
  const nationality = code === 'MYS' ? '' : code
  const mobile = country ? digits.slice(dial.length) : digits
  return {
    nationality,
    placeOfBirth: nationality,
    ...(code !== 'CHN' && { lastPort: '' }),
    phoneCode: makePhoneCodeValue(dial, name),
    mobile,
  }
}

export function registeredPhoneMask(phone = accountPhone()): string {
  const digits = phone.replace(/\D/g, '')
  return phone && maskPhoneNumber(phone.startsWith('+') || digits.length === 11 ? phone : `+${digits}`)
}

export function registeredEmailMask(email = accountEmail()): string {
  const at = email.indexOf('@')
  return at < 1 ? email : `${email.slice(0, at > 2 ? 2 : 1)}***${email.slice(at)}`
}
