import { expect, onTestFinished, test } from 'vitest'
import { applyLocale } from '@/locale/lookup'
import type { InstitutionAdminItem } from '@/model/institution/admin-item'
import {
  changeGroupsOf,
  institutionAuditName,
  institutionAuditPending,
  institutionAuditSubmitterLine,
  isListedUnder,
  readAuditItem,
} from './institution-audit'

const published = { nameZh: '启明', name: 'Qiming' }
const changed = { ...published, homeSlogan: '新标语' }
const itemOf = (fields: object) => readAuditItem({ id: 1, ...fields } as InstitutionAdminItem)

test.each([
  [{ status: 'pending', content: published }, 'all pending', '启明 / Qiming', 'new', 0],
  [
    { status: 'approved', hasPendingUpdate: true, published, draft: changed },
    'all pending',
    '启明 / Qiming',
    'update',
    1,
  ],
  [{ status: 'approved', reviewed_at: 1, listCard: published, draft: {} }, 'all approved', 'Qiming', 'new', 0],
  [{ status: 'approved', published, draft: changed }, '', 'Qiming', 'new', 0],
  [{ status: 'rejected' }, 'all rejected', '未命名机构', 'new', 0],
  [{ status: 'offline', reviewedAt: 1, published }, '', '启明 / Qiming', 'new', 0],
])('%j is listed under "%s"', (envelope, filters, name, reviewType, changeCount) => {
  const item = itemOf(envelope)
  const listed = (['all', 'pending', 'approved', 'rejected'] as const).filter(filter => isListedUnder(filter, item))
  expect([listed.join(' '), institutionAuditName(item), item.reviewType]).toEqual([filters, name, reviewType])
  expect(item.auditChanges).toHaveLength(changeCount)
  expect(institutionAuditPending(item)).toBe(filters.includes('pending'))
})

test('the merchant stands in for a missing submitter, but a submitter 0 stays 0', () => {
  expect(institutionAuditSubmitterLine(itemOf({ merchant_uid: 7 }))).toBe('用户7')
  expect(itemOf({ submitterUid: 0, merchantUid: 7 }).submitterUid).toBe(0)
})

test('changes are told in Chinese, whatever the language of the app', () => {
  applyLocale('en')
  onTestFinished(() => applyLocale('zh-Hans'))
  const item = itemOf({ status: 'approved', hasPendingUpdate: true, published, draft: changed })
  const [group] = changeGroupsOf(item)
  expect([group?.label, group?.deltaText, group?.items[0]?.label]).toEqual(['首页展示', '改1', '首页标语（中）'])
})
