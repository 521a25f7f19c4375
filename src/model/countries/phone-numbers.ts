/** Countries whose phone numbers can sign in, and how their numbers are written. */
import { toText } from '@/base/fields'

export interface PhoneCountry {
  code: string
  /** "60" */
  dial: string
  label: string
  labelEn: string
  flag: string
  /** How many digits a number has without dial code and leading zero. */
  localMin: number
  localMax: number
  placeholder: string
  placeholderEn: string
}

export interface PhoneLengthRule {
  min: number
  max: number
  /** What an input field expects. */
  expected: number
  /** Whether the digits typed so far settle the length. */
  known: boolean
}

/** The first one is the default everywhere. */
export const PHONE_DIAL_COUNTRIES: readonly [PhoneCountry, ...PhoneCountry[]] = [
  {
    code: 'CN',
    dial: '86',
    label: '中国',
    labelEn: 'China',
    flag: '🇨🇳',
    localMin: 11,
    localMax: 11,
    placeholder: '11 位手机号',
    placeholderEn: '11-digit mobile',
  },
  {
    code: 'MY',
    dial: '60',
    label: '马来西亚',
    labelEn: 'Malaysia',
    flag: '🇲🇾',
    localMin: 9,
    localMax: 10,
    placeholder: '11/15→10位，其它1x→9位',
    placeholderEn: '11/15→10 digits, other 1x→9',
  },
  {
    code: 'SG',
    dial: '65',
    label: '新加坡',
    labelEn: 'Singapore',
    flag: '🇸🇬',
    localMin: 8,
    localMax: 8,
    placeholder: '8 位',
    placeholderEn: '8 digits',
  },
  {
    code: 'KR',
    dial: '82',
    label: '韩国',
    labelEn: 'South Korea',
    flag: '🇰🇷',
    localMin: 9,
    localMax: 11,
    placeholder: '9–11 位，不含 0',
    placeholderEn: '9–11 digits, no leading 0',
  },
  {
    code: 'JP',
    dial: '81',
    label: '日本',
    labelEn: 'Japan',
    flag: '🇯🇵',
    localMin: 10,
    localMax: 11,
    placeholder: '10–11 位，不含 0',
    placeholderEn: '10–11 digits, no leading 0',
  },
  {
    code: 'TH',
    dial: '66',
    label: '泰国',
    labelEn: 'Thailand',
    flag: '🇹🇭',
    localMin: 9,
    localMax: 9,
    placeholder: '9 位，不含 0',
    placeholderEn: '9 digits, no leading 0',
  },
  {
    code: 'ID',
    dial: '62',
    label: '印度尼西亚',
    labelEn: 'Indonesia',
    flag: '🇮🇩',
    localMin: 9,
    localMax: 12,
    placeholder: '9–12 位，不含 0',
    placeholderEn: '9–12 digits, no leading 0',
  },
]

const digitsOf = (phone: unknown) => toText(phone).replace(/\D/g, '')

/** 0 for a country that isn't listed. */
export function phoneCountryIndex(code: unknown): number {
  return Math.max(
    0,
    PHONE_DIAL_COUNTRIES.findIndex(country => country.code === toText(code).toUpperCase()),
  )
}

export function normalizeLocalPhoneDigits(country: PhoneCountry | null | undefined, phone: unknown): string {
  const { code } = country ?? PHONE_DIAL_COUNTRIES[0]
  return code === 'CN' || code === 'SG' ? digitsOf(phone) : digitsOf(phone).replace(/^0+/, '')
}

export function getPhoneLengthRule(country: PhoneCountry | null | undefined, phone: unknown): PhoneLengthRule {
  const { code, localMin: min, localMax: max } = country ?? PHONE_DIAL_COUNTRIES[0]
  if (code !== 'MY') return { min, max, expected: max, known: min === max }
  // In Malaysia the first two digits tell the length.
  const digits = normalizeLocalPhoneDigits(country, phone)
  if (!/^1\d/.test(digits)) return { min, max, expected: max, known: false }
  const length = /^1[15]/.test(digits) ? 10 : 9
  return { min: length, max: length, expected: length, known: true }
}

export function isValidLocalPhone(country: PhoneCountry | null | undefined, phone: unknown): boolean {
  const { min, max, known } = getPhoneLengthRule(country, phone)
  const { length } = normalizeLocalPhoneDigits(country, phone)
  return length >= min && length <= max && (known || country?.code !== 'MY')
}

/** "🇲🇾 +60 Malaysia" */
export function phoneCountryPickerLabels(locale: unknown): string[] {
  return PHONE_DIAL_COUNTRIES.map(
    ({ flag, dial, label, labelEn }) => `${flag} +${dial} ${locale === 'en' ? labelEn : label}`,
  )
}

/** "+60 123456789"; a number that nothing is known of stays as it is. */
export function formatPhoneWithDialCode(phone: unknown): string {
  const text = toText(phone)
  const digits = digitsOf(text)
  if (text.startsWith('+')) return splitDialCode(digits) ?? guessDialCode(digits) ?? text.replace(/\s/g, '')
  const mainland = /^(?:86)?(1\d{10})$/.exec(digits)?.[1]
  return mainland ? `+86 ${mainland}` : (splitDialCode(digits) ?? text)
}

const MIN_LOCAL_DIGITS = 5

function splitDialCode(digits: string): string | null {
  const country = PHONE_DIAL_COUNTRIES.find(
    ({ dial }) => digits.startsWith(dial) && digits.length - dial.length >= MIN_LOCAL_DIGITS,
  )
  return country ? `+${country.dial} ${digits.slice(country.dial.length)}` : null
}

/** Codes of countries that aren't listed have up to three digits. */
function guessDialCode(digits: string): string | null {
  return digits.length >= 3 + MIN_LOCAL_DIGITS ? `+${digits.slice(0, 3)} ${digits.slice(3)}` : null
}
