import { firstText } from '@/base/fields'
import { localText } from '@/locale/lookup'
import type { CsInboxItem } from '@/model/chat/inbox-answers'
import type { InstitutionAdminItem } from '@/records/institutions/institution-calls'

export function filterInbox(entries: readonly CsInboxItem[], keyword: string): readonly CsInboxItem[] {
  const words = keyword.trim().toLowerCase()
  if (!words) return entries
  return entries.filter(entry =>
    [entry.userNickName, entry.lastPreview].some(text => text?.toLowerCase().includes(words)),
  )
}

export function isInboxItemBlocked(
  entry: Partial<Pick<CsInboxItem, 'isBlocked' | 'blockedUntil'>>,
  now: number,
): boolean {
  return Boolean(entry.isBlocked) || Date.parse(entry.blockedUntil ?? '') > now
}

export function merchantInstLabel({ id, draft, pending, published }: InstitutionAdminItem): string {
  const content = draft ?? pending ?? published
  return localText([firstText(content, 'nameZh', 'name'), firstText(content, 'name', 'nameZh')]) || `#${id}`
}
