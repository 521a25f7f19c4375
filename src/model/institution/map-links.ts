import type { InstitutionRecord } from './institution'
import { formatRegionDisplay } from './options'

/** Of the map apps that an address can be opened in, by the index that the phone remembers as its choice. */
const SEARCH_PAGES = [
  'https://www.google.com/maps/search/?api=1&query=',
  'https://www.amap.com/search?query=',
  'https://map.baidu.com/search?query=',
  'https://map.qq.com/m?q=',
] as const

/** The address of a school with its city, which many leave out: "8 Jalan Kelawai, Penang". */
export function mapAddressOf({ address = '', region = '' }: Pick<InstitutionRecord, 'address' | 'region'>): string {
  // "Mont Kiara, Kuala Lumpur"
  const city = formatRegionDisplay(region, 'en').split(',').at(-1)!.trim()
  const isNamed = [city, region].some(name => address.toLowerCase().includes(name.toLowerCase()))
  return address && !isNamed ? `${address}, ${city}` : address || region
}

/** The search page of a map app for an address; an unknown index means Google Maps. */
export function buildMapSearchUrl(index: number, address: string): string {
  // Half an emoji, left by a text cut short, can't be encoded.
  return (SEARCH_PAGES[index] ?? SEARCH_PAGES[0]) + encodeURIComponent(address.replace(/\p{Surrogate}/gu, ''))
}
