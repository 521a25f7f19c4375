/** The codes by which the official site knows states, cities and kinds of accommodation. */

// prettier-ignore
export const MDAC_STATE_CODES: Readonly<Record<string, string>> = {
  JOHOR: '01', KEDAH: '02', KELANTAN: '03', MELAKA: '04', 'NEGERI SEMBILAN': '05', PAHANG: '06', 'PULAU PINANG': '07',
  PERAK: '08', PERLIS: '09', SELANGOR: '10', TERENGGANU: '11', SABAH: '12', SARAWAK: '13', 'WP KUALA LUMPUR': '14',
  'WP LABUAN': '15', 'WP PUTRAJAYA': '16',
}

/** By state code. The order within a state decides a loose match. */
// prettier-ignore
export const MDAC_CITY_CODES: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  '14': { 'KUALA LUMPUR': '1401', CHERAS: '1402', 'BATU CAVES': '1403' },
  '10': {
    AMPANG: '1001', 'PETALING JAYA': '1024', PUCHONG: '1025', 'SHAH ALAM': '1038', 'SUBANG JAYA': '1039',
    CHERAS: '1092', CYBERJAYA: '1052', PUTRAJAYA: '1051',
  },
  '07': { GEORGETOWN: '0708', 'BAYAN LEPAS': '0704', 'BUKIT MERTAJAM': '0705' },
  '01': { 'JOHOR BAHRU': '0118' },
  '08': { IPOH: '0801' },
  '12': { 'KOTA KINABALU': '1201' },
  '13': { KUCHING: '1301' },
  '16': { PUTRAJAYA: '1601' },
}

/** Kuala Lumpur's for a name that is unknown. */
export function mdacStateCode(state: string): string {
  return MDAC_STATE_CODES[state.trim().toUpperCase()] ?? '14'
}

export function mdacCityCode(stateCode: string | number, city: string): string {
  const cities = MDAC_CITY_CODES[String(stateCode).padStart(2, '0')]
  const wanted = city.trim().toUpperCase()
  if (!cities || !wanted) return ''
  const similar = Object.entries(cities).find(([name]) => name.includes(wanted) || wanted.includes(name))
  return cities[wanted] ?? similar?.[1] ?? ''
}

export function mdacAccommodationCode(accommodation: string): string {
  return { RESIDENCE: '02', OTHERS: '99' }[accommodation.trim().toUpperCase()] ?? '01'
}
