/** The picture of a shared card. The chat app takes 20 KB at most. */
import { isApiUrl } from '@/api/base-url'
import { isRecord, scalarTextOrEmpty, toList, toRecord } from '@/base/fields'
import { isGalleryIntroVideoKey, isPhoneFile, isWebUrl, parseMediaRef, type MediaRef } from '@/base/media-ref'
import { findDisplaySource, resolveMediaDisplayUrl } from '@/media/cache/display'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import type { InstitutionRecord } from '@/model/institution/institution'
import { compressImage } from '@/phone/capture/images'
import { downloadFile } from '@/phone/network/http'
import { fileSize } from '@/phone/storage/files'
import { productSite } from './share-links'

export const DEFAULT_SHARE_THUMB = '/static/share/default-thumb.jpg'

const MAX_BYTES = 20_480
const DOWNLOAD_MS = 8000
/** Quality and width, from the best picture to one that always fits. */
const SMALLER = [
  [48, 280],
  [36, 220],
  [28, 180],
  [22, 140],
  [18, 120],
] as const

/** Gives the path of a picture that is small enough: the app's own one when `source` can't be had. */
export async function prepareShareThumb(source = ''): Promise<string> {
  if (isShipped(source)) return source
  const path = isUsable(source) ? await downloadShareThumb(source) : ''
  return (path && (await shrink(path).catch(() => ''))) || DEFAULT_SHARE_THUMB
}

async function shrink(path: string): Promise<string> {
  if ((await fileSize(path)) <= MAX_BYTES) return path
  for (const [quality, width] of SMALLER) {
    const smaller = await compressImage(path, { quality, width })
    if ((await fileSize(smaller)) <= MAX_BYTES) return smaller
  }
  return ''
}

/** Gives the path of the file, or "". What lies on this phone stays where it is. */
async function downloadShareThumb(url: string): Promise<string> {
  if (!isWebUrl(url)) return url
  const download = () => downloadFile({ url, timeout: DOWNLOAD_MS })
  const answer = await download()
    .catch(download)
    .catch(() => null)
  return answer?.tempFilePath ?? ''
}

const isShipped = (source: string) => /^(_www|\/?static)\//.test(source)

/** Not a "/static/" picture, which only stands in for a real one, nor the site's wide ones for link previews. */
function isUsable(source: string): boolean {
  if (!isWebUrl(source)) return isPhoneFile(source) || source.startsWith('_www/')
  return (source.startsWith('https:') || isApiUrl(source)) && !source.startsWith(`${productSite()}/app/og/`)
}

// --- of a school -------------------------------------------------------------------------------------------------------

/** The best picture that can be had without waiting, or "". `images` are those that its page shows. */
export function pickInstitutionShareThumb(inst: InstitutionRecord, images: readonly unknown[] = []): string {
  const { texts, refs } = imagesOf(inst, images)
  return [...texts, ...refs.map(ref => findDisplaySource(ref, 'gallery').source)].find(isUsable) ?? ''
}

async function resolveInstitutionShareThumb(inst: InstitutionRecord, images: readonly unknown[] = []): Promise<string> {
  const known = pickInstitutionShareThumb(inst, images)
  if (known) return known
  for (const ref of imagesOf(inst, images).refs.slice(0, 8)) {
    const source = await resolveMediaDisplayUrl(ref, { variant: 'gallery' }).catch(() => '')
    if (isUsable(source)) return source
  }
  return ''
}

/** Like `prepareShareThumb`. `thumb` is the picture that its page has in mind, if any. */
export async function prepareInstitutionShareThumb(
  inst: InstitutionRecord,
  images?: readonly unknown[],
  thumb = '',
): Promise<string> {
  return prepareShareThumb(isUsable(thumb) ? thumb : await resolveInstitutionShareThumb(inst, images))
}

const SINGLE_IMAGES = ['coverRef', 'cover', 'coverUrl', 'logoUrl', 'logo', 'poster', 'thumb']
const IMAGE_LISTS = ['homeImages', 'images', 'introImages']

/** Its pictures, the most telling ones first. Videos are left out. */
function imagesOf(inst: InstitutionRecord, images: readonly unknown[]): { texts: string[]; refs: MediaRef[] } {
  const record = toRecord(inst)
  const { coverRef, rawImg } = resolveInstitutionCover(record)
  const values = [
    coverRef ?? rawImg,
    ...images,
    ...SINGLE_IMAGES.map(name => record[name]),
    ...IMAGE_LISTS.flatMap(name => toList(record[name])),
  ]
  const refs = values.map(value => (isRecord(value) ? parseMediaRef(value) : null)).filter(ref => ref !== null)
  const texts = values.map(value => scalarTextOrEmpty(isRecord(value) ? value.url || value.src : value))
  return { refs: refs.filter(({ key }) => !isVideo(key)), texts: texts.filter(text => text && !isVideo(text)) }
}

function isVideo(source: string): boolean {
  return isGalleryIntroVideoKey(source) || /\.(mp4|mov|m3u8)(\?|$)/i.test(source)
}
