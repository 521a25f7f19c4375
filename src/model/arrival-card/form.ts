/** One traveler's entries for the Malaysia Digital Arrival Card (MDAC). Every field is a text; "" means not filled. */
import { addDaysYmd, malaysiaDateKey, readDateParts } from '@/base/dates'
import { toRecord } from '@/base/fields'
import { DEFAULT_PHONE_CODE } from '../countries/dial-codes'

// prettier-ignore
export const MDAC_FIELDS = [
  'name', 'nameZh', 'nameEn', 'passportNo', 'dob', 'nationality', 'placeOfBirth', 'sex', 'passportExpiry',
  'email', 'confirmEmail', 'phoneCode', 'mobile',
  'arrivalDate', 'departureDate', 'stayStatus', 'longVisaExpiry', 'flightNo', 'travelMode', 'lastPort',
  'accommodation', 'address1', 'address2', 'state', 'postcode', 'city',
] as const

export type MdacField = (typeof MDAC_FIELDS)[number]
export type MdacForm = Record<MdacField, string>
type Fields = readonly MdacField[]

// prettier-ignore
const MDAC_PERSONAL_DATA_FIELDS: Fields = [
  'name', 'passportNo', 'dob', 'nationality', 'placeOfBirth', 'sex', 'passportExpiry', 'email', 'phoneCode', 'mobile',
]
/** What belongs to one person; a family shares the rest. */
// prettier-ignore
export const MDAC_IDENTITY_FIELDS: Fields = [
  'name', 'nameZh', 'nameEn', 'passportNo', 'dob', 'sex', 'passportExpiry', 'nationality', 'placeOfBirth',
]
export const MDAC_CONTACT_FIELDS: Fields = ['email', 'confirmEmail', 'phoneCode', 'mobile']
export const MDAC_TRIP_FIELDS: Fields = ['arrivalDate', 'travelMode', 'departureDate', 'lastPort', 'flightNo']
export const MDAC_STAY_FIELDS: Fields = ['accommodation', 'address1', 'address2', 'state', 'postcode', 'city']
/** To be checked after a passport scan. */
// prettier-ignore
export const MDAC_PASSPORT_REVIEW_FIELDS: Fields = [
  'name', 'sex', 'nationality', 'passportNo', 'passportExpiry', 'placeOfBirth', 'dob',
]

/** The required fields of each step, in the order in which the page looks for a gap. */
export const MDAC_STEP_FIELDS: Readonly<Record<1 | 2 | 3, Fields>> = {
  1: ['mobile', 'email', 'name', 'passportNo', 'dob', 'nationality', 'placeOfBirth', 'sex', 'passportExpiry'],
  2: MDAC_TRIP_FIELDS,
  3: ['accommodation', 'address1', 'state', 'postcode', 'city'],
}

export function blankMdacForm(): MdacForm {
  return Object.fromEntries(MDAC_FIELDS.map(field => [field, ''])) as MdacForm
}

/** With the usual answers filled in, which already count as personal data. Nothing suggests a sex. */
export function emptyMdacForm(): MdacForm {
  return {
    ...blankMdacForm(),
    nationality: 'CHN',
    placeOfBirth: 'CHN',
    phoneCode: DEFAULT_PHONE_CODE,
    travelMode: 'AIR',
    lastPort: 'CHN',
    accommodation: 'HOTEL',
    state: 'WP KUALA LUMPUR',
  }
}

/** A copy with exactly the form's fields. Those that are absent come from `defaults`; an empty one stays empty. */
export function normalizeProfileForm(value: unknown, defaults = emptyMdacForm()): MdacForm {
  const given = toRecord(value)
  const form = { ...defaults }
  for (const field of MDAC_FIELDS) {
    const text = given[field]
    if (typeof text === 'string' || typeof text === 'number') form[field] = String(text)
  }
  return form
}

export function withoutFields(form: MdacForm, fields: Fields): MdacForm {
  return { ...form, ...Object.fromEntries(fields.map(field => [field, ''])) }
}

export function onlyFields(form: MdacForm, fields: Fields): Partial<MdacForm> {
  return Object.fromEntries(fields.map(field => [field, form[field]]))
}

export function hasMdacPersonalData(form: Partial<MdacForm>): boolean {
  return MDAC_PERSONAL_DATA_FIELDS.some(field => form[field]?.trim())
}

/** "入境人 2" and "Traveller 2": what travelers without a name are called. */
export function isDefaultTravelerLabel(text: string): boolean {
  return /^(入境人|traveller)\s*\d+$/i.test(text.trim())
}

export function hasMdacTravelerName({ name }: MdacForm): boolean {
  return name.trim() !== '' && !isDefaultTravelerLabel(name)
}

// --- dates, by the calendar of Malaysia --------------------------------------------------------------------------------

/** The date that a text begins with, or "". */
export function leadingDate(text: string): string {
  return readDateParts(text.trim()) ? text.trim().slice(0, 10) : ''
}

export function isMdacArrivalPast({ arrivalDate }: MdacForm, today = malaysiaDateKey()): boolean {
  const arrival = leadingDate(arrivalDate)
  return arrival !== '' && arrival < today
}

/** "05/03/2026", as the official form writes dates. */
export function formatMdacDate(text: string): string {
  return leadingDate(text).split('-').reverse().join('/') || text.trim()
}

const thisYear = () => Number(malaysiaDateKey().slice(0, 4))

export const mdacDobRange = () => ({ start: '1920-01-01', end: malaysiaDateKey() })

export const mdacPassportExpiryRange = () => ({ start: `${thisYear() - 1}-01-01`, end: `${thisYear() + 25}-12-31` })

export const mdacArrivalRange = () => ({ start: malaysiaDateKey(), end: addDaysYmd(malaysiaDateKey(), 3) })

export function mdacDepartureRange(arrivalDate = '') {
  return { start: leadingDate(arrivalDate) || malaysiaDateKey(), end: `${thisYear() + 2}-12-31` }
}
