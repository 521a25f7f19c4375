/**
 * Pictures, voices and videos as records name them: a `MediaRef`, in older data an address.
 * Nothing here asks the server for anything.
 */
import { isRecord, scalarTextOrEmpty, toList, toNumber, toText } from './fields'
import { MEDIA_HOST_SETTINGS, MEDIA_STORE_DOMAIN_SETTING } from './settings'

/** An object of the media store. */
export interface MediaRef {
  key: string
  /** Version of the object (ms); 0 when nobody told it. Copies of an older version are stale. */
  updatedAt: number
}

export type MediaValue = MediaRef | string

/** The whole picture, a small one for list cards, or the one for gallery grids. */
export type MediaVariant = 'full' | 'list' | 'gallery'

/** The side of the world where a file lies or is read: mainland China, or overseas. */
export type MediaRegion = 'cn' | 'intl'

export function normalizeMediaVariant(variant: unknown): MediaVariant {
  const text = toText(variant).toLowerCase()
  return text === 'list' || text === 'gallery' ? text : 'full'
}

const BUCKET_PREFIXES = Object.values(MEDIA_HOST_SETTINGS)
  .filter(Boolean)
  .map(host => `${host}/`)

export function isWebUrl(text: string): boolean {
  return /^https?:\/\//i.test(text.trim())
}

/** A file that lies on this phone, or a picture that the address itself holds. */
export function isPhoneFile(text: string): boolean {
  return /^(wxfile:|file:|blob:|data:|_doc\/|\/(storage|data|var)\/)/i.test(text.trim())
}

/** A file that the API server gives only to its owner and to staff. It is fetched with the token and never signed. */
export function isPrivateApiMediaPath(text: string): boolean {
  const path = text.trim()
  return /^\/(user|admin|merchant)\//i.test(path) || (/^\/(?!\/)/.test(path) && path.includes('/proof/'))
}

export function isLocalOrStaticPath(text: string): boolean {
  const path = text.trim()
  return isPhoneFile(path) || /^\/(?!(user|admin|merchant)\/)/i.test(path)
}

export function isSignedUrl(text: string): boolean {
  return /[?&](Signature|OSSAccessKeyId)=/i.test(text)
}

export function isRemoteMediaUrl(text: string): boolean {
  const url = text.trim()
  if (!url || isPhoneFile(url)) return false
  return isSignedUrl(url) || url.includes('/uploads/') || isBucketUrl(url)
}

