/*
 * Checks the words in which a waiting review is listed: its sender, its time, and what a teaching
 * template would become. The inputs mix field names and time formats on purpose, since the readers
 * have to accept them all.
 */
import { describe, expect, it } from 'vitest'
import { materialReviewDetailLines, materialReviewTitle } from '../../faculty/material-reviews'
import { auditSubmitterLine, coerceTimestampMs, formatAuditSubmitter, formatAuditTimestamp } from './audit-texts'

describe('reviews that wait', () => {
  it('tell who handed them in', () => {
    expect(auditSubmitterLine({ userNick: 'Aisha', phone: '+60123456789' })).toBe('Aisha · +60 123456789')
    // An empty `submitterNick` still hides `userNick`, whereas a uid of 0 is passed over for the
    // next group of names.
    expect(auditSubmitterLine({ submitterNick: '', userNick: 'Aisha', submitterUid: 0, user_id: '7' })).toBe('UID#7')
    expect([formatAuditSubmitter({ userId: 7, nickname: 'A' }), formatAuditSubmitter(null)]).toEqual(['UID#7 · A', '—'])
  })

  it('tell when, whatever form the time has', () => {
    const moment = new Date(2026, 6, 1, 9, 5, 3)
    const forms = [moment, moment.getTime(), moment.toISOString(), { date: 'soon', time: moment.toISOString() }]
    // The arrow is needed: `map` alone would pass the index as the fallback.
    expect(forms.map(form => formatAuditTimestamp(form))).toEqual(Array(4).fill('2026-07-01 09:05:03'))
    expect(['', 'soon', null, NaN, new Date(NaN), {}].map(coerceTimestampMs)).toEqual(Array(6).fill(null))
    // A finite number, but beyond what a Date can hold, so the fallback is used.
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
