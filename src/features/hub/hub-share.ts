/*
 * Builds what a service gives of itself when it is shared: a plain card for the phone's own
 * sharing, and a fuller one for the share sheet. Both draw their title from `titleOf`, so the two
 * differ only by the suffix. The sheet gets its picture as a promise, so opening it doesn't wait
 * for the lookup.
 */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { normalizeMediaValue, parseMediaRef } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { resolveMediaDisplayUrl } from '@/media/cache/display'
import type { HubItem } from '@/model/hub/hub-items'
import { showToast } from '@/phone/layers/feedback'
import type { PageShare } from '@/phone/pages'
import { openShareActionSheet } from '@/shell/share/share-card'
import { buildHubSharePath } from '@/shell/share/share-links'
import { hubDisplayTitle } from './hub-display'

const COVER_FIELDS = ['cover_image', 'coverImage', 'coverUrl', 'cover', 'imageUrl', 'image', 'poster']

const titleOf = (item: HubItem | null) => (item && hubDisplayTitle(item)) || t('hubDetail.defaultShareTitle')

/** The card that the page gives of itself when the phone shares it, also while nothing is known of the service. */
export function hubPageShare(id: number, sub: string, item: HubItem | null): PageShare {
  return { title: titleOf(item), path: buildHubSharePath(id, sub) }
}

export function shareHubItem(item: HubItem | null): void {
  if (!item?.id) return showToast(t('hubDetail.nothingToShare'))
  void openShareActionSheet({
    card: { kind: 'hub', id: item.id, sub: toText(item.sub_category) },
    title: `${titleOf(item)} · Tarnwell`,
    summary: firstText(item, 'summary', 'subtitle') || undefined,
    thumb: thumbOf(item),
  })
}

/** Looked for while the person still chooses how to share. */
async function thumbOf(item: HubItem): Promise<string> {
  const [first] = toList(item.images)
  // The first usable value wins, so a named cover goes before the album. An album entry is tried
  // as a record with a `url`, then as a plain value.
  const candidates = [...COVER_FIELDS.map(name => toRecord(item)[name]), toRecord(first).url, first]
  const picture = candidates.map(normalizeMediaValue).find(Boolean)
  // A failed lookup ends as an empty string, so it doesn't reject the promise that the sheet
  // holds.
  return parseMediaRef(picture)
    ? resolveMediaDisplayUrl(picture, { variant: 'gallery' }).catch(() => '')
    : toText(picture)
}
