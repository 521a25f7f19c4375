/** The choices and the wording of the official form. A `value` is what the form stores. */
import { WEBMAIL_DOMAIN_SETTINGS } from '@/base/settings'

export interface MdacOption {
  value: string
  /** The official wording, " · ", and its translations. */
  label: string
}

export const MDAC_SEX_OPTIONS: readonly MdacOption[] = [
  { value: 'MALE', label: 'MALE · 男 / Male' },
  { value: 'FEMALE', label: 'FEMALE · 女 / Female' },
]

export const MDAC_TRAVEL_MODE_OPTIONS: readonly MdacOption[] = [
  { value: 'AIR', label: 'AIR · 航空 / Air' },
  { value: 'LAND', label: 'LAND · 陆路 / Land' },
  { value: 'SEA', label: 'SEA · 水路 / Sea' },
]

export const MDAC_ACCOMMODATION_OPTIONS: readonly MdacOption[] = [
  { value: 'HOTEL', label: 'HOTEL / MOTEL / REST HOUSE · 酒店/汽车旅馆 / Hotel / Motel / Rest House' },
  { value: 'RESIDENCE', label: 'RESIDENCE OF FRIENDS / RELATIVES · 亲友住所 / Residence of Friends / Relatives' },
  { value: 'OTHERS', label: 'OTHERS · 其他 / Others' },
]

function placeOptions(chineseNames: Readonly<Record<string, string>>): readonly MdacOption[] {
  return Object.entries(chineseNames).map(([value, nameZh]) => ({ value, label: `${value} · ${nameZh}` }))
}

// prettier-ignore
export const MDAC_STATE_OPTIONS = placeOptions({
  JOHOR: '柔佛', KEDAH: '吉打', KELANTAN: '吉兰丹', MELAKA: '马六甲',
  'NEGERI SEMBILAN': '森美兰', PAHANG: '彭亨', 'PULAU PINANG': '槟城', PERAK: '霹雳',
  PERLIS: '玻璃市', SELANGOR: '雪兰莪', TERENGGANU: '登嘉楼', SABAH: '沙巴',
  SARAWAK: '砂拉越', 'WP KUALA LUMPUR': '吉隆坡直辖区', 'WP LABUAN': '纳闽直辖区', 'WP PUTRAJAYA': '布城直辖区',
})

/** The cities of all states together. An address lookup may bring others. */
// prettier-ignore
export const MDAC_CITY_OPTIONS = placeOptions({
  'KUALA LUMPUR': '吉隆坡', CHERAS: '蕉赖', KEPONG: '甲洞', SETAPAK: '文良港',
  'WANGSA MAJU': '旺沙玛珠', BANGSAR: '孟沙', AMPANG: '安邦', 'PETALING JAYA': '八打灵',
  'SUBANG JAYA': '梳邦再也', 'SHAH ALAM': '莎阿南', PUTRAJAYA: '布城', GEORGETOWN: '乔治市',
  'JOHOR BAHRU': '新山', IPOH: '怡保', 'KOTA KINABALU': '亚庇', KUCHING: '古晋',
})

export const MDAC_FIELD_LABELS = {
  name: { en: 'Name', zh: '姓名' },
  passportNo: { en: 'Passport No.', zh: '护照号码' },
  nationality: { en: 'Nationality / Citizenship', zh: '国籍' },
  dob: { en: 'Date of Birth', zh: '出生日期' },
  placeOfBirth: { en: 'Place of Birth', zh: '出生地' },
  sex: { en: 'Sex', zh: '性别' },
  passportExpiry: { en: 'Date of Passport Expiry', zh: '护照有效期' },
  email: { en: 'Email Address', zh: '电子邮箱' },
  confirmEmail: { en: 'Confirm Email Address', zh: '确认邮箱' },
  phoneCode: { en: 'Country / Region Code', zh: '国家/地区区号' },
  mobile: { en: 'Mobile No.', zh: '手机号码' },
  arrivalDate: { en: 'Date of Arrival', zh: '抵达日期' },
  travelMode: { en: 'Mode of Travel', zh: '入境方式' },
  departureDate: { en: 'Date of Departure', zh: '离境日期' },
  lastPort: { en: 'Last Port of Embarkation before Malaysia', zh: '抵达马来西亚前的最后出发港口' },
  flightNo: { en: 'Flight / Vessel / Transportation No.', zh: '航班/船次/车次' },
  accommodation: { en: 'Accommodation of Stay', zh: '住宿类型' },
  address: { en: 'Address (In Malaysia)', zh: '马来西亚地址' },
  state: { en: 'State', zh: '州属' },
  city: { en: 'City', zh: '城市' },
  postcode: { en: 'Postcode', zh: '邮编' },
} as const

export const MDAC_SECTION_LABELS = { travel: { en: 'Traveling Information', zh: '行程信息' } } as const

export const MDAC_NOTICE_LABELS = {
  tripWithin3Days: {
    en: 'Please note that your trip must be within 3 days (including the date of submission)',
    zh: '请注意：行程须在提交日（含）起 3 天内',
  },
  alphanumericOnly: { en: 'Please key-in alphanumeric only', zh: '地址请仅输入字母和数字' },
} as const

export const MDAC_EMAIL_SUFFIX_OPTIONS = [
  `@${WEBMAIL_DOMAIN_SETTINGS.mainland}`,
  `@${WEBMAIL_DOMAIN_SETTINGS.international}`,
] as const
