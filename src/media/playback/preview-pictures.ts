import { shallowReactive } from 'vue'
import { parseMediaRefOrKey, type MediaValue } from '@/base/media-ref'
import { previewImages } from '@/phone/layers/preview'
import { findDisplaySource, resolveMediaDisplayUrl } from '../cache/display'

/** Makes an image tell that there is no picture. */
const NOTHING = 'data:,'

/**
 * Shows pictures of the media store over the whole screen, beginning with the one at `index`: at once as this phone has
 * them, in full size as soon as they can be had so.
 */
export async function previewPictures(pictures: readonly MediaValue[], index: number): Promise<void> {
  const sources = shallowReactive(pictures.map(knownSource))
  pictures.forEach(async (picture, at) => {
    const full = await resolveMediaDisplayUrl(picture, { deferDiskCache: true }).catch(() => '')
    sources[at] = full || sources[at] || NOTHING
  })
  await previewImages(sources, index)
}

function knownSource(picture: MediaValue): string {
  const ref = parseMediaRefOrKey(picture)
  return ref ? findDisplaySource(ref, 'full').source : ''
}
