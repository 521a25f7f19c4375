/**
 * The front door of a service's record, as `readInstitution` is for schools: whoever gets one from the server or a cache
 * reads it here, once.
 */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { readHubFields } from './hub-fields'
import type { HubItem } from './hub-items'

/** Older records have these fields in camel case. */
const FORMER_NAMES = {
  sub_category: 'subCategory',
  cover_image: 'coverImage',
  price_text: 'priceText',
  is_recommended: 'isRecommended',
  has_pending: 'hasPending',
  pending_content: 'pendingContent',
} as const satisfies Partial<Record<keyof HubItem, string>>

function inPresentNames(stored: LooseRecord): LooseRecord {
  const fields = Object.entries(FORMER_NAMES).map(([name, former]) => [name, stored[name] ?? stored[former]] as const)
  return { ...stored, ...Object.fromEntries(fields.filter(([, value]) => value !== undefined)) }
}

export function readHubItem(value: unknown): HubItem {
  const item = inPresentNames(toRecord(value)) as unknown as HubItem
  const { tags, content, pending_content } = item
  return {
    ...item,
    ...readHubFields(item),
    tags: toList(tags).map(toText).filter(Boolean),
    content: toRecord(content),
    ...(isRecord(pending_content) && { pending_content: inPresentNames(pending_content) }),
  }
}
