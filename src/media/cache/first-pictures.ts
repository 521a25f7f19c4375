/** The pictures that a start begins with. The next one has them in hand before it draws anything. */
import { toList, toText } from '@/base/fields'
import { mediaDiskIndexKey, type MediaRef, type MediaVariant } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { keepPicturesReady } from '@/phone/capture/ready-pictures'
import { storage } from '@/phone/storage/storage'
import { getMediaDiskEntry } from './disk-cache'

const KEY = 'media_first_pictures_v1'
const START_MS = 5_000
const MAX = 16
/** A first page may have no picture at all. */
const WAIT_FOR_PICTURE_MS = 3_000

const startedAt = Date.now()
const names = new Set<string>()

let noteShown = () => {}
const shown = new Promise<void>(resolve => (noteShown = resolve))

/** For code that is loaded ahead: on a slow line it would hold up the picture that a person is waiting for. */
export function afterFirstPicture(task: () => void): void {
  void Promise.race([shown, sleepMs(WAIT_FOR_PICTURE_MS)]).then(task)
}

export function readyFirstPictures(): void {
  const paths = toList(storage.get(KEY)).map(name => getMediaDiskEntry(toText(name))?.localPath ?? '')
  keepPicturesReady(paths.filter(Boolean), START_MS)
}

export function noteFirstPicture({ key }: MediaRef, variant: MediaVariant): void {
  noteShown()
  if (Date.now() > startedAt + START_MS || names.size === MAX) return
  names.add(mediaDiskIndexKey(key, variant))
  storage.set(KEY, [...names])
}
