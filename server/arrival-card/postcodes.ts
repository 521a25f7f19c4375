/** Where an address lies, as far as two small tables tell: the states' postcodes, and places where families stay. */
import {
  MDAC_ADDRESS_UNRECOGNIZED_NOTICE,
  MDAC_DEFAULT_CITY,
  MDAC_DEFAULT_POSTCODE,
  MDAC_DEFAULT_STATE,
  parseMalaysiaAddress,
} from '@/model/arrival-card/address'
import type { AddressLookup } from '@/model/arrival-card/answers'

const KL = MDAC_DEFAULT_STATE

/** The first range that holds a postcode counts. The city is the largest one of the range. */
// prettier-ignore
const POSTCODE_RANGES: readonly (readonly [from: number, to: number, state: string, city: string])[] = [
  [1000, 2999, 'PERLIS', 'KANGAR'], [7000, 7199, 'KEDAH', 'LANGKAWI'], [5000, 9999, 'KEDAH', 'ALOR SETAR'],
  [11900, 11999, 'PULAU PINANG', 'BAYAN LEPAS'], [14000, 14099, 'PULAU PINANG', 'BUKIT MERTAJAM'],
  [10000, 14999, 'PULAU PINANG', 'GEORGETOWN'], [15000, 18999, 'KELANTAN', 'KOTA BHARU'],
  [20000, 24999, 'TERENGGANU', 'KUALA TERENGGANU'], [25000, 28999, 'PAHANG', 'KUANTAN'], [30000, 36999, 'PERAK', 'IPOH'],
  [39000, 39999, 'PAHANG', 'TANAH RATA'], [43200, 43299, 'SELANGOR', 'CHERAS'], [46000, 46999, 'SELANGOR', 'PETALING JAYA'],
  [47100, 47199, 'SELANGOR', 'PUCHONG'], [47500, 47699, 'SELANGOR', 'SUBANG JAYA'], [47300, 47899, 'SELANGOR', 'PETALING JAYA'],
  [40000, 48999, 'SELANGOR', 'SHAH ALAM'], [50000, 60999, KL, 'KUALA LUMPUR'], [62000, 62999, 'WP PUTRAJAYA', 'PUTRAJAYA'],
  [63000, 63999, 'SELANGOR', 'CYBERJAYA'], [64000, 64999, 'SELANGOR', 'SEPANG'], [68000, 68199, 'SELANGOR', 'AMPANG'],
  [69000, 69099, 'PAHANG', 'GENTING HIGHLANDS'], [70000, 73999, 'NEGERI SEMBILAN', 'SEREMBAN'],
  [75000, 78999, 'MELAKA', 'MELAKA'], [79000, 86999, 'JOHOR', 'JOHOR BAHRU'], [87000, 87999, 'WP LABUAN', 'LABUAN'],
  [88000, 91999, 'SABAH', 'KOTA KINABALU'], [93000, 98859, 'SARAWAK', 'KUCHING'],
]

/** With a postcode of each. Quarters stand before their cities, and both before names that streets also bear. */
// prettier-ignore
const PLACES: Readonly<Record<string, string>> = {
  'MONT KIARA': '50480', KLCC: '50088', 'BUKIT BINTANG': '55100', BANGSAR: '59100', 'DESA PARKCITY': '52200',
  'BUKIT JALIL': '57000', KEPONG: '52100', SETAPAK: '53000', 'WANGSA MAJU': '53300', 'JALAN AMPANG': '50450',
  'BANDAR SUNWAY': '47500', 'SUBANG JAYA': '47500', 'PETALING JAYA': '46000', 'SHAH ALAM': '40000', CYBERJAYA: '63000',
  PUTRAJAYA: '62000', 'BAYAN LEPAS': '11900', GEORGETOWN: '10000', 'GEORGE TOWN': '10000', 'ISKANDAR PUTERI': '79100',
  'JOHOR BAHRU': '80000', 'KOTA KINABALU': '88000', 'KUALA LUMPUR': '50000', PUCHONG: '47100', CHERAS: '56000',
  AMPANG: '68000', PENANG: '10000', LANGKAWI: '07000', MELAKA: '75000', IPOH: '30000', KUCHING: '93000',
}

function placeOf(postcode: string | null | undefined) {
  const [, , state, city] =
    POSTCODE_RANGES.find(([from, to]) => from <= Number(postcode) && Number(postcode) <= to) ?? []
  return postcode && state && city ? { postcode, state, city } : null
}

export function lookUpAddress(address1: string, address2: string): AddressLookup {
  const { postcode, raw } = parseMalaysiaAddress(address1, address2)
  const words = ` ${raw.toUpperCase().replace(/[^A-Z\d]+/g, ' ')} `
  const mentions = (name: string) => words.includes(` ${name} `)

  const byPostcode = placeOf(postcode)
  if (byPostcode) return { ...byPostcode, source: mentions(byPostcode.city) ? 'extracted' : 'extracted_postcode' }

  const matchedLocation = postcode ? undefined : Object.keys(PLACES).find(mentions)
  if (matchedLocation) return { ...placeOf(PLACES[matchedLocation]), source: 'pos_match', matchedLocation }

  return {
    state: MDAC_DEFAULT_STATE,
    city: MDAC_DEFAULT_CITY,
    postcode: postcode ?? MDAC_DEFAULT_POSTCODE,
    unrecognized: true,
    message: MDAC_ADDRESS_UNRECOGNIZED_NOTICE[0],
  }
}
