import { describe, expect, it } from 'vitest'
import {
  formatPhoneWithDialCode,
  getPhoneLengthRule,
  isValidLocalPhone,
  normalizeLocalPhoneDigits,
  PHONE_DIAL_COUNTRIES,
  phoneCountryIndex,
} from './phone-numbers'

describe('phone numbers', () => {
  it.each([
    ['CN', '13800138000', true],
    ['CN', '013800138000', false],
    ['MY', '011-1234567', false],
    ['MY', '011-12345678', true],
    ['MY', '012 345 6789', true],
    ['MY', '212345678', false],
    ['KR', '010-1234-5678', true],
    ['SG', '01234567', true],
  ])('of %s: %s is valid: %s', (code, phone, isValid) => {
    expect(isValidLocalPhone(PHONE_DIAL_COUNTRIES[phoneCountryIndex(code)], phone)).toBe(isValid)
  })

  it('have a length that the first digits tell in Malaysia', () => {
    const malaysia = PHONE_DIAL_COUNTRIES[phoneCountryIndex('my')]
    expect(getPhoneLengthRule(malaysia, '0111')).toEqual({ min: 10, max: 10, expected: 10, known: true })
    expect(getPhoneLengthRule(malaysia, '')).toEqual({ min: 9, max: 10, expected: 10, known: false })
    expect([normalizeLocalPhoneDigits(malaysia, '0012'), normalizeLocalPhoneDigits(null, '012')]).toEqual(['12', '012'])
  })

  it.each([
    ['13800138000', '+86 13800138000'],
    ['8613800138000', '+86 13800138000'],
    ['+60 12-345 6789', '+60 123456789'],
    ['6591234567', '+65 91234567'],
    ['+12025550123', '+120 25550123'],
    [' 0123 456 ', '0123 456'],
    ['+123', '+123'],
    [null, ''],
  ])('%j is shown as %j', (phone, text) => {
    expect(formatPhoneWithDialCode(phone)).toBe(text)
  })
})
