/** State, city and postcode for two address lines: from the server, else from what the phone can read in them. */
import { buildApiUrl } from '@/api/base-url'
import { isSuccess } from '@/api/request'
import { toRecord, toText } from '@/base/fields'
import {
  MDAC_DEFAULT_CITY,
  MDAC_DEFAULT_POSTCODE,
  MDAC_DEFAULT_STATE,
  MDAC_PLACE_FIELDS,
  parseMalaysiaAddress,
  type MdacPlace,
  type PlaceFound,
} from '@/model/arrival-card/address'
import type { AddressLookup } from '@/model/arrival-card/answers'
import { lookUpPostcode, type PostcodeQuery } from '@/model/arrival-card/calls'
import { t } from '@/locale/lookup'
import { sendRequest } from '@/phone/network/http'

const LOOKUP_TIMEOUT_MS = 20_000

interface AddressFinding extends PlaceFound {
  /** Where the values come from, in the language of the moment. */
  hint?: () => string
}

export async function lookUpAddress(address1: string, address2: string): Promise<AddressFinding> {
  if (!address1 && !address2) return { place: {} }
  return askServer(address1, address2).catch(() => readLocally(address1, address2))
}

async function askServer(address1: string, address2: string): Promise<AddressFinding> {
  const fields = { address1, address2, state: '', city: '' } satisfies PostcodeQuery
  const url = buildApiUrl(`${lookUpPostcode.path}?${new URLSearchParams(fields)}`)
  const answer = await sendRequest({ url, timeout: LOOKUP_TIMEOUT_MS })
  const body = toRecord(answer.data)
  if (!isSuccess(answer.statusCode) || body.ok !== true || !body.data) throw new Error(`HTTP ${answer.statusCode}`)

  const data: Partial<Record<keyof AddressLookup, unknown>> = toRecord(body.data)
  const place: MdacPlace = {}
  for (const field of MDAC_PLACE_FIELDS) if (toText(data[field])) place[field] = toText(data[field])
  if (data.unrecognized) return { place, isGuess: true }
  return { place, hint: addressHintText(toText(data.source), toText(data.matchedLocation)) }
}

function addressHintText(source: string, matchedLocation: string): (() => string) | undefined {
  if (source === 'extracted') return () => t('arrivalForm.placeReadFromAddress')
  if (source === 'extracted_postcode') return () => t('arrivalForm.placeFoundByPostcode')
  if (source !== 'pos_match') return undefined
  return matchedLocation
    ? () => t('arrivalForm.placeMatchedByPostAs', { place: matchedLocation })
    : () => t('arrivalForm.placeMatchedByPost')
}

function readLocally(address1: string, address2: string): AddressFinding {
  const { postcode, state, city } = parseMalaysiaAddress(address1, address2)
  const defaults = { state: MDAC_DEFAULT_STATE, city: MDAC_DEFAULT_CITY, postcode: MDAC_DEFAULT_POSTCODE }
  if (!postcode) return { place: defaults, isGuess: true }
  const isInKualaLumpur = postcode >= '50000' && postcode < '61000'
  const place = state && city ? { state, city } : isInKualaLumpur ? defaults : {}
  return {
    place: { ...place, postcode },
    hint: () => t('arrivalForm.placeReadFromPostcode'),
  }
}
