import { expect, test } from 'vitest'
import { normalizeBirthDate } from './birth-date'
import { maskIdCardNo, mergeIdCardOcrIntoProfile, sanitizeIdCardNo } from './identity'

test('an ID-card number takes an X only at its end, and is masked once it is complete', () => {
  expect(sanitizeIdCardNo('11X0105 20170307 002x9')).toBe('11010520170307002X')
  expect(['11010520170307002X', '11010520170307002'].map(maskIdCardNo)).toEqual([
    '110105********002X',
    '11010520170307002',
  ])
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
