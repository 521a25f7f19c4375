/** What becomes of typed text. Each rule gives the fields that change. */
import { getAppLocale } from '@/locale/lookup'
import type { MdacForm } from '@/model/arrival-card/form'
import { MDAC_EMAIL_SUFFIX_OPTIONS } from '@/model/arrival-card/form-options'
import { mobileDigitMax, parsePhoneCodeValue, splitPhoneByDialCode } from '@/model/countries/dial-codes'
import { stayMarkFrom } from '@/model/arrival-card/stay'
import { hasHanCharacter } from '@/model/text/han'

export type FormChanges = Partial<MdacForm>

/** Until a nationality is chosen, a page in Chinese takes the passport for a Chinese one. */
export const passportRule = ({ nationality }: Pick<MdacForm, 'nationality'>) => ({
  strictCn: nationality === 'CHN' || (nationality === '' && getAppLocale() !== 'en'),
})

/** `nameEn` is how the app has spelled `nameZh`. It is "" where the app couldn't. */
export function typeName({ nameZh, nameEn }: MdacForm, typed: string): FormChanges {
  const text = typed.trim()
  if (!hasHanCharacter(text)) {
    const isSamePerson = text !== '' && (nameEn === '' || text.toUpperCase() === nameEn)
    return { name: typed.toUpperCase(), nameZh: isSamePerson ? nameZh : '' }
  }
  // Who types one character at a time finds the first ones in Latin letters already: "ZHANG三" is 张三.
  const continues = nameZh !== '' && nameEn !== '' && text.startsWith(nameEn)
  const name = continues ? nameZh + text.slice(nameEn.length).trim() : typed
  return { name, nameZh: name.trim(), nameEn: continues ? nameEn : '' }
}

/** The name as a passport spells it. One that the app can't spell stays as it was typed. */
export async function finishName(typed: string): Promise<FormChanges> {
  const text = typed.trim()
  if (!text) return {}
  // A passport parts names by single blanks.
  const inPassport = (name: string) =>
    name
      .replace(/[\s·・•]+/g, ' ')
      .trim()
      .toUpperCase()
  if (!hasHanCharacter(text)) return { name: inPassport(text), nameEn: inPassport(text) }
  // Its table is large, and most names come in Latin letters.
  const pinyin = await import('@/model/text/pinyin').catch(() => null)
  const spelling = inPassport(pinyin?.chineseNameToPinyin(text) ?? '')
  return spelling ? { name: spelling, nameEn: spelling, nameZh: text } : { nameZh: text, nameEn: '' }
}

/** Only the eleventh digit tells a Chinese number, also where another country is chosen. */
export function mobileLimit({ phoneCode, mobile }: Pick<MdacForm, 'phoneCode' | 'mobile'>): number {
  const limit = mobileDigitMax(parsePhoneCodeValue(phoneCode).dial || '86', mobile)
  return /^1[3-9]/.test(mobile) && mobile.length > limit ? 11 : limit
}

/** `keepsPlus`: a dial code is being typed, and too few digits have followed to tell it yet. */
export function typeMobile(form: MdacForm, typed: string): { phoneCode: string; mobile: string; keepsPlus: boolean } {
  // Otherwise a twelfth digit would turn a complete Chinese number into an American one.
  const limit = mobileLimit({ phoneCode: form.phoneCode, mobile: typed.replace(/\D/g, '') })
  const isOneMore = [...typed].some(
    (key, at) => key !== '+' && typed.slice(0, at) + typed.slice(at + 1) === form.mobile,
  )
  const isOneTooMany = form.mobile.length === limit && isOneMore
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

export function pickArrival(form: MdacForm, arrivalDate: string): FormChanges {
  return arrivalDate === form.arrivalDate ? {} : { arrivalDate, ...stayMarkFrom(arrivalDate, form) }
}
