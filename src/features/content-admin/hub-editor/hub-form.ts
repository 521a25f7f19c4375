/** A service on its way into its editor and back to the server. */
import { SPORTS_CLASS } from '@/model/hub/hub-tables'
import { firstText, toList, toNumber, toText } from '@/base/fields'
import { defaultHubContent, splitHubListText, type HubItineraryEntry } from '@/model/hub/hub-content'
import { fieldsWithPendingChanges } from '@/model/hub/hub-fields'
import { applySwimItemCover, normalizeSwimItemForm, type HubItem } from '@/model/hub/hub-items'
import { isPlainAmount, readTypedAmount, stripCurrencyPrefix, withoutSign } from '@/model/tuition/price'

type Content = HubItem['content']

const LIST_FIELDS = ['features', 'highlights', 'facilities', 'includes', 'excludes'] as const
export type ListField = (typeof LIST_FIELDS)[number]

export const BLANK_STOP: HubItineraryEntry = { time: '', title: '', desc: '' }

/** Only the lists that the content has: a kind gets none of another kind's. Older records hold some as one text. */
function tidyLists(content: Content): Content {
  const tidy = { ...content }
  for (const field of LIST_FIELDS) {
    const list = content[field]
    if (list !== undefined)
      tidy[field] = Array.isArray(list) ? list.map(toText).filter(Boolean) : splitHubListText(list)
  }
  if (content.itinerary === undefined) return tidy
  const stops = toList(content.itinerary).map(stop => ({
    time: firstText(stop, 'time'),
    title: firstText(stop, 'title', 'text'),
    desc: firstText(stop, 'desc'),
  }))
  return { ...tidy, itinerary: stops.filter(({ time, title, desc }) => time || title || desc) }
}

/** It shows what waits for a review. Whoever made changes that were refused goes on with those. */
export function toForm(stored: HubItem, isAdmin: boolean): HubItem {
  const { id, module, sub_category, rejected_content, reject_reason, review_figures } = stored
  // The refusal of a new service has put it offline; whoever mends it still wants it published.
  const isRefusedNew = reject_reason && !rejected_content && stored.status === 'offline'
  const refused = isRefusedNew ? { status: 'online' as const } : rejected_content
  const returned = !isAdmin && refused && { has_pending: true, pending_content: refused }
  const fields = fieldsWithPendingChanges({ ...stored, ...returned })
  const status = stored.status === 'draft' || sub_category === SPORTS_CLASS ? stored.status : fields.status
  const form = { ...fields, id, module, sub_category, status, review_figures, sort_order: String(fields.sort_order) }
  if (sub_category === SPORTS_CLASS) return applySwimItemCover(form)
  const content = tidyLists({ ...defaultHubContent(sub_category), ...fields.content })
  if (content.itinerary?.length === 0) content.itinerary = [BLANK_STOP]
  return { ...form, content }
}

const PRICES = ['priceOriginalRm', 'priceCurrentRm', 'priceRm'] as const

export const readRinggit = (typed: unknown) => readTypedAmount(withoutSign(toText(typed), 'RM'))

/** Only a fitness class has prices in numbers; other services have a text. */
export function hasMisspeltPrice({ sub_category, content }: HubItem): boolean {
  return sub_category === SPORTS_CLASS && PRICES.some(field => readRinggit(content[field]) === null)
}

/** "RM 1 099" as "1099"; a number that can be charged as it was typed stays so. */
function plainPrices(content: Content): Content {
  const isPlain = (typed: string) => isPlainAmount(typed) && stripCurrencyPrefix(typed) === typed
  const spelt = PRICES.filter(field => toText(content[field]) && !isPlain(toText(content[field])))
  return {
    ...content,
    ...Object.fromEntries(spelt.map(field => [field, readRinggit(content[field]) ?? ''])),
  }
}

/** A fitness class has no status to choose: administrators publish it, other staff submit it. */
export function buildPayload(form: HubItem, isAdmin: boolean): HubItem {
  const item = { ...form, sort_order: toNumber(form.sort_order) ?? 0, is_recommended: isAdmin && form.is_recommended }
  if (form.sub_category !== SPORTS_CLASS) return { ...item, content: tidyLists(form.content) }
  const status = isAdmin || form.status === 'online' ? 'online' : 'pending'
  return { ...normalizeSwimItemForm({ ...item, content: plainPrices(form.content) }), subtitle: '', status }
}
