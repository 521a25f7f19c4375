/** A practice copy of the official registration page: the same element ids, option values and two lists to load. */
import { openToAnyone } from '../core/access'
import { MDAC_ACCOMMODATION_OPTIONS, MDAC_FIELD_LABELS } from '@/model/arrival-card/form-options'
import { MDAC_CITY_CODES, MDAC_STATE_CODES, mdacAccommodationCode } from '@/model/arrival-card/official-codes'
import { COUNTRY_TABLE } from '@/model/countries/country-table'
import { DIAL_CODE_TABLE } from '@/model/countries/dial-code-table'
import { matching, optional, readInput } from '../core/input'
import { readPage } from '../core/web/pages'
import type { Routes } from '../core/services'

type Options = readonly (readonly [value: string, text: string])[]
type Label = keyof typeof MDAC_FIELD_LABELS

/** Cities for which the app has no code, and that it must find by their names. */
const FURTHER_CITIES: Readonly<Record<string, readonly string[]>> = {
  '14': ['KEPONG', 'SETAPAK', 'WANGSA MAJU', 'BANGSAR'],
}

const numbered = (...texts: string[]): Options => texts.map((text, index) => [String(index + 1), text])
const byCode = (codes: Readonly<Record<string, string>>): Options =>
  Object.entries(codes).map(([name, code]) => [code, name])

function citiesOf(state: string): Options {
  const further = (FURTHER_CITIES[state] ?? []).map((name, index) => [`${state}8${index}`, name] as const)
  return [...byCode(MDAC_CITY_CODES[state] ?? {}), ...further, [`${state}99`, 'OTHERS']]
}

const optionsOf = (options: Options) =>
  [['', 'Please Choose'], ...options].map(([value, text]) => `<option value="${value}">${text}</option>`).join('')

const input = (id: string, label: Label) =>
  `<label>${MDAC_FIELD_LABELS[label].en}<input id="${id}" name="${id}"></label>`

const select = (id: string, label: Label, options: Options = []) =>
  `<label>${MDAC_FIELD_LABELS[label].en}<select id="${id}" name="${id}">${optionsOf(options)}</select></label>`

function fields(): string {
  const countries: Options = COUNTRY_TABLE.map(({ code, nameEn }) => [code, nameEn])
  const stays: Options = MDAC_ACCOMMODATION_OPTIONS.map(({ value, label }) => [
    mdacAccommodationCode(value),
    label.split(' · ')[0]!,
  ])
  return [
    '<h2>Personal Information</h2>',
    input('name', 'name'),
    input('passNo', 'passportNo'),
    input('dob', 'dob'),
    select('nationality', 'nationality', countries),
    select('pob', 'placeOfBirth', countries),
    select('sex', 'sex', numbered('MALE', 'FEMALE')),
    input('passExpDte', 'passportExpiry'),
    input('email', 'email'),
    input('confirmEmail', 'confirmEmail'),
    select('region', 'phoneCode'),
    input('mobile', 'mobile'),
    '<h2>Traveling Information</h2>',
    input('arrDt', 'arrivalDate'),
    input('depDt', 'departureDate'),
    input('vesselNm', 'flightNo'),
    select('trvlMode', 'travelMode', numbered('AIR', 'LAND', 'SEA')),
    select('embark', 'lastPort', countries),
    select('accommodationStay', 'accommodation', stays),
    input('accommodationAddress1', 'address'),
    input('accommodationAddress2', 'address'),
    select('accommodationState', 'state', byCode(MDAC_STATE_CODES)),
    select('accommodationCity', 'city'),
    input('accommodationPostcode', 'postcode'),
  ].join('\n')
}

const routes: Routes = app => {
  app.get('/mdac/main', openToAnyone, async (_request, reply) => {
    const page = await readPage('arrival-card/practice-form.html')
    return reply.type('text/html; charset=utf-8').send(page.replace('<!-- fields -->', fields))
  })

  /** The cities of a state, else the phone regions. */
  app.get('/mdac/register', openToAnyone, async ({ query }, reply) => {
    const { state } = readInput(query, { state: optional(matching(/^\d{2}$/)) })
    const options: Options = state
      ? citiesOf(state)
      : DIAL_CODE_TABLE.map(({ code, nameEn }) => [code, `(+${code}) ${nameEn}`])
    return reply.type('text/html; charset=utf-8').send(optionsOf(options))
  })
}

export default routes
