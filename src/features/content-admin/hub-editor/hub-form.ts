/** A service on its way into its editor and back to the server. */
import { firstText, toList, toNumber, toText } from '@/base/fields'
import { defaultHubContent, splitHubListText, type HubItineraryEntry } from '@/model/hub/hub-content'
import { fieldsWithPendingChanges } from '@/model/hub/hub-fields'
import { applySwimItemCover, normalizeSwimItemForm, type HubItem } from '@/model/hub/hub-items'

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

export function toForm(stored: HubItem): HubItem {
  const { id, module, sub_category } = stored
  const fields = fieldsWithPendingChanges(stored)
  const form = { ...fields, id, module, sub_category, sort_order: String(fields.sort_order) }
  if (sub_category === 'swim') return applySwimItemCover(form)
  const content = tidyLists({ ...defaultHubContent(sub_category), ...fields.content })
  if (content.itinerary?.length === 0) content.itinerary = [BLANK_STOP]
  return { ...form, content }
}

/** A fitness class has no status to choose: administrators publish it, other staff submit it. */
export function buildPayload(form: HubItem, isAdmin: boolean): HubItem {
  const item = { ...form, sort_order: toNumber(form.sort_order) ?? 0, is_recommended: isAdmin && form.is_recommended }
  if (form.sub_category !== 'swim') return { ...item, content: tidyLists(form.content) }
  const status = isAdmin || form.status === 'online' ? 'online' : 'pending'
  return { ...normalizeSwimItemForm(item), subtitle: '', status }
}
