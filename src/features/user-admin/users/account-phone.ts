import { toText } from '@/base/fields'
import { PHONE_DIAL_COUNTRIES, phoneCountryIndex } from '@/model/countries/phone-numbers'

/** A number without a known dial code counts as Chinese. */
export function parseAccountPhone(phone: unknown): { countryCode: string; localPhone: string } {
  const text = toText(phone)
  const country = PHONE_DIAL_COUNTRIES.find(({ dial }) => text.startsWith(`+${dial}`))
  if (!country) return { countryCode: 'CN', localPhone: text.replace(/\D/g, '') }
  return { countryCode: country.code, localPhone: text.slice(country.dial.length + 1) }
}

/** "60 123456789" */
export function formatUserPhoneDisplay(phone: unknown): string {
  const { countryCode, localPhone } = parseAccountPhone(phone)
  const { dial } = PHONE_DIAL_COUNTRIES[phoneCountryIndex(countryCode)]!
  return localPhone.trim() ? `${dial} ${localPhone.trim()}` : '未绑手机'
}
