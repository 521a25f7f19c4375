/** What staff may edit of a service, read the same way by its editor and by the server. */
import { firstPresent, firstText, toFlag, toList, toNumber } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import type { HubItem } from './hub-items'

export type HubFields = Omit<
  HubItem,
  'id' | 'module' | 'sub_category' | 'has_pending' | 'pending_content' | 'submitted_at'
>

/** Also from older records, whose fields are in camel case. */
export function readHubFields(item: HubFields): HubFields {
  return {
    title: firstText(item, 'title'),
    title_en: firstText(item, 'title_en'),
    subtitle: firstText(item, 'subtitle'),
    cover_image: coerceMediaValueOrEmpty(item.cover_image || firstPresent(item, 'coverImage')),
    images: toList(item.images).map(coerceMediaValueOrEmpty),
    content: item.content ?? {},
    price_text: firstText(item, 'price_text', 'priceText'),
    region: firstText(item, 'region'),
    tags: [...toList(item.tags)],
    is_recommended: toFlag(firstPresent(item, 'is_recommended', 'isRecommended')) === true,
    sort_order: toNumber(item.sort_order) ?? 0,
    status: item.status,
  }
}

/** What the editor shows: the changes that wait for a review lie over the item, whose status stays its own. */
export function fieldsWithPendingChanges(item: HubItem): HubFields {
  return readHubFields({ ...item, ...(item.has_pending && item.pending_content), status: item.status })
}

/** A supervisor keeps the international schools, a sport supervisor the section of sport. */
export function mayManageHubKind(role: string | undefined, module: string, sub?: string): boolean {
  if (role === 'supervisor') return module === 'english' && sub === 'intl-school'
  return role === 'admin' || (role === 'sport_supervisor' && module === 'sport')
}

/** It waits for an administrator: a new item, or changes to one. */
export function hubItemPending(item: Pick<HubItem, 'status' | 'has_pending' | 'pending_content'>): boolean {
  const { status, has_pending, pending_content } = item
  const hasChanges = Boolean(has_pending || pending_content || ('pendingContent' in item && item.pendingContent))
  return status !== 'deleted' && (status === 'pending' || status === 'draft' || hasChanges)
}
