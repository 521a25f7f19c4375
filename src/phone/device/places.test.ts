import { afterEach, expect, test } from 'vitest'
import { setPhoneLanguage } from '../texts'
import { cityAt, cityInPhoneLanguage } from './places'

afterEach(() => setPhoneLanguage('zh-Hans'))

test('a point is named after the nearest city, never after one that is far or over the border', () => {
  expect(cityAt(3.158, 101.712)).toBe('吉隆坡')
  expect(cityAt(1.44, 103.78)).toBe('新加坡')
  expect(cityAt(1.52, 103.74)).toBe('新山')
  expect(cityAt(22.53, 114.05)).toBe('深圳市')
  expect(cityAt(4.6, 102.4)).toBe('')
  setPhoneLanguage('en')
  expect(cityAt(34.2, 108.9)).toBe("Xi'an")
  expect(['西安市', "Xi'an", 'Atlantis'].map(cityInPhoneLanguage)).toEqual(["Xi'an", "Xi'an", 'Atlantis'])
})
