/** The pictures that a start begins with. The next one has them in hand before it draws anything. */
import { toList, toText } from '@/base/fields'
import { mediaDiskIndexKey, type MediaRef, type MediaVariant } from '@/base/media-ref'
import { keepPicturesReady } from '@/phone/capture/images'
import { storage } from '@/phone/storage/storage'
import { getMediaDiskEntry } from './disk-cache'

const KEY = 'media_first_pictures_v1'
const START_MS = 5_000
const MAX = 16

const startedAt = Date.now()
const names = new Set<string>()

export function readyFirstPictures(): void {
  const paths = toList(storage.get(KEY)).map(name => getMediaDiskEntry(toText(name))?.localPath ?? '')
  keepPicturesReady(paths.filter(Boolean), START_MS)
}

export function noteFirstPicture({ key }: MediaRef, variant: MediaVariant): void {
  if (Date.now() > startedAt + START_MS || names.size === MAX) return
  names.add(mediaDiskIndexKey(key, variant))
  storage.set(KEY, [...names])
}
