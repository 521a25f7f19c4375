import { formatMdacDate, type MdacForm } from '@/model/arrival-card/form'
import { mdacAccommodationCode, mdacCityCode, mdacStateCode } from '@/model/arrival-card/official-codes'
import { parsePhoneCodeValue } from '@/model/countries/dial-codes'

const capitals = (text: string) => text.trim().toUpperCase()

/** A card in the official form's own terms. All keys but the last two are the ids of its elements. */
export function buildMdacAutofillPayload(form: MdacForm) {
  const { dial, nameEn } = parsePhoneCodeValue(form.phoneCode)
  const stateCode = mdacStateCode(form.state)
  return {
    name: capitals(form.name),
    passNo: capitals(form.passportNo),
    nationality: form.nationality,
    dob: formatMdacDate(form.dob),
    sex: form.sex === 'FEMALE' ? '2' : '1',
    passExpDte: formatMdacDate(form.passportExpiry),
    email: form.email.trim(),
    confirmEmail: form.email.trim(),
    region: dial,
    mobile: form.mobile.trim(),
    arrDt: formatMdacDate(form.arrivalDate),
    depDt: formatMdacDate(form.departureDate),
    vesselNm: capitals(form.flightNo),
    trvlMode: { LAND: '2', SEA: '3' }[form.travelMode] ?? '1',
    embark: form.lastPort,
    pob: form.placeOfBirth,
    accommodationStay: mdacAccommodationCode(form.accommodation),
    accommodationAddress1: form.address1.trim(),
    accommodationAddress2: form.address2.trim(),
    accommodationState: stateCode,
    accommodationPostcode: form.postcode.trim(),
    accommodationCity: capitals(form.city),
    regionNameEn: capitals(nameEn),
    accommodationCityCode: mdacCityCode(stateCode, form.city),
  }
}

export type MdacAutofillPayload = ReturnType<typeof buildMdacAutofillPayload>
