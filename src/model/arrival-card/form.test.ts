import { beforeEach, expect, test, vi } from 'vitest'
import { isSameAddress, parseMalaysiaAddress, placeToFill, type MdacPlace, type MdacPlaceField } from './address'
import {
  blankMdacForm,
  emptyMdacForm,
  formatMdacDate,
  hasMdacPersonalData,
  mdacArrivalRange,
  type MdacForm,
} from './form'
import { sanitizePassportInput, validateMdacForm, validateMdacMobile } from './form-checks'
import { mdacCityCode, mdacStateCode } from './official-codes'
import { canAddAnotherMdacProfile, profileSummary, readProfileStore } from './profiles'
import { mergeFlightOcrIntoForm, mergePassportOcrIntoForm } from './recognition-merge'
import { isStayOver, leaveLevel, stayItemForTrip, stayMarkFrom } from './stay'

const complete: MdacForm = {
  ...emptyMdacForm(),
  ...{ name: 'ZHANG SAN', sex: 'MALE', passportNo: 'e12345678', dob: '1990-01-02', passportExpiry: '2031-01-01' },
  ...{ email: 'a@b.cn', mobile: '138 0013 8000', arrivalDate: '2026-12-30', departureDate: '2026-12-30' },
  ...{ flightNo: 'MH389', address1: '9 JALAN PINANG', postcode: '50450', city: 'KUALA LUMPUR' },
}

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-30T12:00+08:00') }))

test.each<[Partial<MdacForm>, string | undefined]>([
  [{}, undefined],
  [{ name: ' ', dob: '' }, '请填写姓名（与护照一致）'],
  [{ passportNo: 'E1234567' }, '中国护照号须为 9 位：1 位字母+8 位数字，或 2 位字母+7 位数字'],
  [{ email: 'a@b', mobile: '' }, '邮箱格式不正确'],
  [{ city: '', departureDate: '2026-12-29' }, '请选择城市 / City'],
  [{ departureDate: '2026-12-29' }, '离境日期不能早于抵达日期'],
  [{ passportExpiry: '2026-03-01' }, '护照在抵达前已过期，请核对护照有效期'],
  [{ name: '李\u{2EBF0}' }, '请按护照上的拼音填写姓名'],
])('a form with %o is told "%s"', (change, complaint) => {
  expect(validateMdacForm({ ...complete, ...change })?.[0]).toBe(complaint)
})

test.each([
  ['86', '1380013800', '手机号需为 11 位数字（当前 10 位）'],
  ['86', '23800138000', '中国手机号需为 1 开头的 11 位数字'],
  ['60', '1123456789', undefined],
  ['62', '812345678901', undefined],
  ['62', '81234567', '手机号位数不足，请填写完整'],
  ['49', '1234567890123456', '手机号位数过多，请核对区号与号码'],
])('+%s %s is told "%s"', (phoneCode, mobile, complaint) => {
  expect(validateMdacMobile({ phoneCode, mobile })?.[0]).toBe(complaint)
})

test('typed values take the shapes of the official form', () => {
  expect(sanitizePassportInput('a-b c12')).toBe('ABC12')
  expect(['2026-03-05', '05/03/2026', ''].map(formatMdacDate)).toEqual(['05/03/2026', '05/03/2026', ''])
  expect(mdacArrivalRange().end).toBe('2027-01-02')
  expect(['selangor ', 'Kuala Lumpur'].map(mdacStateCode)).toEqual(['10', '14'])
  expect([mdacCityCode(10, 'jaya'), mdacCityCode(14, 'CHERAS BARU'), mdacCityCode(2, 'X')]).toEqual([
    '1024',
    '1402',
    '',
  ])
  expect(parseMalaysiaAddress('00999 Subang 99999 123456')).toMatchObject({ postcode: null, state: 'SELANGOR' })
  expect(parseMalaysiaAddress('Subang,', '12345 kualalumpur')).toMatchObject({
    postcode: '12345',
    city: 'KUALA LUMPUR',
  })
})

test('a list shows no whole passport or phone number', () => {
  expect(profileSummary(complete)).toBe('护照 E1****78 · +86 138****8000 · 抵达 2026-12-30')
  expect(profileSummary({ ...blankMdacForm(), arrivalDate: '2026-12-29' })).toBe('未填写')
  expect([emptyMdacForm(), blankMdacForm()].map(hasMdacPersonalData)).toEqual([true, false])
})

test('only a Chinese passport must look Chinese before the next traveler is added', () => {
  const storeOf = (nationality: string) =>
    readProfileStore({ profiles: [null, { id: 'a', form: { ...complete, nationality, passportNo: '123456789' } }] })
  expect(['USA', 'CHN'].map(code => canAddAnotherMdacProfile(storeOf(code)).ok)).toEqual([true, false])
})

test('a scanned passport suggests the usual trip of a Chinese traveler, and leaves one that was entered', () => {
  const foreign = mergePassportOcrIntoForm(complete, { name: 'ann lee', nationality: 'usa', placeOfBirth: 'OHIO' })
  expect(foreign).toMatchObject({ name: 'ANN LEE', nationality: 'USA', placeOfBirth: 'USA' })
  const passport = { nationality: 'CHN', raw: { 姓名: '张，三', 国籍: '中国' } }
  const chinese = mergePassportOcrIntoForm(blankMdacForm(), passport)
  expect(chinese).toMatchObject({ name: '张 三', nameZh: '张，三', placeOfBirth: 'CHN', travelMode: 'AIR' })
  const entered = {
    ...{ travelMode: 'LAND', lastPort: 'SGP', accommodation: 'RESIDENCE' },
    ...{ phoneCode: '60::MALAYSIA', mobile: '123456789', placeOfBirth: 'SGP' },
  }
  expect(mergePassportOcrIntoForm({ ...complete, ...entered }, passport)).toMatchObject(entered)
})

