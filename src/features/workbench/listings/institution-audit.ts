/** Which schools the workbench lists, and in which words. */
import { firstText } from '@/base/fields'
import { inChinese } from '@/locale/lookup'
import { formatPhoneWithDialCode } from '@/model/countries/phone-numbers'
import { normalizeInstitutionAuditItem, type InstitutionAuditItem } from '@/model/institution/admin-item'
import { institutionStatusText } from '@/model/institution/home/card-readers'
import { groupInstitutionChangesByModule } from '@/model/institution/audit/institution-changes'
import type { AuditFilter } from '../shell/work-place'

/** The words for its changes are Chinese, as the whole workbench is. */
export const readAuditItem = (envelope: Parameters<typeof normalizeInstitutionAuditItem>[0]) =>
  inChinese(() => normalizeInstitutionAuditItem(envelope))
export const changeGroupsOf = ({ auditChanges }: InstitutionAuditItem) =>
  inChinese(() => groupInstitutionChangesByModule(auditChanges))
export const correctedFieldsOf = ({ corrections }: InstitutionAuditItem) =>
  corrections.map(({ label }) => label).join('、')

export function institutionAuditPending({ isPendingReview, reviewType }: InstitutionAuditItem): boolean {
  return isPendingReview || reviewType === 'update'
}

/** What was never submitted is in none of the lists. */
export function isListedUnder(filter: AuditFilter, item: InstitutionAuditItem): boolean {
  const { status, hasPendingUpdate, reviewedAt } = item
  const states = {
    pending: status === 'pending' || (status === 'approved' && hasPendingUpdate),
    approved: status === 'approved' && !hasPendingUpdate && reviewedAt !== null,
    rejected: status === 'rejected',
  }
  return filter === 'all' ? Object.values(states).includes(true) : states[filter]
}

export function bothNames(content: unknown): string {
  return [firstText(content, 'nameZh'), firstText(content, 'name')].filter(Boolean).join(' / ')
}

export function institutionAuditName(item: InstitutionAuditItem): string {
  const isSettled = item.status === 'approved' && !institutionAuditPending(item)
  return (isSettled ? firstText(item.content, 'name', 'nameZh') : bothNames(item.content)) || '未命名机构'
}

/** Where no submitter is known, the merchant stands in. */
export function institutionAuditSubmitterLine(item: InstitutionAuditItem): string {
  const name = item.submitterNick || item.merchantNick || (item.submitterUid ? `用户${item.submitterUid}` : '')
  const phone = formatPhoneWithDialCode(item.submitterPhone || item.merchantPhone)
  return [name, phone].filter(Boolean).join(' · ') || '—'
}

export function matchesAuditSearch(item: InstitutionAuditItem, search: string): boolean {
  const { merchantUid, status, rejectReason, reviewType, id } = item
  const values = [
    institutionAuditName(item),
    merchantUid,
    status,
    rejectReason,
    reviewType,
    id,
    institutionStatusText(item),
  ]
  return values.filter(Boolean).join(' ').toLowerCase().includes(search.trim().toLowerCase())
}
