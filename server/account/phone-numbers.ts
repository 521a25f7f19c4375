import { oneOf, optional, text } from '../core/input'
import { ApiProblem } from '../core/problem'

const DIAL_CODES: Readonly<Record<string, string>> = {
  CN: '86',
  MY: '60',
  SG: '65',
  KR: '82',
  JP: '81',
  TH: '66',
  ID: '62',
}

const phoneCountries = Object.keys(DIAL_CODES)

/** For `readInput`: a local number with its country, or a number as an account keeps it. `accountPhoneOf` takes both. */
export const phoneInput = { countryCode: optional(oneOf(phoneCountries)), phone: text({ min: 1, max: 24 }) }

interface PhoneInput {
  readonly countryCode?: string | null
  readonly phone: string
}

/** The form in which accounts keep their number: plain digits for mainland China, else "+60123456789". */
export function accountPhoneOf({ countryCode, phone }: PhoneInput): string {
  const digits = phone.replace(/\D/g, '')
  const isWhole = !countryCode && phone.startsWith('+')
  const country = isWhole ? phoneCountries.find(each => digits.startsWith(DIAL_CODES[each]!)) : (countryCode ?? 'CN')
  const dialCode = DIAL_CODES[country ?? '']
  const local = isWhole ? digits.slice(dialCode?.length) : digits
  const number = country === 'CN' || country === 'SG' ? local : local.replace(/^0+/, '')
  if (!dialCode || !(country === 'CN' ? /^1\d{10}$/ : /^\d{6,15}$/).test(number)) {
    throw new ApiProblem(400, 'INVALID_PHONE', ['请输入正确手机号', 'Enter a valid phone number'])
  }
  return country === 'CN' ? number : `+${dialCode}${number}`
}

/** A number, or a part of one, as somebody types it into a search: "139-5555-0001", "86 13955550001", full-width digits. */
export function searchedNumber(typed: string): string {
  const plain = typed.normalize('NFKC').replace(/(?<=\d)[^\p{L}\d]+(?=\d)/gu, '')
  return plain.replace(/^\+?86(?=1\d{10}$)/, '')
}
