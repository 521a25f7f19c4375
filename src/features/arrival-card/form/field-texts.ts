/** What stands above and inside the fields of the form. */
import { localText, t, type MessageKey } from '@/locale/lookup'
import { MDAC_FIELD_LABELS } from '@/model/arrival-card/form-options'

const FIELD_TEXTS = {
  mobile: { caption: 'arrivalForm.mobile', placeholder: 'arrivalForm.enterMobileNumber' },
  email: { caption: 'personalInfo.email', placeholder: 'arrivalForm.enterEmailAccount' },
  name: { caption: 'instEdit.detailTeacherName', placeholder: 'arrivalForm.enterPassportName' },
  passportNo: {
    caption: 'arrivalForm.passportNoField',
    placeholder: 'arrivalForm.passportNoHint',
  },
  nationality: { caption: 'cefrPage.nationality', placeholder: 'learner.selectNationality' },
  dob: { caption: 'cefrPage.birthDate', placeholder: 'learner.selectBirthDate' },
  placeOfBirth: { caption: 'arrivalForm.placeOfBirth', placeholder: 'arrivalForm.selectPlaceOfBirth' },
  sex: { caption: 'arrivalForm.sex', placeholder: 'arrivalForm.selectSex' },
  passportExpiry: {
    caption: 'arrivalForm.passportExpiry',
    placeholder: 'arrivalForm.selectPassportExpiry',
  },
  arrivalDate: { caption: 'arrivalForm.arrivalDate', placeholder: 'arrivalForm.selectArrivalDate' },
  travelMode: { caption: 'arrivalForm.modeOfTravel', placeholder: 'arrivalForm.selectModeOfTravel' },
  departureDate: { caption: 'arrivalForm.departureDate', placeholder: 'arrivalForm.selectDepartureDate' },
  lastPort: {
    caption: 'arrivalForm.embarkation',
    placeholder: 'arrivalForm.selectEmbarkation',
  },
  flightNo: {
    caption: 'arrivalForm.flightVesselNo',
    placeholder: 'arrivalForm.enterFlightNo',
  },
  accommodation: {
    caption: 'arrivalForm.accommodationField',
    placeholder: 'arrivalForm.selectAccommodationType',
  },
  address1: {
    caption: 'arrivalForm.addressInMalaysia',
    placeholder: 'arrivalForm.enterAddressInMalaysia',
  },
  state: { caption: 'arrivalForm.state', placeholder: 'arrivalForm.selectState' },
  city: { caption: 'arrivalForm.city', placeholder: 'arrivalForm.selectCity' },
  postcode: { caption: 'arrivalForm.postcode', placeholder: 'arrivalForm.enterPostcode' },
} satisfies Record<string, { caption: MessageKey; placeholder: MessageKey }>

export type RequiredField = keyof typeof FIELD_TEXTS

export const cap = (field: RequiredField): string => t(FIELD_TEXTS[field].caption)

export const ph = (field: RequiredField): string => t(FIELD_TEXTS[field].placeholder)

/** As the official form words it, for the title of a picker. */
export function fieldLabel(field: keyof typeof MDAC_FIELD_LABELS): string {
  const { zh, en } = MDAC_FIELD_LABELS[field]
  return `${localText([zh, en])} :`
}

/** "MALE · 男 / Male" has an official part, and a name that depends on the language: a place has only a Chinese one. */
export function splitOptionLabel(label: string): { official: string; name: string } {
  const [official = '', names = ''] = label.split(' · ')
  const [zh = '', ...en] = names.split(' / ')
  return { official, name: localText([zh, en.join(' / ')]) }
}
