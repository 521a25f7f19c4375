/** What was read from a photo, written into a copy of a form. */
import { malaysiaDateKey, toDateKey } from '@/base/dates'
import { firstText, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { COUNTRY_TABLE } from '../countries/country-table'
import { DEFAULT_PHONE_CODE } from '../countries/dial-codes'
import type { MdacForm } from './form'
import { stayMarkFrom } from './stay'

const capitals = (value: unknown) => toText(value).toUpperCase()
const isCountryCode = (code: string) => COUNTRY_TABLE.some(country => country.code === code)
const onlyFilled = (fields: Partial<MdacForm>) => Object.fromEntries(Object.entries(fields).filter(([, text]) => text))

/** `result.raw` holds the recogniser's own fields, by their Chinese names. */
export function readPassportNames(result: LooseRecord): { nameZh: string; nameEn: string } {
  const raw = toRecord(result.raw)
  return {
    nameZh: toText(result.nameZh) || toText(raw.姓名),
    nameEn: toText(result.nameEn) || toText(raw.姓名拼音),
  }
}

export function mergePassportOcrIntoForm(form: MdacForm, result: LooseRecord): MdacForm {
  const raw = toRecord(result.raw)
  const { nameZh, ...names } = readPassportNames(result)
  const nameEn = capitals(names.nameEn)
  const merged: MdacForm = {
    ...form,
    ...onlyFilled({
      nameZh,
      nameEn,
      name: capitals(result.name) || nameEn || nameZh.replace(/[,，\s]+/g, ' ').trim(),
      passportNo: capitals(result.passportNo),
      dob: toText(result.dob),
      passportExpiry: toText(result.passportExpiry),
      sex: toText(result.sex),
    }),
  }

  const nationality = capitals(result.nationality)
  if (nationality) {
    if (isCountryCode(nationality)) merged.nationality = nationality
  }
  const placeOfBirth = capitals(result.placeOfBirth)
  // A place that followed from the nationality goes on following from it. Any other one was chosen by somebody.
  if (isCountryCode(placeOfBirth)) merged.placeOfBirth = placeOfBirth
  else if (!form.placeOfBirth || form.placeOfBirth === form.nationality) merged.placeOfBirth = merged.nationality

  const isChinese =
    (merged.nationality || nationality) === 'CHN' ||
    capitals(result.placeOfBirth) === 'CHN' ||
    /中国|CHN|CHINA|中华人民共和国/i.test(firstText(raw, '国籍', '国家码')) ||
    /中国|CHN|CHINA/i.test(firstText(raw, '护照类型', '类型'))
  if (!isChinese) return merged
  return {
    ...merged,
    nationality: merged.nationality || 'CHN',
    placeOfBirth: merged.placeOfBirth || 'CHN',
    phoneCode: (merged.mobile && merged.phoneCode) || DEFAULT_PHONE_CODE,
    travelMode: merged.travelMode || 'AIR',
    lastPort: merged.lastPort || 'CHN',
    accommodation: merged.accommodation || 'HOTEL',
  }
}

const normalizeFlightNo = (value: unknown) => capitals(value).replace(/\s/g, '')

/** "" for one that can't be meant. */
function upcomingDate(value: unknown, earliest: string): string {
  const date = toDateKey(value)
  return date < earliest ? '' : date
}

export function mergeFlightOcrIntoForm(form: MdacForm, result: LooseRecord): MdacForm {
  const flightNo =
    toList(result.flightNos).map(normalizeFlightNo).filter(Boolean).join('/') || normalizeFlightNo(result.flightNo)
  const arrivalDate = upcomingDate(result.arrivalDate, malaysiaDateKey())
  const departureDate = upcomingDate(result.departureDate, arrivalDate || malaysiaDateKey())
  const stayMark = arrivalDate && arrivalDate !== form.arrivalDate ? stayMarkFrom(arrivalDate, form) : {}
  const travelMode = flightNo ? 'AIR' : ['AIR', 'LAND', 'SEA'].find(mode => mode === capitals(result.travelMode))
  return { ...form, ...stayMark, ...onlyFilled({ flightNo, arrivalDate, departureDate, travelMode }) }
}
