import { expect, test } from 'vitest'
import { isBirthDate, normalizeBirthDate } from './birth-date'
import { maskIdCardNo, mergeIdCardOcrIntoProfile, readIdCardNo, sanitizeIdCardNo } from './identity'

test('an ID-card number takes an X only at its end, and is masked once it is complete', () => {
  expect(sanitizeIdCardNo('11X0105 20170307 002x9')).toBe('11010520170307002X')
  expect(['11010520170307002X', '11010520170307002'].map(maskIdCardNo)).toEqual([
    '110105********002X',
    '11010520170307002',
  ])
})

test('a complete number tells birth date and gender, unless its date can be nobody’s', () => {
  expect(['320099201705180026', '32009920170518001', '320099201702300026'].map(readIdCardNo)).toEqual([
    { birthDate: '2017-05-18', gender: '女' },
    null,
    null,
  ])
  expect(['2016-02-29', '2018-02-31', '2018-2-3', '2099-01-01'].map(isBirthDate)).toEqual([true, false, false, false])
})

test('a photo of an ID card replaces only what was read from it', () => {
  const form = { nameZh: '李娜', idCardNo: '', nationality: '日本' }
  expect(mergeIdCardOcrIntoProfile(form, { nameZh: '', gender: '' })).toEqual(form)
  expect(mergeIdCardOcrIntoProfile(form, { idCardNo: '110 105' })).toEqual({
    ...form,
    idCardNo: '110105',
    nationality: '中国',
  })
})

test.for([
  ['2017-03-07T16:00:00Z', '2017-03-07'],
  ['Tue Mar 07 2017 00:00:00 GMT+1400', '2017-03-07'],
  ['2017/3/7', '2017-03-07'],
  ['7 March', ''],
])('the birth date "%s" is read as "%s"', ([stored, read]) => {
  expect(normalizeBirthDate(stored)).toBe(read)
})