test.each([
  [
    { flightNos: [' mh 377 ', '', 'ak 6112'], travelMode: 'SEA' },
    { flightNo: 'MH377/AK6112', travelMode: 'AIR' },
  ],
  [{ arrivalDate: '2027-01-09', departureDate: '2027-01-01' }, { arrivalDate: '2027-01-09' }],
  [
    { arrivalDate: '2026-12-29', departureDate: '2027-01-06', travelMode: 'sea' },
    { departureDate: '2027-01-06', travelMode: 'SEA' },
  ],
])('a scanned ticket %o', (ticket, change) => {
  expect(mergeFlightOcrIntoForm(complete, ticket)).toEqual({ ...complete, ...change })
})

test.each<[Partial<MdacForm>, string, string | null]>([
  [{}, '2025-03-26', '2025-03-30 info'],
  [{}, '2025-03-30', '2025-03-30 warn'],
  [{}, '2025-03-31', '2025-03-30 danger'],
  [{ stayStatus: 'long_visa', longVisaExpiry: '2026-12-31' }, '2025-03-31', '2026-12-31 info'],
  [{ stayStatus: 'long_visa' }, '2025-03-31', '2025-03-30 danger'],
  [{ stayStatus: 'departed' }, '2025-03-31', null],
])('a stay from 1 March with %o, seen on %s', (change, day, expected) => {
  const stay = stayItemForTrip({ ...complete, arrivalDate: '2025-03-01', ...change }, day)
  expect(stay && `${stay.singleDeadline} ${leaveLevel(stay)}`).toBe(expected)
})

test.each<[string, Partial<MdacForm>, string, boolean]>([
  ['under way', { departureDate: '2025-03-20' }, '2025-03-12', false],
  ['ended as planned, as far as one can tell', { departureDate: '2025-03-20' }, '2025-03-21', true],
  [
    'prolonged by a visa',
    { departureDate: '2025-03-20', stayStatus: 'long_visa', longVisaExpiry: '2025-05-01' },
    '2025-04-20',
    false,
  ],
  ['marked as over', { departureDate: '2025-03-20', stayStatus: 'departed' }, '2025-03-12', true],
  ['to come', { departureDate: '2025-03-20' }, '2025-02-28', false],
])('a stay from 1 March that is %s', (_, change, day, isOver) => {
  expect(isStayOver({ ...complete, arrivalDate: '2025-03-01', ...change }, day)).toBe(isOver)
})

test('a new arrival takes back the departure before it, and keeps a visa for years', () => {
  const markAfter = (longVisaExpiry: string) =>
    stayMarkFrom('2025-06-01', { ...complete, stayStatus: 'departed', longVisaExpiry })
  expect(['', '2025-06-10', '2029-01-01'].map(expiry => markAfter(expiry).stayStatus)).toEqual(['', '', 'long_visa'])
})

const KL = { state: 'WP KUALA LUMPUR', city: 'KUALA LUMPUR', postcode: '50000' }
const PENANG = { state: 'PULAU PINANG', city: 'GEORGETOWN', postcode: '10200' }

test.each<[string, MdacPlace, MdacPlace, { isGuess?: boolean; byHand?: MdacPlaceField[] }, MdacPlace]>([
  ['a guess fills a blank form', {}, KL, { isGuess: true }, KL],
  ['a guess says nothing against Penang', PENANG, KL, { isGuess: true }, PENANG],
  ['a guess says nothing against a state alone', { state: 'KEDAH' }, KL, { isGuess: true }, { state: 'KEDAH' }],
  ['an address that has moved takes all along', KL, PENANG, {}, PENANG],
  ['what was set by hand stays', { ...KL, city: 'CHERAS' }, KL, { byHand: ['city'] }, { ...KL, city: 'CHERAS' }],
  ['a state set by hand keeps others out', { state: 'KEDAH' }, KL, { byHand: ['state'] }, { state: 'KEDAH' }],
])('%s', (_, entered, place, { isGuess, byHand }, expected) => {
  const form = { ...blankMdacForm(), ...entered }
  const changes = placeToFill(form, { place, isGuess }, new Set(byHand))
  expect({ ...form, ...changes }).toEqual({ ...blankMdacForm(), ...expected })
})

test.each([
  ['12 JALAN AMPANG', 'B-3-2, 12 JALAN AMPANG, 50450 KL', true],
  ['12 JALAN AMPANG\nKUALA LUMPUR', '12 JALAN AMPANG', true],
  ['12 JALAN AMPNG\nKUALA LUMPUR', '12 JALAN AMPANG HILIR\nKUALA LUMPUR', true],
  ['12 JALAN PINANG KUALA LUMPUR', '3 JALAN PERAK KUALA LUMPUR', false],
  ['12 JALAN AMPANG', '12 JALAN BURMAH, GEORGETOWN', false],
])('that %o became %o leaves the address the same: %s', (earlier, address, expected) => {
  expect(isSameAddress(earlier, address)).toBe(expected)
})
