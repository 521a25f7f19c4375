/** State, city and postcode for two address lines: from the server, else from what the phone can read in them. */
import { buildApiUrl } from '@/api/base-url'
import { isSuccess } from '@/api/request'
import { toRecord, toText } from '@/base/fields'
import {
  MDAC_ADDRESS_UNRECOGNIZED_NOTICE,
  MDAC_DEFAULT_CITY,
  MDAC_DEFAULT_POSTCODE,
  MDAC_DEFAULT_STATE,
  parseMalaysiaAddress,
} from '@/model/arrival-card/address'
import type { AddressLookup } from '@/model/arrival-card/answers'
import { sendRequest } from '@/phone/network/http'
import type { FormChanges } from './input-rules'

const LOOKUP_TIMEOUT_MS = 20_000

interface AddressFinding {
  changes: FormChanges
  /** Where the values come from. */
  hint?: string
  /** Warns that the values are only a guess. */
  notice?: string
}

export function lookUpAddress(address1: string, address2: string): Promise<AddressFinding> {
  return askServer(address1, address2).catch(() => readLocally(address1, address2))
}

async function askServer(address1: string, address2: string): Promise<AddressFinding> {
  const query = new URLSearchParams({ address1, address2, state: '', city: '' })
  const answer = await sendRequest({ url: buildApiUrl(`/mdac/postcode-lookup?${query}`), timeout: LOOKUP_TIMEOUT_MS })
  const body = toRecord(answer.data)
  if (!isSuccess(answer.statusCode) || body.ok !== true || !body.data) throw new Error(`HTTP ${answer.statusCode}`)

  const data: Partial<Record<keyof AddressLookup, unknown>> = toRecord(body.data)
  const changes: FormChanges = {}
  for (const field of ['state', 'city', 'postcode'] as const)
    if (toText(data[field])) changes[field] = toText(data[field])
  if (data.unrecognized) return { changes, notice: toText(data.message) || MDAC_ADDRESS_UNRECOGNIZED_NOTICE }
  return { changes, hint: addressHintText(toText(data.source), toText(data.matchedLocation)) }
}

function addressHintText(source: string, matchedLocation: string): string {
  if (source === 'extracted') return '已从地址识别州属、城市、邮编'
  if (source === 'extracted_postcode') return '已从邮编识别，请核对州属与城市'
  if (source !== 'pos_match') return ''
  return matchedLocation ? `Pos Malaysia 匹配：${matchedLocation}` : '已通过 Pos Malaysia 匹配地址信息'
}

function readLocally(address1: string, address2: string): AddressFinding {
  const { postcode, state, city } = parseMalaysiaAddress(address1, address2)
  if (!postcode) {
    const changes = { postcode: MDAC_DEFAULT_POSTCODE, state: MDAC_DEFAULT_STATE, city: MDAC_DEFAULT_CITY }
    return { changes, notice: MDAC_ADDRESS_UNRECOGNIZED_NOTICE }
  }
  return {
    changes: { postcode, state: state ?? MDAC_DEFAULT_STATE, city: city ?? MDAC_DEFAULT_CITY },
    hint: '已从地址中的邮编识别（请核对州属与城市）',
  }
}
