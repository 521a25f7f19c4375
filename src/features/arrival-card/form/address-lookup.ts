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
} from '@/model/arrival-card/address'
import type { AddressLookup } from '@/model/arrival-card/answers'
import { lookUpPostcode, type PostcodeQuery } from '@/model/arrival-card/calls'
import type { MessagePair } from '@/locale/family'
import { sendRequest } from '@/phone/network/http'

const LOOKUP_TIMEOUT_MS = 20_000

export interface AddressFinding {
  place: MdacPlace
  /** Where the values come from. */
  hint?: MessagePair
  /** Nothing in the address has told them. */
  isGuess?: boolean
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

function addressHintText(source: string, matchedLocation: string): MessagePair | undefined {
  if (source === 'extracted') {
    return ['已从地址识别州属、城市、邮编', 'State, city and postcode were read from the address']
  }
  if (source === 'extracted_postcode') {
    return ['已从邮编识别，请核对州属与城市', 'Found by the postcode. Please check state and city']
  }
  if (source !== 'pos_match') return undefined
  return matchedLocation
    ? [`Pos Malaysia 匹配：${matchedLocation}`, `Matched by Pos Malaysia: ${matchedLocation}`]
    : ['已通过 Pos Malaysia 匹配地址信息', 'Matched by Pos Malaysia']
}

function readLocally(address1: string, address2: string): AddressFinding {
  const { postcode, state, city } = parseMalaysiaAddress(address1, address2)
  const defaults = { state: MDAC_DEFAULT_STATE, city: MDAC_DEFAULT_CITY, postcode: MDAC_DEFAULT_POSTCODE }
  if (!postcode) return { place: defaults, isGuess: true }
  const isInKualaLumpur = postcode >= '50000' && postcode < '61000'
  const place = state && city ? { state, city } : isInKualaLumpur ? defaults : {}
  return {
    place: { ...place, postcode },
    hint: [
      '已从地址中的邮编识别（请核对州属与城市）',
      'Read from the postcode in the address (please check state and city)',
    ],
  }
}
