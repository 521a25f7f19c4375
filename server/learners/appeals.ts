import { basename } from 'node:path'
import type { Where } from '../core/documents'
import { KEPT_AFTERWARDS_MS } from '../core/expiry'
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

/** ID cards and birth certificates are there for the decision. Photos of an appeal that was never sent go, too. */
export function endOldAppeals({ db, media }: Services): void {
  const [appeals, photos] = [db.collection(IdCardAppeals), db.collection(AppealPhotos)]
  const limit = Date.now() - KEPT_AFTERWARDS_MS
  const decided = appeals.find({ status: ['approved', 'rejected'] })
  appeals.delete({ id: decided.filter(each => (each.decidedAt ?? each.createdAt) < limit).map(({ id }) => id) })
  for (const { id, uid, key, url } of photos.find()) {
    const isNamed = appeals.find({ uid }).some(appeal => Object.values(appeal).includes(url))
    if (isNamed || media.updatedAt(key) > limit) continue
    media.delete(key)
    photos.delete({ id })
  }
}

/** With their photos; `{}` for everybody's. Tells how many appeals there were. */
export function deleteAppeals({ db, media }: Services, whose: Where<{ uid: number }>): number {
  const photos = db.collection(AppealPhotos)
  for (const { key } of photos.find(whose)) media.delete(key)
  photos.delete(whose)
  return db.collection(IdCardAppeals).delete(whose)
}
