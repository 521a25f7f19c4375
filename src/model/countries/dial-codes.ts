/**
 * The dial codes of all countries, for the phone number of a traveler. A phone-code value names the code and the
 * country that it was chosen for: "86::CHINA".
 *
 *     splitPhoneByDialCode('+60 12-345 6789', form.phoneCode)   // phoneCode "60::MALAYSIA", local "123456789"
 */
import { toText } from '@/base/fields'
import { joinSearchKeywords, type PickerOption } from './picker-options'
import { DIAL_CODE_TABLE, type DialCodeRow } from './dial-code-table'

export const DEFAULT_PHONE_CODE = '86::CHINA'

/** The English name of the row, by country code, in the order in which the picker lists them first. */
// prettier-ignore
export const COMMON_PHONE_COUNTRIES: Readonly<Record<string, string>> = {
  CHN: 'CHINA', HKG: 'HONG KONG', TWN: 'TAIWAN', KOR: 'SOUTH KOREA', JPN: 'JAPAN', SAU: 'SAUDI ARABIA',
  ARE: 'UNITED ARAB EMIRATES', QAT: 'QATAR', KWT: 'KUWAIT', JOR: 'JORDAN', EGY: 'EGYPT', IRN: 'IRAN', BHR: 'BAHRAIN',
  OMN: 'OMAN', IRQ: 'IRAQ', YEM: 'YEMEN', SYR: 'SYRIA', LBN: 'LEBANON', MNG: 'MONGOLIA', IDN: 'INDONESIA',
  VNM: 'VIETNAM', THA: 'THAILAND', MMR: 'MYANMAR', KHM: 'CAMBODIA', LAO: 'LAOS', BGD: 'BANGLADESH', IND: 'INDIA',
  PAK: 'PAKISTAN', LKA: 'SRI LANKA', NPL: 'NEPAL', RUS: 'RUSSIA', KAZ: 'KAZAKHSTAN', UZB: 'UZBEKISTAN',
  KGZ: 'KYRGYZSTAN', TUR: 'TURKIYE', NGA: 'NIGERIA', KEN: 'KENYA', GHA: 'GHANA', ETH: 'ETHIOPIA', TZA: 'TANZANIA',
  MAR: 'MOROCCO', DZA: 'ALGERIA',
}

/** The country of a typed number, where it isn't the first row of its code. */
const SHARED_DIAL_CODE_DEFAULTS: Readonly<Record<string, string>> = { 1: 'UNITED STATES', 7: 'RUSSIA' }

// prettier-ignore
const MDAC_MOBILE_LENGTHS: Readonly<Record<string, number>> = {
  86: 11, 886: 9, 852: 8, 853: 8, 65: 8, 66: 9, 81: 10, 82: 10, 1: 10, 44: 10, 61: 9,
}

/** Where people write a 0 before their mobile number. It is no part of the number. */
const TRUNK_ZERO_DIALS = ['44', '60', '61', '62', '66', '81', '82', '886']
/** Where 01 begins a number as well as in Malaysia. */
const ZERO_ONE_DIALS = ['44', '60', '82']

const MIN_LOCAL_DIGITS = 6
const digitsOf = (text: string) => text.replace(/\D/g, '')

/** How many digits a mobile number has after its dial code; null where that isn't known. */
export function mobileLengthRange(dial: string, digits: string): { min: number; max: number } | null {
  if (dial === '62') return { min: 9, max: 12 }
  const length = dial === '60' ? (/^1[15]/.test(digits) ? 10 : 9) : MDAC_MOBILE_LENGTHS[dial]
  return length ? { min: length, max: length } : null
}

/** Where the input cuts a number. */
export function mobileDigitMax(dial: string, digits: string): number {
  return mobileLengthRange(dial, digits)?.max ?? 12
}

function dialCodeRowValue(row: DialCodeRow): string {
  return `${row.code}::${row.nameEn}`
}

/** The row of that country, else the first one of the code. */
function findDialCodeRow(code: unknown, nameEn?: unknown): DialCodeRow | undefined {
  const rows = DIAL_CODE_TABLE.filter(row => row.code === toText(code))
  return rows.find(row => row.nameEn === toText(nameEn).toUpperCase()) ?? rows[0]
}

