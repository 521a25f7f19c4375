/** What becomes of typed text. Each rule gives the fields that change. */
import { getAppLocale } from '@/locale/lookup'
import type { MdacForm } from '@/model/arrival-card/form'
import { MDAC_EMAIL_SUFFIX_OPTIONS } from '@/model/arrival-card/form-options'
import { mobileDigitMax, parsePhoneCodeValue, splitPhoneByDialCode } from '@/model/countries/dial-codes'
import { hasHanCharacter } from '@/model/text/han'
import { chineseNameToPinyin } from '@/model/text/pinyin'

export type FormChanges = Partial<MdacForm>

/** The rule for Chinese passport numbers holds only while the page is in Chinese. */
export const passportRule = () => ({ strictCn: getAppLocale() !== 'en' })

const passportSpelling = (nameZh: string) =>
  chineseNameToPinyin(nameZh)
    .replace(/\s*·\s*/, ' ')
    .trim()
    .toUpperCase()

export function typeName({ nameZh }: MdacForm, typed: string): FormChanges {
  const text = typed.trim()
  const spelling = passportSpelling(nameZh)
  if (!hasHanCharacter(text)) {
    return { name: typed.toUpperCase(), nameZh: text && text.toUpperCase() === spelling ? nameZh : '' }
  }
  // Who types one character at a time finds the first ones in Latin letters already: "ZHANG三" is 张三.
  const continues = spelling !== '' && text.startsWith(spelling)
  const name = continues ? nameZh + text.slice(spelling.length).trim() : typed
  return { name, nameZh: name.trim() }
}

/** The name as a passport spells it. */
export function finishName(form: MdacForm): FormChanges {
  const text = form.name.trim()
  if (!text) return {}
  if (!hasHanCharacter(text)) return { name: text.toUpperCase(), nameEn: text.toUpperCase() }
  const spelling = passportSpelling(text)
  return spelling ? { name: spelling, nameEn: spelling, nameZh: text } : { nameZh: text }
}

export function mobileLimit({ phoneCode, mobile }: Pick<MdacForm, 'phoneCode' | 'mobile'>): number {
  return mobileDigitMax(parsePhoneCodeValue(phoneCode).dial || '86', mobile)
}

/** `keepsPlus`: a dial code is being typed, and too few digits have followed to tell it yet. */
export function typeMobile(form: MdacForm, typed: string): { phoneCode: string; mobile: string; keepsPlus: boolean } {
  // Otherwise a twelfth digit would turn a complete Chinese number into an American one.
  const isOneTooMany = form.mobile.length === mobileLimit(form) && typed.slice(0, -1) === form.mobile
  if (isOneTooMany) return { phoneCode: form.phoneCode, mobile: form.mobile, keepsPlus: false }
  const { phoneCode, local, strippedPrefix } = splitPhoneByDialCode(typed, form.phoneCode)
  const mobile = strippedPrefix ? local : typed.replace(/\D/g, '')
  const keepsPlus = !strippedPrefix && typed.trim().startsWith('+')
  return { phoneCode, mobile: keepsPlus ? mobile : mobile.slice(0, mobileLimit({ phoneCode, mobile })), keepsPlus }
}

export function finishMobile(form: MdacForm): FormChanges {
  const { phoneCode, local } = splitPhoneByDialCode(form.mobile, form.phoneCode)
  return { phoneCode, mobile: local.slice(0, mobileLimit({ phoneCode, mobile: local })) }
}

/** The official form asks for the address twice. */
export function typeEmail(typed: string): FormChanges {
  const email = typed.replace(/\s/g, '')
  return { email, confirmEmail: email }
}

export function lacksSuggestedDomain(email: string): boolean {
  const endsIn = (suffix: string) => email.toLowerCase().slice(1).endsWith(suffix)
  return email !== '' && !MDAC_EMAIL_SUFFIX_OPTIONS.some(endsIn)
}

export function replaceDomain(email: string, suffix: string): FormChanges {
  const account = email.replace(/@[^@]*$/, '').trim()
  return account ? typeEmail(account + suffix) : {}
}

export function pickArrival({ departureDate }: MdacForm, arrivalDate: string): FormChanges {
  return { arrivalDate, departureDate: departureDate && departureDate < arrivalDate ? arrivalDate : departureDate }
}
