import type { MediaValue } from '../base/media-ref'
import { previewImages } from '../phone/preview'
import { resolveMediaDisplayUrl } from './display'

/**
 * Shows pictures of the media store in full size, beginning with the one at `index`. Those that can't be had are left
 * out. `isWanted` is asked once their addresses are there: by then the person may be elsewhere.
 */
export async function previewPictures(
  pictures: readonly MediaValue[],
  index: number,
  isWanted: () => boolean,
): Promise<void> {
  const urls = await Promise.all(
    pictures.map(picture => resolveMediaDisplayUrl(picture, { deferDiskCache: true }).catch(() => '')),
  )
  if (!urls[index] || !isWanted()) return
  await previewImages(urls.filter(Boolean), urls.slice(0, index).filter(Boolean).length)
}
