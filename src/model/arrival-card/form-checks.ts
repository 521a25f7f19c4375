/** Each check gives its first complaint, or null. */
import { addDaysYmd } from '@/base/dates'
import type { MessagePair } from '@/locale/family'
import { isValidEmail } from '../account/email'
import { mobileLengthRange, parsePhoneCodeValue } from '../countries/dial-codes'
import { hasHanCharacter } from '../text/han'
import { isMdacArrivalPast, leadingDate, mdacArrivalRange, type MdacField, type MdacForm } from './form'

type Complaint = MessagePair | null

interface PassportRule {
  /** Only the shape of a Chinese passport number passes. */
  strictCn?: boolean
}

export function validateMdacMobile({ phoneCode, mobile }: Pick<MdacForm, 'phoneCode' | 'mobile'>): Complaint {
  const { dial } = parsePhoneCodeValue(phoneCode)
  const digits = mobile.replace(/\D/g, '')
  if (!dial) return ['请选择手机区号', 'Choose the country code of the mobile number']
  if (!digits) return ['请填写手机号', 'Enter the mobile number']
  const { min, max } = mobileLengthRange(dial, digits) ?? { min: 6, max: 15 }
  if (min === max && digits.length !== min) {
    return [
      `手机号需为 ${min} 位数字（当前 ${digits.length} 位）`,
      `A +${dial} mobile number has ${min} digits, this one has ${digits.length}`,
    ]
  }
  if (digits.length < min) return ['手机号位数不足，请填写完整', 'The mobile number is too short']
  if (digits.length > max) {
    return ['手机号位数过多，请核对区号与号码', 'The mobile number is too long. Check the country code too']
  }
  return dial === '86' && !digits.startsWith('1')
    ? ['中国手机号需为 1 开头的 11 位数字', 'A Chinese mobile number has 11 digits and begins with 1']
    : null
}

/**
 * What may stand in the input. The Chinese rule has no say here: the number may be typed before the nationality is
 * chosen, and one that had lost a letter would pass for a foreign number.
 */
export function sanitizePassportInput(text: string): string {
  return text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 9)
}

export function isStrictCnPassportNo(text: string): boolean {
  return /^[A-Z][A-Z\d]\d{7}$/.test(text.trim().toUpperCase())
}

export function validatePassportNo(text: string, { strictCn = false }: PassportRule = {}): Complaint {
  const number = text.trim()
  if (!number) return ['请填写护照号码', 'Enter the passport number']
  if (!strictCn) {
    return number.length < 5 ? ['护照号码过短，请核对', 'The passport number is too short. Please check it'] : null
  }
  return isStrictCnPassportNo(number)
    ? null
    : [
        '中国护照号须为 9 位：1 位字母+8 位数字，或 2 位字母+7 位数字',
        'A Chinese passport number has 1 letter and 8 digits, or 2 letters and 7 digits',
      ]
}

function firstMissing(form: MdacForm, complaints: Partial<Record<MdacField, MessagePair>>): Complaint {
  return Object.entries(complaints).find(([field]) => !form[field as MdacField].trim())?.[1] ?? null
}

export function validateMdacPersonal(form: MdacForm, { strictCn = true }: PassportRule = {}): Complaint {
  return (
    firstMissing(form, { name: ['请填写姓名（与护照一致）', 'Enter the name as in the passport'] }) ??
    (hasHanCharacter(form.name) ? NAME_IN_CHINESE : null) ??
    validatePassportNo(form.passportNo, { strictCn }) ??
    firstMissing(form, {
      dob: ['请选择出生日期', 'Choose the date of birth'],
      nationality: ['请选择国籍', 'Choose the nationality'],
      placeOfBirth: ['请选择出生地', 'Choose the place of birth'],
      sex: ['请选择性别', 'Choose the sex'],
      passportExpiry: ['请选择护照有效期', 'Choose the expiry date of the passport'],
      email: ['请填写邮箱', 'Enter the e-mail address'],
    }) ??
    (isValidEmail(form.email) ? null : (['邮箱格式不正确', 'This is not a valid e-mail address'] as const)) ??
    validateMdacMobile(form)
  )
}

/** For a name with a character that the app can't spell. */
export const NAME_IN_CHINESE: MessagePair = [
  '请按护照上的拼音填写姓名',
  'Enter the name in Latin letters, as the passport spells it',
]

export function isMdacPersonalComplete(form: MdacForm, rule?: PassportRule): boolean {
  return validateMdacPersonal(form, rule) === null
}

export function validateMdacForm(form: MdacForm, rule?: PassportRule): Complaint {
  return (
    validateMdacPersonal(form, rule) ??
    firstMissing(form, {
      arrivalDate: ['请选择抵达日期', 'Choose the date of arrival'],
      departureDate: ['请选择离境日期', 'Choose the date of departure'],
      flightNo: ['请填写航班/车次/船次', 'Enter the flight, train, bus or vessel'],
      travelMode: ['请选择入境方式', 'Choose the mode of travel'],
      lastPort: ['请选择抵达马来西亚前的最后出发港口', 'Choose the last port before Malaysia'],
      accommodation: ['请选择住宿类型', 'Choose the kind of accommodation'],
      address1: ['请填写马来西亚地址', 'Enter the address in Malaysia'],
      state: ['请选择州属', 'Choose the state'],
      postcode: ['请填写邮编', 'Enter the postcode'],
      city: ['请选择城市 / City', 'Choose the city'],
    }) ??
    validateDates(form)
  )
}

function validateDates(form: MdacForm): Complaint {
  const [arrival, departure, expiry] = [form.arrivalDate, form.departureDate, form.passportExpiry].map(leadingDate)
  if (departure && arrival && departure < arrival) {
    return ['离境日期不能早于抵达日期', 'The date of departure is before the date of arrival']
  }
  if (expiry && arrival && expiry <= arrival) {
    return [
      '护照在抵达前已过期，请核对护照有效期',
      'The passport expires before the arrival. Please check its expiry date',
    ]
  }
  return null
}

/** The official site takes a card from three days before the arrival to the day itself. */
export function validateMdacArrivalDay(form: MdacForm): Complaint {
  const arrival = leadingDate(form.arrivalDate)
  if (isMdacArrivalPast(form)) {
    return ['抵达日期已过，新的行程请重新选择', 'The date of arrival has passed. For another trip, choose a new one']
  }
  if (arrival <= mdacArrivalRange().end) return null
  const first = addDaysYmd(arrival, -3)
  return [`官网只受理 3 天内的行程，请从 ${first} 起提交`, `The official site takes this card from ${first} on`]
}
