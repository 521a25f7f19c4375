/** Addresses for single pictures. Those that are wanted at about the same time are signed together. */
import { isGalleryIntroVideoKey, normalizeMediaKey, type MediaRef, type MediaVariant } from '../base/media-ref'
import { localText } from '../locale/lookup'
import { mediaSignCoolDownMs, type SignOptions } from './sign-requests'
import {
  forgetRememberedSignedUrl,
  getRememberedSignedUrl,
  SIGN_PAUSE_MS,
  signBatchSize,
  signedUrlFor,
  signMediaKeys,
} from './signed-urls'

/**
 * Counted from the first wish. Later ones join the running timer without moving it.
 */
const GATHER_MS = 200
/**
 * Added only while a cool-down runs, so that the timer fires after its end and not right on it.
 */
const AFTER_COOL_DOWN_MS = 80

/**
 * One promise for all callers that wait for the same key, with its two settling functions kept so
 * that the batch can call them later.
 */
interface Wish {
  url: Promise<string>
  resolve: (url: string) => void
  reject: (error: unknown) => void
}

class SignBatch {
  private wishes = new Map<string, Wish>()
  /** Those that did not fit into the last request. They come after newer ones, which are on screen now. */
  private leftOver = new Map<string, Wish>()
  /**
   * Shared by the whole request: once a wish allows intro videos this stays set, and the last
   * region given wins. It is cleared only when a request leaves nothing over.
   */
  private options: SignOptions = {}
  private timer?: ReturnType<typeof setTimeout>
  private isSigning = false

  constructor(private readonly variant: MediaVariant) {}

  add(key: string, { allowGalleryIntroVideo, readRegion }: SignOptions): Promise<string> {
    if (allowGalleryIntroVideo) this.options.allowGalleryIntroVideo = true
    if (readRegion) this.options.readRegion = readRegion
    // A key that still waits keeps its promise. One that was left over moves among the newer
    // wishes and so goes out earlier.
    const wish = this.wishes.get(key) ?? this.leftOver.get(key) ?? makeWish()
    this.leftOver.delete(key)
    this.wishes.set(key, wish)
    this.plan(GATHER_MS)
    return wish.url
  }

  private plan(ms: number): void {
    // One timer or one request at a time per variant. Wishes that come during a request are
    // planned for at the end of `sign`.
    if (this.timer || this.isSigning) return
    const coolDown = mediaSignCoolDownMs()
    // Without a cool-down this waits `ms`; with 1000 ms of it left, 1080 ms.
    this.timer = setTimeout(() => void this.sign(), Math.max(ms, coolDown && coolDown + AFTER_COOL_DOWN_MS))
  }

  private async sign(): Promise<void> {
    // Cleared first, or `plan` would take the spent timer for a running one and return.
    this.timer = undefined
    // A cool-down may have begun after the timer was set. The wishes stay where they are until the
    // next try.
    if (mediaSignCoolDownMs()) return this.plan(GATHER_MS)
    const wishes = [...this.wishes, ...this.leftOver]
    const taken = wishes.slice(0, signBatchSize())
    // Both maps are replaced before the request is awaited, so wishes added meanwhile are not
    // lost. With 25 wishes and room for 20, five are left over.
    this.wishes = new Map()
    this.leftOver = new Map(wishes.slice(taken.length))
    const options = { ...this.options, variant: this.variant }
    if (this.leftOver.size === 0) this.options = {}

    this.isSigning = true
    try {
      const { items } = await signMediaKeys(
        taken.map(([key]) => key),
        options,
      )
      // Matched by key, so the order of the answer doesn't matter, and a key without an address
      // fails alone.
      const urls = new Map(items.map(({ key, signed }) => [key, signed]))
      for (const [key, { resolve, reject }] of taken) {
        const url = urls.get(key)
        if (url) resolve(url)
        else reject(new Error(localText(['签名结果为空', 'No address was signed'])))
      }
    } catch (error) {
      // A failed request rejects only the wishes it took; those left over are still tried.
      for (const [, { reject }] of taken) reject(error)
    }
    // Must come before `plan`, which does nothing while this is set.
    this.isSigning = false
    if (this.leftOver.size > 0) this.plan(SIGN_PAUSE_MS)
    else if (this.wishes.size > 0) this.plan(GATHER_MS)
  }
}

function makeWish(): Wish {
  const wish = {} as Wish
  // The executor runs at once, so both functions are in place before the wish is returned.
  wish.url = new Promise((resolve, reject) => Object.assign(wish, { resolve, reject }))
  return wish
}

const batches: Readonly<Record<MediaVariant, SignBatch>> = {
  full: new SignBatch('full'),
  list: new SignBatch('list'),
  gallery: new SignBatch('gallery'),
}

export async function signMediaKey(
  key: string,
  { variant = 'full', allowGalleryIntroVideo = true, readRegion }: SignOptions = {},
): Promise<string> {
  const name = normalizeMediaKey(key)
  if (!name) return ''
  return getRememberedSignedUrl(name, variant) || batches[variant].add(name, { allowGalleryIntroVideo, readRegion })
}

/** `renew`: the address that is remembered does not work. */
export async function signMediaRef(
  ref: MediaRef,
  { variant, readRegion, renew = false }: Pick<SignOptions, 'variant' | 'readRegion'> & { renew?: boolean } = {},
): Promise<string> {
  // Otherwise `signMediaKey` would find the remembered address and give it back.
  if (renew) forgetRememberedSignedUrl(ref.key, variant)
  const isIntroVideo = isGalleryIntroVideoKey(ref.key)
  // The flag is passed even when false, because `signMediaKey` allows intro videos by default. An
  // undefined variant becomes "full" there.
  const options = { variant, allowGalleryIntroVideo: isIntroVideo, readRegion: isIntroVideo ? readRegion : undefined }
  return signedUrlFor(ref, await signMediaKey(ref.key, options))
}
