/** The names and the ID-card number in the form of a learner profile. */
import { toText } from '@/base/fields'
import { hasHanCharacter } from '../text/han'
import { isBirthDate } from './birth-date'

export const DEFAULT_NATIONALITY = '中国'
export const ID_CARD_LENGTH = 18
/** As profiles store it. */
export const MALE = '男'
export const FEMALE = '女'

export function sanitizeChineseNameInput(text: string): string {
  return [...text].filter(hasHanCharacter).slice(0, 4).join('')
}

/** A blank at the end stays, since the next word may follow. */
export function sanitizeEnglishNameInput(text: string): string {
  return text
    .replace(/[^A-Za-z .'-]/g, '')
    .replace(/ +/g, ' ')
    .trimStart()
    .slice(0, 40)
}

/** 17 digits, then a digit or "X". */
export function sanitizeIdCardNo(text: unknown): string {
  let number = ''
  for (const character of toText(text).toUpperCase()) {
    if (/\d/.test(character) || (character === 'X' && number.length === ID_CARD_LENGTH - 1)) number += character
  }
  return number.slice(0, ID_CARD_LENGTH)
}

/** An incomplete number stays readable. */
export function maskIdCardNo(text: unknown): string {
  const number = sanitizeIdCardNo(text)
  return number.length === ID_CARD_LENGTH ? `${number.slice(0, 6)}********${number.slice(-4)}` : number
}

/** What a complete number says of its holder; null for any other text. */
export function readIdCardNo(number: string): { birthDate: string; gender: typeof MALE | typeof FEMALE } | null {
  const birthDate = number.replace(/^.{6}(.{4})(..)(..).*/, '$1-$2-$3')
  if (number.length !== ID_CARD_LENGTH || !isBirthDate(birthDate)) return null
  return { birthDate, gender: Number(number[16]) % 2 ? MALE : FEMALE }
}

type IdCardFields = Partial<Record<'nameZh' | 'idCardNo' | 'gender' | 'birthDate' | 'nationality', string>>

/** The form with what was read from a photo of an ID card. Whoever has such a card is Chinese, unless it says otherwise. */
export function mergeIdCardOcrIntoProfile<Form extends IdCardFields>(form: Form, result?: IdCardFields | null): Form {
  if (!result) return form
  const read: IdCardFields = {
    nameZh: toText(result.nameZh),
    idCardNo: sanitizeIdCardNo(result.idCardNo),
    gender: result.gender,
    birthDate: result.birthDate,
    nationality: toText(result.nationality) || (result.nameZh || result.idCardNo ? DEFAULT_NATIONALITY : ''),
  }
  return { ...form, ...Object.fromEntries(Object.entries(read).filter(([, value]) => value)) }
}
