/** Addresses to show media by, without waiting for anything. */
import { buildApiUrl, rewriteLegacyApiHost } from '@/api/base-url'
import { isRecord, scalarTextOrEmpty, toText } from '@/base/fields'
import {
  isLocalOrStaticPath,
  isPhoneFile,
  isSignedUrl,
  isWebUrl,
  mediaKeyFromUrl,
  normalizeMediaValue,
  parseMediaJsonText,
  type MediaValue,
} from '@/base/media-ref'
import { rewriteBucketHostForRegion } from './region'

/** A signature that ends within this time isn't worth starting a download with. */
const FRESH_MARGIN_SECONDS = 600

/**
 * The best address met so far of each object. Answers sign the same object anew each time, and an image loads again
 * whenever its address changes, so the older address is kept for as long as it holds.
 */
const knownUrls = new Map<string, { url: string; expiresAt: number }>()

/** Unix seconds. */
function signedUrlExpiresAt(url: string): number | null {
  const seconds = Math.floor(Number(/[?&]Expires=([^&#]*)/.exec(url)?.[1]))
  return seconds > 0 ? seconds : null
}

export function isSignedUrlFresh(url: string, marginSec = FRESH_MARGIN_SECONDS): boolean {
  const expiresAt = isSignedUrl(url) ? signedUrlExpiresAt(url) : null
  return toText(url) !== '' && (expiresAt === null || Math.floor(Date.now() / 1000) < expiresAt - marginSec)
}

export function rememberSignedUrl(url: string): void {
  const address = url.trim()
  const key = isPhoneFile(address) ? '' : mediaKeyFromUrl(address)
  const expiresAt = signedUrlExpiresAt(address) ?? 0
  if (key && expiresAt >= (knownUrls.get(key)?.expiresAt ?? 0)) knownUrls.set(key, { url: address, expiresAt })
}

const queryOf = (url: string) => /\?.*/s.exec(url)?.[0] ?? ''

/** When both addresses lead to the same object, gives the one that is already on screen, as long as it holds. */
export function pickReusableSignedUrl(freshUrl: unknown, previousUrl: unknown = ''): string {
  const fresh = toText(freshUrl)
  const previous = toText(previousUrl)
  if (!fresh) return ''
  const key = mediaKeyFromUrl(fresh)
  // Stored records lose their signatures. Such an address must not take the place of one that can be read.
  // Any other query may name another file, as that of a spoken text does.
  const canStay = (url: string) => isSignedUrlFresh(url) && (isSignedUrl(url) || queryOf(url) === queryOf(fresh))
  const choices = [previous, knownUrls.get(key)?.url ?? '']
  const url = choices.find(choice => mediaKeyFromUrl(choice) === key && canStay(choice)) ?? fresh
  rememberSignedUrl(url)
  return url
}

export function freshestSignedUrl(url: unknown): string {
  return pickReusableSignedUrl(url)
}

/** The address of a file of the API server, of the media store, or of this phone. */
export function toAbsoluteMediaUrl(value: unknown): string {
  const url = rewriteLegacyApiHost(value)
  if (!url || isPhoneFile(url)) return url
  return freshestSignedUrl(rewriteBucketHostForRegion(isWebUrl(url) ? url : buildApiUrl(url)))
}

/** "" for a reference: that has no address until the server has signed one. */
export function resolveMediaUrlSync(value: unknown): string {
  const stored = parseMediaJsonText(value)
  const text = scalarTextOrEmpty(isRecord(stored) ? stored.key : stored)
  if (isLocalOrStaticPath(text) || isWebUrl(text)) return rewriteLegacyApiHost(text)
  return typeof stored === 'string' ? toAbsoluteMediaUrl(text) : ''
}

/** The source of an avatar or a chat image for `CachedImage`, which resolves references by itself. */
export function toMediaDisplaySrc(value: unknown): MediaValue {
  const media = normalizeMediaValue(parseMediaJsonText(value)) ?? ''
  return typeof media === 'string' ? toAbsoluteMediaUrl(media) : media
}
