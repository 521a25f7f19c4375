const DIAL_CODES: Readonly<Record<string, string>> = {
  CN: '86',
  MY: '60',
  SG: '65',
  KR: '82',
  JP: '81',
  TH: '66',
  ID: '62',
}

export const phoneCountries = Object.keys(DIAL_CODES)

/** The form in which accounts keep their number: plain digits for mainland China, else "+60123456789". */
export function accountPhoneOf(country: string, localNumber: string): string {
  const digits = localNumber.replace(/\D/g, '')
  if (country === 'CN') return digits
  return `+${DIAL_CODES[country]}${country === 'SG' ? digits : digits.replace(/^0+/, '')}`
}