function isBucketUrl(url: string): boolean {
  if (BUCKET_PREFIXES.some(prefix => url.startsWith(prefix))) return true
  const host = /^https?:\/\/([^/:?#]+)/i.exec(url)?.[1] ?? ''
  return Boolean(MEDIA_STORE_DOMAIN_SETTING) && host.toLowerCase().endsWith(`.${MEDIA_STORE_DOMAIN_SETTING}`)
}

/** Renditions and posters of gallery videos. They are signed only for those who ask for them. */
export function isGalleryIntroVideoKey(key: string): boolean {
  return /^(staging\/mp4\/720p|720p|poster|staging\/orig)\//i.test(normalizeMediaKey(key))
}

export function normalizeMediaKey(value: unknown): string {
  return toText(value).replace(/^\/+/, '')
}

/** The object that a media address leads to, without the signature. A bare key stays as it is. */
export function mediaKeyFromUrl(url: string): string {
  const address = url.trim().replace(/\?.*$/s, '')
  const bucket = BUCKET_PREFIXES.find(prefix => address.startsWith(prefix))
  if (bucket) return address.slice(bucket.length)
  const upload = address.indexOf('/uploads/')
  if (upload >= 0) return address.slice(upload + '/uploads/'.length)
  return address.replace(/^https?:\/\/[^/]*\/*/i, '')
}

/** Names the copies on disk. */
export function mediaDiskIndexKey(key: unknown, variant?: unknown): string {
  return joinKey(key, variantMark(variant))
}

/** Names what is on screen: a new version is another picture. */
export function mediaDisplayMemoKey(key: unknown, updatedAt?: unknown, variant?: unknown): string {
  return joinKey(key, `@${toNumber(updatedAt) ?? 0}${variantMark(variant)}`)
}

/** Names a signing or a download under way, so that nobody starts it twice. */
export function mediaWorkKey(ref: MediaRef, variant?: unknown): string {
  return joinKey(ref.key, `@${toNumber(ref.updatedAt) ?? 0}@${normalizeMediaVariant(variant)}`)
}

export function signedUrlMemoryKey(key: unknown, variant?: unknown): string {
  return joinKey(key, `@${normalizeMediaVariant(variant)}`)
}

function variantMark(variant: unknown): string {
  const name = normalizeMediaVariant(variant)
  return name === 'full' ? '' : `@${name}`
}

function joinKey(key: unknown, mark: string): string {
  const name = normalizeMediaKey(key)
  return name && name + mark
}

/** Strict: a reference, or the address of an object in the media store. */
export function parseMediaRef(value: unknown): MediaRef | null {
  if (isRecord(value)) {
    const key = typeof value.key === 'string' ? value.key.trim() : ''
    return key ? { key, updatedAt: toNumber(value.updatedAt) ?? 0 } : null
  }
  if (typeof value !== 'string' || isPrivateApiMediaPath(value) || !isRemoteMediaUrl(value)) return null
  const key = mediaKeyFromUrl(value)
  return key ? { key, updatedAt: 0 } : null
}

/** Lenient: also a bare key. */
export function parseMediaRefOrKey(value: unknown): MediaRef | null {
  const ref = parseMediaRef(value) ?? { key: bareKey(value), updatedAt: 0 }
  const key = normalizeMediaKey(isWebUrl(ref.key) ? mediaKeyFromUrl(ref.key) : ref.key)
  return key && !isPrivateApiMediaPath(`/${key}`) ? { key, updatedAt: ref.updatedAt } : null
}

function bareKey(value: unknown): string {
  const text = typeof value === 'string' ? scalarTextOrEmpty(value) : ''
  return isPhoneFile(text) || isWebUrl(text) || isPrivateApiMediaPath(text) ? '' : text
}

/** The form in which records keep media. */
export function normalizeMediaValue(value: unknown): MediaValue | null {
  return parseMediaRef(value) ?? ((typeof value === 'string' && scalarTextOrEmpty(value)) || null)
}

export function coerceMediaValueOrEmpty(value: unknown): MediaValue {
  return normalizeMediaValue(value) ?? ''
}

/** A text that holds a record as JSON becomes that record; everything else stays. */
export function parseMediaJsonText(value: unknown): unknown {
  if (typeof value !== 'string' || !value.trimStart().startsWith('{')) return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

export function parseMediaRefFromValue(value: unknown): MediaRef | null {
  return parseMediaRef(parseMediaJsonText(value))
}

export function mediaRefKey(value: unknown): string {
  return parseMediaRef(value)?.key ?? ''
}

/** The key to ask the server's signature for; "" for what needs none or mustn't have one. */
export function signableMediaKey(value: unknown): string {
  const stored = scalarTextOrEmpty(isRecord(value) ? value.key : value)
  if (isPrivateApiMediaPath(stored) || isPhoneFile(stored)) return ''
  const key = parseMediaRefOrKey(value)?.key ?? normalizeMediaKey(mediaKeyFromUrl(stored))
  return isGalleryIntroVideoKey(key) ? '' : key
}

export function signableMediaKeys(values: readonly unknown[]): string[] {
  return [...new Set(values.map(signableMediaKey))].filter(Boolean)
}

/** Each object once, in its newest version. The intro video is left out: it is signed on its own. */
export function collectMediaRefs(value: unknown): MediaRef[] {
  const refs = new Map<string, MediaRef>()
  const visit = (part: unknown): void => {
    const ref = parseMediaRef(part)
    if (ref) {
      if (ref.updatedAt >= (refs.get(ref.key)?.updatedAt ?? -Infinity)) refs.set(ref.key, ref)
    } else if (isRecord(part)) {
      for (const name in part) if (name !== 'galleryIntroVideo') visit(part[name])
    } else toList(part).forEach(visit)
  }
  visit(value)
  return [...refs.values()]
}

export function collectMediaUrls(value: unknown): string[] {
  const urls = new Set<string>()
  const visit = (part: unknown): void => {
    if (typeof part === 'string') {
      if (isRemoteMediaUrl(part)) urls.add(part.trim())
    } else if (typeof part === 'object' && part !== null) Object.values(part).forEach(visit)
  }
  visit(value)
  return [...urls]
}

/** The version goes along, so that no cache takes the picture that lay there before for this one. */
export function signedUrlFor({ updatedAt }: MediaRef, url: string): string {
  return url && updatedAt ? `${url}${url.includes('?') ? '&' : '?'}v=${updatedAt}` : url
}
