/** What stands above and inside the fields of the form. */
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { MDAC_FIELD_LABELS } from '@/model/arrival-card/form-options'

const FIELD_TEXTS = {
  mobile: { caption: ['手机号', 'Mobile'], placeholder: ['请输入手机号', 'Enter mobile number'] },
  email: { caption: ['邮箱', 'Email'], placeholder: ['请输入邮箱账号', 'Enter email account'] },
  name: { caption: ['姓名', 'Name'], placeholder: ['请输入护照姓名', 'Enter passport name'] },
  passportNo: {
    caption: ['护照号码', 'Passport No.'],
    placeholder: ['字母+8数字 或 两字母+7数字（共9位）', '1 letter+8 digits or 2 letters+7 digits (9 total)'],
  },
  nationality: { caption: ['国籍', 'Nationality'], placeholder: ['请选择国籍', 'Select nationality'] },
  dob: { caption: ['出生日期', 'Date of Birth'], placeholder: ['请选择出生日期', 'Select date of birth'] },
  placeOfBirth: { caption: ['出生地', 'Place of Birth'], placeholder: ['请选择出生地', 'Select place of birth'] },
  sex: { caption: ['性别', 'Sex'], placeholder: ['请选择性别', 'Select sex'] },
  passportExpiry: {
    caption: ['护照有效期', 'Passport Expiry'],
    placeholder: ['请选择护照有效期', 'Select passport expiry'],
  },
  arrivalDate: { caption: ['抵达日期', 'Arrival Date'], placeholder: ['请选择抵达日期', 'Select arrival date'] },
  travelMode: { caption: ['入境方式', 'Mode of Travel'], placeholder: ['请选择入境方式', 'Select mode of travel'] },
  departureDate: { caption: ['离境日期', 'Departure Date'], placeholder: ['请选择离境日期', 'Select departure date'] },
  lastPort: {
    caption: ['抵达马来西亚前的最后出发港口', 'Last Port of Embarkation before Malaysia'],
    placeholder: ['请选择抵达马来西亚前的最后出发港口', 'Select last port of embarkation before Malaysia'],
  },
  flightNo: {
    caption: ['航班/船次/车次', 'Flight / Vessel No.'],
    placeholder: ['请输入航班/船次/车次', 'Enter flight / vessel / transport No.'],
  },
  accommodation: {
    caption: ['住宿类型', 'Accommodation'],
    placeholder: ['请选择住宿类型', 'Select accommodation type'],
  },
  address1: {
    caption: ['马来西亚地址', 'Address in Malaysia'],
    placeholder: ['请输入马来西亚地址', 'Enter address in Malaysia'],
  },
  state: { caption: ['州属', 'State'], placeholder: ['请选择州属', 'Select state'] },
  city: { caption: ['城市', 'City'], placeholder: ['请选择城市', 'Select city'] },
  postcode: { caption: ['邮编', 'Postcode'], placeholder: ['请输入邮编', 'Enter postcode'] },
} satisfies Record<string, { caption: MessagePair; placeholder: MessagePair }>

export type RequiredField = keyof typeof FIELD_TEXTS

export const cap = (field: RequiredField): string => localText(FIELD_TEXTS[field].caption)

export const ph = (field: RequiredField): string => localText(FIELD_TEXTS[field].placeholder)

/** As the official form words it, for the title of a picker. */
export function fieldLabel(field: keyof typeof MDAC_FIELD_LABELS): string {
  const { zh, en } = MDAC_FIELD_LABELS[field]
  return `${localText([zh, en])} :`
}

/** "MALE · 男 / Male" has an official part, and a name that depends on the language: a place has only a Chinese one. */
export function splitOptionLabel(label: string): { official: string; name: string } {
  const [official = '', names = ''] = label.split(' · ')
  const [zh = '', ...en] = names.split(' / ')
  return { official, name: localText([zh, en.join(' / ')]) }
}
