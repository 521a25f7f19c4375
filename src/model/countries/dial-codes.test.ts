import { expect, test } from 'vitest'
import {
  dialCodePickerOptions,
  makePhoneCodeValue,
  parsePhoneCodeValue,
  phoneCodeLabel,
  splitPhoneByDialCode,
} from './dial-codes'
import { searchOptions } from './picker-options'

test.for([
  ['138 0013 8000', '60::MALAYSIA', '86::CHINA', '13800138000', false],
  ['+86 138 0013 8000', '', '86::CHINA', '13800138000', true],
  ['\u202d+60 12-345 6789\u202c', '86::CHINA', '60::MALAYSIA', '123456789', true],
  ['8613800138000', '62::INDONESIA', '86::CHINA', '13800138000', true],
  ['012-345 6789', '86::CHINA', '60::MALAYSIA', '123456789', true],
  ['0044 1481 123456', '', '441481::GUERNSEY', '123456', true],
  ['+1 212 555 0199', '1::CANADA', '1::UNITED STATES', '2125550199', true],
  ['+1 416 555 0199', '', '1::UNITED STATES', '4165550199', true],
  ['0412 345 678', '61::AUSTRALIA', '61::AUSTRALIA', '412345678', true],
  ['+61 (0)412 345 678', '', '61::AUSTRALIA', '412345678', true],
  ['010-1234-5678', '82::SOUTH KOREA', '82::SOUTH KOREA', '1012345678', true],
  ['012-345 6789', '61::AUSTRALIA', '60::MALAYSIA', '123456789', true],
  ['0171 2345678', '49::GERMANY', '49::GERMANY', '01712345678', false],
  ['+852 1234', '65::SINGAPORE', '65::SINGAPORE', '8521234', false],
  ['81234567890', '62::INDONESIA', '62::INDONESIA', '81234567890', false],
  ['81234567890', '65::SINGAPORE', '81::JAPAN', '234567890', true],
  ['91234567', '', '86::CHINA', '91234567', false],
  ['+', '', '', '', false],
] as const)('%s typed under "%s"', ([typed, current, phoneCode, local, strippedPrefix]) => {
  expect(splitPhoneByDialCode(typed, current)).toMatchObject({ phoneCode, local, strippedPrefix })
})

test('values are made and read, also of bare and unknown codes', () => {
  expect(
    [['1'], ['7', 'russia'], ['247'], ['247', 'ASCENSION'], ['']].map(([code, name]) => makePhoneCodeValue(code, name)),
  ).toEqual(['1::CANADA', '7::RUSSIA', '247', '247::ASCENSION', ''])
  expect(parsePhoneCodeValue(' +86 ')).toEqual({ dial: '86', nameEn: '' })
  expect(['86', '247::ASCENSION'].map(phoneCodeLabel)).toEqual(['(86) · CHINA 中国', '247'])
})

test('a search keeps the order of the table and stops at its limit', () => {
  const found = (query: string) => searchOptions(dialCodePickerOptions(), query, 80).map(option => option.value)
  expect(found('86').map(parseFloat)).toEqual([1868, 1869, 386, 686, 86, 886])
  expect(found(' 马来')).toEqual(['60::MALAYSIA'])
  expect(found('a').at(-1)).toBe('351::PORTUGAL')
})