function defaultDialCodeRow(code: string): DialCodeRow | undefined {
  return findDialCodeRow(code, SHARED_DIAL_CODE_DEFAULTS[code])
}

export function makePhoneCodeValue(code: unknown, nameEn?: unknown): string {
  const row = findDialCodeRow(code, nameEn)
  if (row) return dialCodeRowValue(row)
  return toText(code) && [toText(code), toText(nameEn)].filter(Boolean).join('::')
}

/** Also reads a bare code, "+86". */
export function parsePhoneCodeValue(value: unknown): { dial: string; nameEn: string } {
  const [code = '', ...name] = toText(value).split('::')
  return { dial: digitsOf(code) || code, nameEn: name.join('::').trim() }
}

/** What a field shows for a value. */
export function phoneCodeLabel(value: string): string {
  const { dial, nameEn } = parsePhoneCodeValue(value)
  return findDialCodeRow(dial, nameEn)?.label ?? (dial || value)
}

interface DialCodeOption extends PickerOption {
  dial: string
  nameEn: string
}

export function dialCodePickerOptions(): DialCodeOption[] {
  return DIAL_CODE_TABLE.map(row => ({
    value: dialCodeRowValue(row),
    dial: row.code,
    nameEn: row.nameEn,
    label: row.label,
    keywords: joinSearchKeywords([row.code, row.nameEn, row.nameZh, row.label]),
  }))
}

interface SplitPhone {
  phoneCode: string
  local: string
  dial: string
  /** Whether `local` lacks a dial code or a leading 0 that was typed. */
  strippedPrefix: boolean
}

/** Tells the country from a typed or pasted number; where nothing tells it, `current` stays. */
export function splitPhoneByDialCode(typed: unknown, current: unknown = ''): SplitPhone {
  // Numbers from a phone's contacts begin with a mark that nobody sees.
  const text = toText(typed).replace(/\p{Cf}/gu, '')
  const digits = digitsOf(text).replace(/^00/, '')
  const phoneCode = toText(current)
  if (!digits) return { phoneCode, local: '', dial: '', strippedPrefix: false }
  const { dial } = parsePhoneCodeValue(phoneCode)
  const hasPrefix = /^(\+|00\d)/.test(text.replace(/\s/g, ''))
  if (!hasPrefix && /^1[3-9]\d{9}$/.test(digits)) return splitAfter(0, '86', digits)
  if (!hasPrefix && /^0[1-9]/.test(digits)) {
    const dials = digits.startsWith('01') ? ZERO_ONE_DIALS : TRUNK_ZERO_DIALS
    if (dials.includes(dial)) return { phoneCode, local: digits.slice(1), dial, strippedPrefix: true }
  }
  const isElsewhere = dial !== '' && !mobileLengthRange(dial, digits)
  if (!isElsewhere && /^01\d{7,9}$/.test(digits)) return splitAfter(1, '60', digits)

  // Otherwise the eleventh digit of an Indonesian 812… would make the number Japanese.
  const fitsCurrent = dial !== '' && digits.length <= mobileDigitMax(dial, digits)
  const code = hasPrefix || (digits.length >= 11 && !fitsCurrent) ? leadingDialCode(digits) : undefined
  if (code) {
    // "+61 (0)412 345 678"
    const hasZero = TRUNK_ZERO_DIALS.includes(code) && digits[code.length] === '0'
    return splitAfter(code.length + Number(hasZero), code, digits)
  }
  return { phoneCode: phoneCode || DEFAULT_PHONE_CODE, local: digits, dial: dial || '86', strippedPrefix: false }
}

function splitAfter(prefixLength: number, dial: string, digits: string): SplitPhone {
  const phoneCode = dialCodeRowValue(defaultDialCodeRow(dial)!)
  return { phoneCode, local: digits.slice(prefixLength), dial, strippedPrefix: prefixLength > 0 }
}

/** The longest one wins: 1242 before 1. */
function leadingDialCode(digits: string): string | undefined {
  return DIAL_CODE_TABLE.map(row => row.code)
    .filter(code => digits.startsWith(code) && digits.length - code.length >= MIN_LOCAL_DIGITS)
    .sort((a, b) => b.length - a.length)[0]
}
