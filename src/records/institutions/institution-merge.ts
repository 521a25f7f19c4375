/** An institution's record as it comes in anew, over the one that pages already show. */
import { isRecord, toRecord, type LooseRecord } from '@/base/fields'
import {
  mediaListFields,
  rememberRecordSignedUrls,
  reuseMediaList,
  reuseMediaValue,
  reuseNestedMediaUrls,
  singleMediaFields,
} from '@/media/cache/record-media'
import { ALBUM_TAG, isLiveGalleryVideo } from '@/model/gallery/gallery-video'

/** What the fresh record holds counts, also when it is empty. Pictures that are still the same stay on screen. */
export function mergeInstitutionRecord<T extends object | null | undefined>(fresh: T, cached?: object | null): T {
  if (!isRecord(fresh)) return fresh
  const before = toRecord(cached)
  const merged: Record<string, unknown> = { ...before, ...fresh }
  // A light record leaves these lists out, and the cached ones may be of another day.
  if ('hasTeachersContent' in fresh && !('teachers' in fresh)) delete merged.teachers
  if ('hasTeachingMaterialsContent' in fresh && !('teachingMaterials' in fresh)) delete merged.teachingMaterials
  for (const name of mediaListFields) {
    if (Array.isArray(fresh[name])) merged[name] = reuseMediaList(fresh[name], before[name])
  }
  for (const name of singleMediaFields) {
    if (fresh[name]) merged[name] = reuseMediaValue(fresh[name], before[name])
  }
  for (const name of ['enrollmentConfig', 'enrollmentConfigList', 'enrollmentCalendar']) {
    if (fresh[name]) merged[name] = copyJson(fresh[name])
  }
  // A row of a list knows less of the classes than the school's own record.
  const [classes, known] = [toRecord(fresh.enrollmentConfig), toRecord(before.enrollmentConfig)]
  if (classes.isBrief && known.classes && !known.isBrief) merged.enrollmentConfig = known
  mergeGalleryVideoFields(merged, fresh)
  delete merged.ratingNum
  reuseNestedMediaUrls(merged, before)
  rememberRecordSignedUrls(merged)
  return merged as T
}

function copyJson(value: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(value))
  } catch {
    return value
  }
}

/** Takes over what the fresh record says about videos; one that it doesn't mention is still there. */
function mergeGalleryVideoFields(
  merged: Record<string, unknown> | null | undefined,
  fresh: LooseRecord | null | undefined,
): void {
  if (!merged || !fresh) return
  const { hasGalleryIntroVideo, galleryIntroVideo, galleryTagVideos } = fresh
  const videos = toRecord(galleryTagVideos)
  const albumVideos = [ALBUM_TAG, '机构', ''].map(tag => videos[tag])
  if ('galleryIntroVideo' in fresh) merged.galleryIntroVideo = galleryIntroVideo
  if ('galleryTagVideos' in fresh) merged.galleryTagVideos = { ...videos }
  if (hasGalleryIntroVideo === true || [galleryIntroVideo, ...albumVideos].some(isLiveGalleryVideo)) {
    merged.hasGalleryIntroVideo = true
  } else if (hasGalleryIntroVideo === false) {
    merged.hasGalleryIntroVideo = false
    if ('galleryIntroVideo' in fresh) delete merged.galleryIntroVideoRestoreBackup
  }
}
