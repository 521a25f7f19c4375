import { describe, expect, it } from 'vitest'
import {
  formatPhoneWithDialCode,
  getPhoneLengthRule,
  isValidLocalPhone,
  normalizeLocalPhoneDigits,
  PHONE_DIAL_COUNTRIES,
  phoneCountryIndex,
} from '../../countries/phone-numbers'
import { materialReviewDetailLines, materialReviewTitle } from '../../faculty/material-reviews'
import { auditSubmitterLine, coerceTimestampMs, formatAuditSubmitter, formatAuditTimestamp } from './audit-texts'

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

describe('reviews that wait', () => {
  it('tell who handed them in', () => {
    expect(auditSubmitterLine({ userNick: 'Aisha', phone: '+60123456789' })).toBe('Aisha · +60 123456789')
    expect(auditSubmitterLine({ submitterNick: '', userNick: 'Aisha', submitterUid: 0, user_id: '7' })).toBe('UID#7')
    expect([formatAuditSubmitter({ userId: 7, nickname: 'A' }), formatAuditSubmitter(null)]).toEqual(['UID#7 · A', '—'])
  })

  it('tell when, whatever form the time has', () => {
    const moment = new Date(2026, 6, 1, 9, 5, 3)
    const forms = [moment, moment.getTime(), moment.toISOString(), { date: 'soon', time: moment.toISOString() }]
    expect(forms.map(form => formatAuditTimestamp(form))).toEqual(Array(4).fill('2026-07-01 09:05:03'))
    expect(['', 'soon', null, NaN, new Date(NaN), {}].map(coerceTimestampMs)).toEqual(Array(6).fill(null))
    expect(formatAuditTimestamp(1e300, '-')).toBe('-')
  })

  it('tell what a template would become', () => {
    const payload = { name: 'Power Up', note: ' ', levels: [{ suggestedAge: '5 - 6', cefr: 'A1' }] }
    expect(materialReviewTitle({ templateId: 'tm_1', payload })).toBe('Power Up')
    expect(materialReviewDetailLines({ action: 'update', payload })).toEqual([
      '教材名称：Power Up',
      'Level 1 · 年龄 5 - 6 · CEFR A1',
    ])
    expect(materialReviewDetailLines({ action: 'create' })).toEqual(['（未包含 Level 详情）'])
    expect(materialReviewDetailLines({ action: 'delete' })).toEqual([])
  })
})
