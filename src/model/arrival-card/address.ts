/** What the phone can tell from an address by itself, when the server's lookup fails. */

export const MDAC_DEFAULT_STATE = 'WP KUALA LUMPUR'
export const MDAC_DEFAULT_CITY = 'KUALA LUMPUR'
export const MDAC_DEFAULT_POSTCODE = '50000'
export const MDAC_ADDRESS_UNRECOGNIZED_NOTICE = '当前地址暂时不能识别，已自动为用户填写，请核对后提交。'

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
