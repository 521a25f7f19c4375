/** Ways to the lists that a family keeps, and from them to the schools and services. */
import { isRecord } from '@/base/fields'
import { markReturnFromDetail } from '@/media/cache/page-seeds'
import { pageUrl, pushPage, switchTab, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import type { EnrollmentStatus } from '@/records/enrollment/enrollment-item'
import type { ContentRecord } from '@/records/favorites/content-record'
import { hubDetailUrl, institutionDetailUrl } from '../share/share-open'

const CART_RETURN_KEY = 'enrollment_cart_return_v1'

export function openContentRecordDetail(record: Pick<ContentRecord, 'type' | 'id' | 'sub'> | null | undefined): void {
  if (!record) return
  const { type, id, sub } = record
  markReturnFromDetail()
  void pushPage(type === 'hub' ? hubDetailUrl(String(id), sub) : institutionDetailUrl(String(id)))
}

/** The wish list, or the orders of a status and a section. Those of `tickedIds` stand ticked, ready to be paid. */
export function openEnrollmentList(
  tab: EnrollmentStatus | 'all' = 'cart',
  category = 'all',
  tickedIds: readonly string[] = [],
): void {
  if (tab === 'cart') return void switchTab('/pages/enrollment-cart/enrollment-cart')
  const section = category === 'all' ? '' : category
  const ticked = tickedIds.join()
  void pushPage(pageUrl('/subPkg/enrollment-list/enrollment-list', { tab, category: section, ticked }))
}

/** From the small wish list over a page to the large one. On the way back that page opens the small one again. */
export function openFullEnrollmentCart(): void {
  storage.set(CART_RETURN_KEY, { reopenCart: true, route: topPage()?.route.path ?? '' })
  void pushPage('/subPkg/enrollment-cart-full/enrollment-cart-full')
}

/** Gives the mark once. */
export function consumeEnrollmentCartReturn(): { reopenCart?: boolean; route?: string } | null {
  const mark = storage.get(CART_RETURN_KEY)
  storage.remove(CART_RETURN_KEY)
  return isRecord(mark) ? mark : null
}
