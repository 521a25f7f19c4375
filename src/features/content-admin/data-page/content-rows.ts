/** Which schools and services a filter and a search show, and what their cards say. */
import { firstText, isRecord, toNumber, type LooseRecord } from '@/base/fields'
import { hubItemPending } from '@/model/hub/hub-fields'
import type { HubItem } from '@/model/hub/hub-items'
import type { InstitutionAdminItem } from '@/records/institutions/institution-calls'

export type StatusFilter = 'all' | 'pending' | 'online' | 'deleted'
export type IdSort = 'asc' | 'desc' | ''

export interface SchoolRow extends InstitutionAdminItem {
  /** Heard of since the list was loaded. */
  liveReviewCount?: number
  liveRating?: number | null
}

export interface SchoolLists {
  all: readonly SchoolRow[]
  /** The server's list of submissions, which only administrators get. */
  pending: readonly SchoolRow[]
}

export function cardContentOf({ listCard, content, draft, pending, published }: SchoolRow): LooseRecord {
  return [listCard, content, draft, pending, published].find(isRecord) ?? {}
}

export function schoolName(row: SchoolRow, unnamed: string): string {
  return firstText(cardContentOf(row), 'name', 'nameZh') || unnamed
}

export function schoolsOf({ all, pending }: SchoolLists, filter: StatusFilter): readonly SchoolRow[] {
  if (filter === 'pending') return pending
  if (filter === 'all') return all.filter(({ status }) => status !== 'deleted')
  return all.filter(({ status }) => status === (filter === 'online' ? 'approved' : 'deleted'))
}

export function servicesOf(items: readonly HubItem[], filter: StatusFilter): readonly HubItem[] {
  if (filter === 'pending') return items.filter(hubItemPending)
  return items.filter(({ status }) => (filter === 'all' ? status !== 'deleted' : status === filter))
}

/** A keyword of digits is looked for in the ids only, any other one in the names too. */
function matches(keyword: string, id: number | undefined, names: readonly string[]): boolean {
  const wanted = keyword.trim()
  if (String(id ?? '').includes(wanted)) return true
  if (/^\d+$/.test(wanted)) return Number(wanted) === id
  return names.some(name => name.toLowerCase().includes(wanted.toLowerCase()))
}

export function instMatchSearch(row: SchoolRow, keyword: string): boolean {
  const content = cardContentOf(row)
  return matches(keyword, row.id, [firstText(content, 'nameZh'), firstText(content, 'name')])
}

export function hubMatchSearch(item: HubItem, keyword: string): boolean {
  return matches(keyword, item.id, [firstText(item, 'title'), firstText(item, 'title_en'), firstText(item, 'subtitle')])
}

export function sortedById(rows: readonly SchoolRow[], sort: IdSort): readonly SchoolRow[] {
  if (!sort) return rows
  const idOf = (row: SchoolRow) => toNumber(row.id) ?? 0
  return [...rows].sort((a, b) => (sort === 'asc' ? idOf(a) - idOf(b) : idOf(b) - idOf(a)))
}
