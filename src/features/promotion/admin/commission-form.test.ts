import { expect, test } from 'vitest'
import { COMMISSION_DEFAULTS } from '@/model/promotion/commission-settings'
import { refusalOf, toCommissionForm, toSettingsBody } from './commission-form'

test('numbers are read as prices are, and none is sent that was mistyped', () => {
  const form = { ...toCommissionForm(COMMISSION_DEFAULTS), maxCommissionPerOrder: '1 200', defaultRatePercent: '８.5' }
  expect(refusalOf(form)).toBe('')
  expect(toSettingsBody(form)).toMatchObject({ maxCommissionPerOrder: 1200, defaultRatePercent: 8.5 })
  expect(toSettingsBody({ ...form, maxCommissionPerOrder: '' }).maxCommissionPerOrder).toBeNull()
  expect(refusalOf({ ...form, defaultRatePercent: '8,5' })).toContain('8,5')
  expect(refusalOf({ ...form, subAgentSharePercent: '75,5' })).toBe('请填写有效的层级分成')
  expect(refusalOf({ ...form, subAgentSharePercent: '80' })).toContain('100%')
})
