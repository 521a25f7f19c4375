/** Asks for media before they are on screen. */
import { toList, toRecord, toText } from '@/base/fields'
import {
  collectMediaRefs,
  normalizeMediaVariant,
  parseMediaRef,
  signedUrlFor,
  type MediaRef,
  type MediaVariant,
} from '@/base/media-ref'
import type { SignAnswer } from '../signing/sign-requests'
import { getRememberedSignedUrl, signMissingMediaKeys } from '../signing/signed-urls'
import { evictOutdatedMediaDiskEntries, getValidMediaDiskCopy } from './disk-cache'
import { enqueueMediaDownload, queueMediaDownload } from './downloads'

/** The objects of a record, after their outdated copies have gone. */
export function invalidateStaleMediaForRecord(value: unknown): MediaRef[] {
  const refs = collectMediaRefs(value)
  evictOutdatedMediaDiskEntries(refs)
  return refs
}

/** Downloads what this phone lacks. Gives the paths by key; in the background only those that are there already. */
export async function prefetchMediaRefs(
  refs: readonly MediaRef[],
  { background = false }: { background?: boolean } = {},
): Promise<Map<string, string>> {
  const paths = new Map<string, string>()
  const missing: MediaRef[] = []
  for (const ref of refs) {
    const path = await getValidMediaDiskCopy(ref)
    if (path) paths.set(ref.key, path)
    else missing.push(ref)
  }
  await signMissingMediaKeys(missing)
  const wanted = missing.map(ref => ({ ref, url: signedUrlFor(ref, getRememberedSignedUrl(ref.key)) }))
  if (background) for (const { ref, url } of wanted) queueMediaDownload(ref, url)
  else {
    await Promise.all(
      wanted.map(async ({ ref, url }) => {
        const path = await enqueueMediaDownload(ref, url)
        if (path) paths.set(ref.key, path)
      }),
    )
  }
  return paths
}

/** For a small variant the addresses are enough, the whole pictures are downloaded. */
export async function prefetchRecordMedia(
  value: unknown,
  { variant, background = true }: { variant?: MediaVariant; background?: boolean } = {},
): Promise<void> {
  const refs = invalidateStaleMediaForRecord(value)
  if (normalizeMediaVariant(variant) === 'full') await prefetchMediaRefs(refs, { background })
  else await signMissingMediaKeys(refs, { variant })
}

/** What the cards of a list show: cover and thumbnails, in older records the first pictures. */
export function collectListCoverRefs(rows: readonly unknown[]): MediaRef[] {
  const pictures = rows.map(toRecord).flatMap(({ coverRef, homeImages, galleryThumbRefs, images }) => {
    const thumbs = toList(galleryThumbRefs)
    return [coverRef || toList(homeImages)[0], ...(thumbs.length > 0 ? thumbs : toList(images).slice(0, 3))]
  })
  return invalidateStaleMediaForRecord(pictures)
}

/** The slides of a gallery that are pictures. */
export function excludeIntroVideoItems<T>(items: readonly T[]): T[] {
  return items.filter(item => {
    const { isIntroVideo, url } = toRecord(item)
    return !isIntroVideo && (toText(item) || parseMediaRef(url) || toText(url))
  })
}

export async function prefetchGallerySignedUrls(
  items: readonly unknown[],
  { limit = 0, skipIntroVideo = false }: { limit?: number; skipIntroVideo?: boolean } = {},
): Promise<SignAnswer> {
  const pictures = skipIntroVideo ? excludeIntroVideoItems(items) : items
  const refs = pictures
    .slice(0, limit || undefined)
    .map(item => parseMediaRef(item) ?? parseMediaRef(toRecord(item).url))
  return signMissingMediaKeys(refs, { variant: 'gallery' })
}
