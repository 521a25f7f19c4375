/** Where an address lies: what the phone can tell by itself, and what may follow from it in a form. */
import type { MessagePair } from '@/locale/family'
import type { MdacForm } from './form'

export const MDAC_DEFAULT_STATE = 'WP KUALA LUMPUR'
export const MDAC_DEFAULT_CITY = 'KUALA LUMPUR'
export const MDAC_DEFAULT_POSTCODE = '50000'
export const MDAC_ADDRESS_UNRECOGNIZED_NOTICE: MessagePair = [
  '当前地址暂时不能识别，已自动为用户填写，请核对后提交。',
  'We cannot tell where this address is and have filled in Kuala Lumpur. Please check it before you submit.',
]

interface ParsedAddress {
  postcode: string | null
  city: string | null
  state: string | null
  raw: string
}

export function parseMalaysiaAddress(address1: string, address2 = ''): ParsedAddress {
  const raw = [address1, address2].filter(Boolean).join(' ').trim()
  const postcode = raw.match(/\b\d{5}\b/g)?.find(digits => Number(digits) >= 1000 && Number(digits) <= 98859) ?? null
  if (/吉隆坡|kuala\s*lumpur|sultan\s*ismail|jalan\s*sultan/i.test(raw)) {
    return { postcode, city: MDAC_DEFAULT_CITY, state: MDAC_DEFAULT_STATE, raw }
  }
  if (/petaling|puchong|subang/i.test(raw)) return { postcode, city: 'PETALING JAYA', state: 'SELANGOR', raw }
  return { postcode, city: null, state: null, raw }
}

export const MDAC_PLACE_FIELDS = ['state', 'city', 'postcode'] as const

export type MdacPlaceField = (typeof MDAC_PLACE_FIELDS)[number]
export type MdacPlace = Partial<Pick<MdacForm, MdacPlaceField>>

/** Without regard to capitals, commas and the like. */
export const inPlainWords = (line: string) =>
  line
    .toUpperCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()

/** Typed on, shortened or corrected, it is the same one. Another address has at most its town in common with it. */
export function isSameAddress(earlierLine: string, line: string): boolean {
  const earlier = inPlainWords(earlierLine)
  const address = inPlainWords(line)
  if (earlier.includes(address) || address.includes(earlier)) return true
  let start = 0
  while (earlier[start] === address[start]) start++
  let end = 0
  while (end < Math.min(earlier.length, address.length) - start && earlier.at(-1 - end) === address.at(-1 - end)) end++
  return start + end >= earlier.length * 0.75
}

export interface PlaceFound {
  place: MdacPlace
  /** Nothing in the address has told it. */
  isGuess?: boolean
}

/** What a look-up may write: nothing that a person has set, and a guess only where nothing speaks against it. */
export function placeToFill(
  form: MdacForm,
  { place, isGuess }: PlaceFound,
  byHand: Pick<ReadonlySet<MdacPlaceField>, 'has'>,
): MdacPlace {
  const fits = (field: MdacPlaceField) => !form[field] || !place[field] || form[field] === place[field]
  if (isGuess ? !MDAC_PLACE_FIELDS.every(fits) : byHand.has('state') && !fits('state')) return {}
  return Object.fromEntries(
    MDAC_PLACE_FIELDS.filter(field => place[field] && !byHand.has(field)).map(field => [field, place[field]]),
  )
}
