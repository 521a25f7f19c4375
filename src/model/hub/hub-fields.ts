/** What staff may edit of a service, read the same way by its editor and by the server. */
import { firstPresent, firstText, toFlag, toList, toNumber } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import type { HubItem, HubReview } from './hub-items'
import type { HubItemStatus } from './hub-tables'

export type HubFields = Omit<HubItem, 'id' | 'module' | 'sub_category' | keyof HubReview>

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

/** The item as it would be approved: the changes that wait for a review lie over it. */
export function fieldsWithPendingChanges(item: HubItem): HubFields {
  return readHubFields({ ...item, ...(item.has_pending && item.pending_content), status: statusWhenApproved(item) })
}

/** A change may also ask to take the item down, or to bring it back. */
export function statusWhenApproved({ status, has_pending, pending_content }: HubItem): HubItemStatus {
  if (status === 'draft' || status === 'pending') return 'online'
  const asked = has_pending ? pending_content?.status : undefined
  // As a draft it would wait for the next approval at once.
  return asked === 'draft' ? 'offline' : (asked ?? status)
}

/** A supervisor keeps the international schools, a sport supervisor the section of sport. */
export function mayManageHubKind(role: string | undefined, module: string, sub?: string): boolean {
  if (role === 'supervisor') return module === 'english' && sub === 'intl-school'
  return role === 'admin' || (role === 'sport_supervisor' && module === 'sport')
}

/** It waits for an administrator: a new item, or changes to one. */
export function hubItemPending(item: Pick<HubItem, 'status' | 'has_pending' | 'pending_content'>): boolean {
  const { status, has_pending, pending_content } = item
  const hasChanges = Boolean(has_pending || pending_content)
  return status !== 'deleted' && (status === 'pending' || status === 'draft' || hasChanges)
}
