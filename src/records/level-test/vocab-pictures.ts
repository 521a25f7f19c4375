import type { MediaRef } from '@/base/media-ref'
import { staticPathToMediaRef } from '@/media/signing/static-pictures'
import { isVocabImageUrl } from '@/model/level-test/pictures/picture-hints'

/** What a picture component can show of a picture hint; null for an emoji. */
export function resolveVocabImageRef(hint: string): MediaRef | string | null {
  const value = hint.trim()
  if (!isVocabImageUrl(value)) return null
  return value.startsWith('/static/') ? staticPathToMediaRef(value) : value
}
