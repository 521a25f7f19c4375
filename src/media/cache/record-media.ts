/**
 * What is on screen stays when a record comes in anew: the server signs the same pictures differently each time, and
 * an image loads again whenever its address or its reference is another one.
 */
import { isRecord, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { isRemoteMediaUrl, type MediaRef, type MediaValue } from '@/base/media-ref'
import { freshestSignedUrl, pickReusableSignedUrl, rememberSignedUrl } from '../signing/media-urls'

/** Fields of institutions that hold lists of media. */
export const mediaListFields: readonly string[] = ['homeImages', 'images', 'introImages', 'videos', 'galleryThumbRefs']

export const singleMediaFields: readonly string[] = [
  'avatar',
  'avatarUrl',
  'audioUrl',
  'introAudio',
  'introAudioBackup',
  'cover',
  'coverRef',
  'cover_image',
  'coverImage',
  'imageUrl',
  'senderAvatar',
  'userAvatarUrl',
  'effectiveDisplayAvatarUrl',
  'displayAvatarUrl',
  'defaultAgentAvatarUrl',
]

type Fields = Record<string, unknown>

function isMediaRefObject(value: unknown): value is MediaRef {
  return isRecord(value) && typeof value.key === 'string' && value.key.trim() !== ''
}

/** The previous value where both mean the same version of the same object. */
export function reuseMediaValue(fresh: unknown, previous: unknown): MediaValue {
  if (!isMediaRefObject(fresh)) return pickReusableSignedUrl(fresh, previous)
  const isSame = isMediaRefObject(previous) && previous.key === fresh.key
  return isSame && Number(previous.updatedAt) === Number(fresh.updatedAt) ? previous : fresh
}

export function reuseMediaList(fresh: unknown, previous: unknown): MediaValue[] {
  const before = toList(previous)
  return toList(fresh).map((value, index) => reuseMediaValue(value, before[index]))
}

/** A deep copy in which each text has gone through `change`, together with the text at the same place before. */
function mapTexts(value: unknown, previous: unknown, change: (text: string, before: unknown) => string): unknown {
  if (typeof value === 'string') return change(value, previous)
  if (Array.isArray(value)) {
    const before = toList(previous)
    return value.map((item, index) => mapTexts(item, before[index], change))
  }
  if (!isRecord(value)) return value
  const before = toRecord(previous)
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, mapTexts(part, before[name], change)]))
}

/** For any record with addresses in it. */
export function reuseSignedMediaUrls<T>(fresh: T, previous: unknown): T {
  const reuse = (text: string, before: unknown) => (isRemoteMediaUrl(text) ? pickReusableSignedUrl(text, before) : text)
  return mapTexts(fresh, previous, reuse) as T
}

/** Each record against the one of the same id. */
export function reuseSignedMediaUrlsInList<T>(freshList: readonly T[] | null | undefined, previousList: unknown): T[] {
  const idOf = (record: unknown) => toNumber(toRecord(record).id)
  const previous = new Map(toList(previousList).map(record => [idOf(record), record]))
  return toList(freshList).map(record => reuseSignedMediaUrls(record, idOf(record) && previous.get(idOf(record))))
}

/** Puts the addresses of a renewal into a copy of the value. */
export function applySignedUrls<T>(value: T, items: readonly { raw?: unknown; signed?: unknown }[]): T {
  const signedUrls = new Map(toList(items).map(({ raw, signed }) => [toText(raw), toText(signed)]))
  for (const { signed } of toList(items)) rememberSignedUrl(toText(signed))
  const renew = (text: string) =>
    signedUrls.get(text.trim()) || (isRemoteMediaUrl(text) ? freshestSignedUrl(text) : text)
  return mapTexts(value, null, renew) as T
}

/** Notes the addresses of a record that is about to be shown, and mends those that are about to expire. */
export function rememberRecordSignedUrls(record: unknown): void {
  if (!isRecord(record)) return
  const values = [
    ...mediaListFields.flatMap(name => toList(record[name])),
    ...singleMediaFields.map(name => record[name]),
  ]
  for (const value of values) if (typeof value === 'string') rememberSignedUrl(value)
  reuseNestedMediaUrls(record, record)
}

/** Changes the target's certificates, teachers and materials, place by place against those of `previous`. */
export function reuseNestedMediaUrls(target: Fields, previous: LooseRecord): void {
  const replace = (list: string, change: (entry: Fields, before: LooseRecord) => Fields) => {
    const [entries, before] = [target[list], previous[list]]
    if (!Array.isArray(entries) || !Array.isArray(before)) return
    target[list] = entries.map((entry, index) => (isRecord(entry) ? change(entry, toRecord(before[index])) : entry))
  }
  replace('certTags', (tag, before) => reuseFields(tag, before, ['img']))
  replace('teachers', (teacher, before) => reuseFields(teacher, before, ['avatar', 'introAudio', 'introAudioBackup']))
  replace('teachingMaterials', (material, before) =>
    Array.isArray(material.images) ? { ...material, images: reuseMediaList(material.images, before.images) } : material,
  )
}

/** Gives the same object when nothing changes. */
function reuseFields(record: Fields, previous: LooseRecord, names: readonly string[]): Fields {
  const reused = names.filter(name => record[name]).map(name => [name, reuseMediaValue(record[name], previous[name])])
  return reused.every(([name, value]) => record[name as string] === value)
    ? record
    : { ...record, ...Object.fromEntries(reused) }
}
