/** Hotels and serviced apartments that fill the accommodation step with one tap. */
import type { MdacForm } from './form'

export interface PresetHotel extends Pick<MdacForm, 'accommodation' | 'address1' | 'postcode' | 'state' | 'city'> {
  id: string
  region: string
  nameZh: string
  nameEn: string
}

export const MDAC_HOTEL_REGIONS = [{ value: 'kl', labelZh: '吉隆坡', labelEn: 'Kuala Lumpur' }] as const

// prettier-ignore
const IN_KUALA_LUMPUR: readonly [id: string, nameEn: string, nameZh: string, address1: string, postcode: string][] = [
  ['mandarin-oriental-kl', 'Mandarin Oriental, Kuala Lumpur', '吉隆坡文华东方酒店', 'MANDARIN ORIENTAL KUALA LUMPUR CITY CENTRE', '50088'],
  ['parkroyal-collection-kl', 'Parkroyal Collection Kuala Lumpur', '吉隆坡柏悦酒店（原Traders）', 'PARKROYAL COLLECTION KUALA LUMPUR CITY CENTRE', '50088'],
  ['grand-hyatt-kl', 'Grand Hyatt Kuala Lumpur', '吉隆坡君悦酒店', '12 JALAN PINANG KUALA LUMPUR', '50450'],
  ['impiana-klcc', 'Impiana KLCC Hotel', '吉隆坡英比安娜KLCC酒店', '13 JALAN PINANG KUALA LUMPUR', '50450'],
  ['four-seasons-kl', 'Four Seasons Hotel Kuala Lumpur', '吉隆坡四季酒店', '145 JALAN AMPANG KUALA LUMPUR', '50450'],
  ['w-kuala-lumpur', 'W Kuala Lumpur', '吉隆坡W酒店', '121 JALAN AMPANG KUALA LUMPUR', '50450'],
  ['hotel-maya-kl', 'Hotel Maya Kuala Lumpur', '吉隆坡玛雅酒店', '138 JALAN AMPANG KUALA LUMPUR', '50450'],
  ['banyan-tree-kl', 'Banyan Tree Kuala Lumpur', '吉隆坡悦榕庄', '2 JALAN CONLAY KUALA LUMPUR', '50450'],
  ['pullman-klcc', 'Pullman Kuala Lumpur City Centre', '吉隆坡城中城铂尔曼酒店', 'JALAN CONLAY KUALA LUMPUR CITY CENTRE', '50450'],
  ['element-kl', 'Element Kuala Lumpur', '吉隆坡源宿酒店', '1 JALAN KIA PENG KUALA LUMPUR', '50450'],
  ['ruma-hotel-kl', 'The RuMa Hotel and Residences', '吉隆坡The RuMa酒店', '7 JALAN KIA PENG KUALA LUMPUR', '50450'],
  ['shangri-la-kl', 'Shangri-La Hotel, Kuala Lumpur', '吉隆坡香格里拉酒店', '11 JALAN SULTAN ISMAIL KUALA LUMPUR', '50250'],
  ['renaissance-kl', 'Renaissance Kuala Lumpur Hotel', '吉隆坡万丽酒店', 'CORNER JALAN SULTAN ISMAIL AND JALAN AMPANG', '50450'],
  ['corus-hotel-kl', 'Corus Hotel Kuala Lumpur', '吉隆坡格鲁斯酒店', 'JALAN AMPANG KUALA LUMPUR', '50450'],
  ['hotel-istana-kl', 'Hotel Istana Kuala Lumpur City Centre', '吉隆坡皇宫酒店', '73 JALAN RAJA CHULAN KUALA LUMPUR', '50200'],
  ['doubletree-hilton-kl', 'DoubleTree by Hilton Kuala Lumpur', '吉隆坡希尔顿逸林酒店', 'THE INTERMARK 348 JALAN TUN RAZAK', '50400'],
  ['ascott-kl', 'Ascott Kuala Lumpur', '吉隆坡雅诗阁服务公寓', '9 JALAN PINANG KUALA LUMPUR', '50450'],
  ['fraser-place-kl', 'Fraser Place Kuala Lumpur', '吉隆坡辉盛国际公寓', '10 JALAN PERAK KUALA LUMPUR', '50450'],
  ['fraser-residence-kl', 'Fraser Residence Kuala Lumpur', '吉隆坡辉盛坊国际公寓', '38 JALAN PERAK KUALA LUMPUR', '50450'],
  ['somerset-ampang-kl', 'Somerset Ampang Kuala Lumpur', '吉隆坡安邦盛捷服务公寓', '287 JALAN AMPANG KUALA LUMPUR', '50450'],
  ['oakwood-kl', 'Oakwood Hotel & Residence Kuala Lumpur', '吉隆坡奥克伍德酒店公寓', '2 JALAN AMPANG HILIR KUALA LUMPUR', '55000'],
  ['lanson-place-kl', 'Lanson Place Bukit Ceylon Serviced Residences', '吉隆坡兰生系精品服务公寓', '5 LORONG CEYLON KUALA LUMPUR', '50200'],
  ['the-face-suites-kl', 'The Face Suites Kuala Lumpur', '吉隆坡The Face尊尚公寓', '20 JALAN SULTAN ISMAIL KUALA LUMPUR', '50250'],
  ['quill-residence-kl', 'Quill Residence Kuala Lumpur', '吉隆坡奎尔服务公寓', 'JALAN SULTAN ISMAIL KUALA LUMPUR', '50250'],
  ['parkview-kia-peng-kl', 'Parkview Serviced Apartment KLCC', '吉隆坡Parkview服务公寓', '5 JALAN KIA PENG KUALA LUMPUR', '50450'],
  ['vortex-klcc-kl', 'Vortex Suites KLCC Kuala Lumpur', '吉隆坡Vortex KLCC公寓', '901 JALAN SULTAN ISMAIL KUALA LUMPUR', '50250'],
  ['setia-sky-kl', 'Setia Sky Residences Kuala Lumpur', '吉隆坡Setia Sky天际公寓', 'JALAN TUN RAZAK KUALA LUMPUR', '50400'],
  ['dorsett-residences-kl', 'Dorsett Residences Bukit Bintang', '吉隆坡帝盛服务公寓', '168 JALAN IMBI KUALA LUMPUR', '55100'],
]

const MDAC_PRESET_HOTELS = IN_KUALA_LUMPUR.map(([id, nameEn, nameZh, address1, postcode]): PresetHotel => ({
  id,
  nameEn,
  nameZh,
  address1,
  postcode,
  region: 'kl',
  accommodation: 'HOTEL',
  state: 'WP KUALA LUMPUR',
  city: 'KUALA LUMPUR',
}))

export function presetHotelsForRegion(region = ''): PresetHotel[] {
  return MDAC_PRESET_HOTELS.filter(hotel => hotel.region === (region || 'kl'))
}
