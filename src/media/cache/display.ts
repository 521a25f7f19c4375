/** Finds for any media value what an image or a player can load: a file of this phone, else a signed address. */
import { ApiError } from '@/api/api-error'
import { buildApiUrl, rewriteLegacyApiHost } from '@/api/base-url'
import { toText } from '@/base/fields'
import {
  isLocalOrStaticPath,
  isPhoneFile,
  isPrivateApiMediaPath,
  isWebUrl,
  normalizeMediaVariant,
  parseMediaRef,
  parseMediaRefFromValue,
  parseMediaRefOrKey,
  signedUrlFor,
  type MediaRef,
  type MediaRegion,
  type MediaVariant,
} from '@/base/media-ref'
import { resolveMediaUrlSync, toAbsoluteMediaUrl } from '../signing/media-urls'
import { downloadPrivateMedia } from '../signing/private-media'
import { signMediaRef } from '../signing/sign-batches'
import { getRememberedSignedUrl } from '../signing/signed-urls'
import { currentMediaDiskEntry, getMediaDiskEntry, getValidMediaDiskCopy, touchMediaDiskEntry } from './disk-cache'
import { MEDIA_VARIANTS, peekSignedMediaUrl, rememberDisplaySource } from './display-memo'
import { enqueueMediaDownload, queueMediaDownload } from './downloads'

interface DisplayOptions {
  variant?: MediaVariant
  /** Past what is remembered or kept: that did not work. */
  force?: boolean
  /** Where a gallery video is read from. */
  readRegion?: MediaRegion
}

interface KnownSource {
  source: string
  /** False for an older version or another size, which only stands in until the wanted one is there. */
  isExact: boolean
}

/** What a picture can be shown from at once; its source is "" when this phone never saw it. */
export function findDisplaySource(ref: MediaRef, variant: MediaVariant): KnownSource {
  const copy = currentMediaDiskEntry(ref, variant)
  const exact =
    peekSignedMediaUrl(ref, { variant }) ||
    copy?.localPath ||
    signedUrlFor(ref, getRememberedSignedUrl(ref.key, variant))
  if (copy) touchMediaDiskEntry(copy.key, copy.variant)
  if (exact) return { source: exact, isExact: true }
  const others = MEDIA_VARIANTS.map(
    each => peekSignedMediaUrl(ref, { variant: each }) || getMediaDiskEntry(ref.key, each)?.localPath,
  )
  return { source: others.find(Boolean) ?? '', isExact: false }
}

/** For places that show an address of their own, such as a chat's preview. `fallbackPath` is a file of this phone. */
export function resolveCachedMediaSrc(value: unknown, fallbackPath = ''): string {
  const ref = parseMediaRefFromValue(value)
  const copy = ref && getMediaDiskEntry(ref.key)?.localPath
  return copy || resolveMediaUrlSync(value) || (isLocalOrStaticPath(fallbackPath) ? fallbackPath.trim() : '')
}

/** Rejects when the server signs nothing, or when a file that is required can't be had. */
export async function resolveMediaDisplayUrl(
  value: unknown,
  options: DisplayOptions & {
    /** Only a file of this phone will do. */
    requireLocal?: boolean
    /** An address is enough, no copy is made. By default so for the small variants. */
    deferDiskCache?: boolean
  } = {},
): Promise<string> {
  const text = toText(value)
  if (isPrivateApiMediaPath(text)) return downloadPrivateMedia(text)
  if (isPhoneFile(text)) return text
  if (isWebUrl(text)) return rewriteLegacyApiHost(text)
  const ref = parseMediaRefOrKey(parseMediaRef(value))
  if (!ref) return toAbsoluteMediaUrl(text)

  const variant = normalizeMediaVariant(options.variant)
  const { force = false, requireLocal = false, deferDiskCache = variant !== 'full' } = options
  const known = force ? '' : peekSignedMediaUrl(ref, { variant })
  if (known && !isWebUrl(known)) return known
  const source = requireLocal
    ? await ensureMediaLocalFile(ref, { ...options, variant })
    : await getMediaDisplayUrl(ref, { ...options, variant, deferDiskCache: deferDiskCache && !force })
  if (!isWebUrl(source)) rememberDisplaySource(ref, variant, source)
  return source
}

async function getMediaDisplayUrl(
  ref: MediaRef,
  { deferDiskCache = false, ...options }: DisplayOptions & { deferDiskCache?: boolean } = {},
): Promise<string> {
  const copy = await getValidMediaDiskCopy(ref, options)
  if (copy) return copy
  const url = await signMediaRef(ref, { ...options, renew: options.force })
  if (!deferDiskCache) queueMediaDownload(ref, url, options.variant)
  return url
}

/** For all that needs the file itself: playing, sharing, saving. */
async function ensureMediaLocalFile(
  ref: MediaRef,
  { retry = true, ...options }: DisplayOptions & { retry?: boolean } = {},
): Promise<string> {
  const copy = await getValidMediaDiskCopy(ref, options)
  if (copy) return copy
  const url = await signMediaRef(ref, { ...options, renew: options.force })
  return enqueueMediaDownload(ref, url, options.variant).catch(async (error: unknown) => {
    if (!isRefusal(error)) throw error
    // The API server may still have the object that the media store refuses.
    const copyUrl = buildApiUrl(`/uploads/${ref.key}`)
    const path = await enqueueMediaDownload(ref, copyUrl, options.variant).catch(() => '')
    if (path) return path
    if (!retry) throw error
    return ensureMediaLocalFile(ref, { variant: options.variant, force: true, retry: false })
  })
}

function isRefusal(error: unknown): boolean {
  return error instanceof ApiError && (error.statusCode === 401 || error.statusCode === 403)
}
