/** Each check gives its first complaint, in Chinese in both languages, or "". */
import { isValidEmail } from '../account/email'
import { mobileLengthRange, parsePhoneCodeValue } from '../countries/dial-codes'
import { leadingDate, type MdacField, type MdacForm } from './form'

interface PassportRule {
  /** Only the shape of a Chinese passport number passes. */
  strictCn?: boolean
}

export function validateMdacMobile({ phoneCode, mobile }: Pick<MdacForm, 'phoneCode' | 'mobile'>): string {
  const { dial } = parsePhoneCodeValue(phoneCode)
  const digits = mobile.replace(/\D/g, '')
  if (!dial) return '请选择手机区号'
  if (!digits) return '请填写手机号'
  const { min, max } = mobileLengthRange(dial, digits) ?? { min: 6, max: 15 }
  if (min === max && digits.length !== min) return `手机号需为 ${min} 位数字（当前 ${digits.length} 位）`
  if (digits.length < min) return '手机号位数不足，请填写完整'
  if (digits.length > max) return '手机号位数过多，请核对区号与号码'
  return dial === '86' && !digits.startsWith('1') ? '中国手机号需为 1 开头的 11 位数字' : ''
}

/** What may stand in the input: with `strictCn`, one or two letters and then digits. */
export function sanitizePassportInput(text: string, { strictCn = false }: PassportRule = {}): string {
  const plain = text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 9)
  if (!strictCn) return plain
  const [, letters = '', rest = ''] = /([A-Z]{1,2})(.*)/.exec(plain) ?? []
  return letters + rest.replace(/\D/g, '')
}

export function isStrictCnPassportNo(text: string): boolean {
  return /^[A-Z][A-Z\d]\d{7}$/.test(text.trim().toUpperCase())
}

export function validatePassportNo(text: string, { strictCn = false }: PassportRule = {}): string {
  const number = text.trim()
  if (!number) return '请填写护照号码'
  if (!strictCn) return number.length < 5 ? '护照号码过短，请核对' : ''
  return isStrictCnPassportNo(number) ? '' : '中国护照号须为 9 位：1 位字母+8 位数字，或 2 位字母+7 位数字'
}

function firstMissing(form: MdacForm, complaints: Partial<Record<MdacField, string>>): string {
  return Object.entries(complaints).find(([field]) => !form[field as MdacField].trim())?.[1] ?? ''
}

export function validateMdacPersonal(form: MdacForm, { strictCn = true }: PassportRule = {}): string {
  return (
    firstMissing(form, { name: '请填写姓名（与护照一致）' }) ||
    validatePassportNo(form.passportNo, { strictCn }) ||
    firstMissing(form, {
      dob: '请选择出生日期',
      nationality: '请选择国籍',
      placeOfBirth: '请选择出生地',
      sex: '请选择性别',
      passportExpiry: '请选择护照有效期',
      email: '请填写邮箱',
    }) ||
    (isValidEmail(form.email) ? '' : '邮箱格式不正确') ||
    validateMdacMobile(form)
  )
}

export function isMdacPersonalComplete(form: MdacForm, rule?: PassportRule): boolean {
  return validateMdacPersonal(form, rule) === ''
}

export function validateMdacForm(form: MdacForm, rule?: PassportRule): string {
  const departure = leadingDate(form.departureDate)
  return (
    validateMdacPersonal(form, rule) ||
    firstMissing(form, {
      arrivalDate: '请选择抵达日期',
      departureDate: '请选择离境日期',
      flightNo: '请填写航班/车次/船次',
      travelMode: '请选择入境方式',
      lastPort: '请选择抵达马来西亚前的最后出发港口',
      accommodation: '请选择住宿类型',
      address1: '请填写马来西亚地址',
      state: '请选择州属',
      postcode: '请填写邮编',
      city: '请选择城市 / City',
    }) ||
    (departure && departure < leadingDate(form.arrivalDate) ? '离境日期不能早于抵达日期' : '')
  )
}
