import { basename } from 'node:path'
import type { Where } from '../core/documents'
import type { Services } from '../core/services'
import { AppealPhotos, IdCardAppeals } from './records'

export const APPEAL_PHOTO_PATH = '/user/spouse/appeal/photos'

/** `store` puts the file under the key that it is given. Gives the photo's private path. */
export function keepAppealPhoto(
  { db, media }: Services,
  uid: number,
  extension: string,
  store: (key: string) => void,
): string {
  const key = media.newKey('private/appeals', `photo${extension}`)
  store(key)
  return db.collection(AppealPhotos).insert({ uid, key, url: `${APPEAL_PHOTO_PATH}/${basename(key)}` }).url
}

/** With their photos; `{}` for everybody's. Tells how many appeals there were. */
export function deleteAppeals({ db, media }: Services, whose: Where<{ uid: number }>): number {
  const photos = db.collection(AppealPhotos)
  for (const { key } of photos.find(whose)) media.delete(key)
  photos.delete(whose)
  return db.collection(IdCardAppeals).delete(whose)
}
