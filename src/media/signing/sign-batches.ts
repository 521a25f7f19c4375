/** Addresses for single pictures. Those that are wanted at about the same time are signed together. */
import {
  isGalleryIntroVideoKey,
  normalizeMediaKey,
  signedUrlFor,
  type MediaRef,
  type MediaVariant,
} from '@/base/media-ref'
import { localText } from '@/locale/lookup'
import { mediaSignCoolDownMs, type SignOptions } from './sign-requests'
import {
  forgetRememberedSignedUrl,
  getRememberedSignedUrl,
  SIGN_PAUSE_MS,
  signBatchSize,
  signMediaKeys,
} from './signed-urls'

const GATHER_MS = 200
const AFTER_COOL_DOWN_MS = 80

interface Wish {
  url: Promise<string>
  /** There was no room for it in the last request. */
  isLate: boolean
  resolve: (url: string) => void
  reject: (error: unknown) => void
}

class SignBatch {
  private readonly wishes = new Map<string, Wish>()
  /** The keys of the request that is under way. */
  private signing = new Map<string, Wish>()
  private options: SignOptions = {}
  private timer?: ReturnType<typeof setTimeout>

  constructor(private readonly variant: MediaVariant) {}

  add(key: string, { allowGalleryIntroVideo, readRegion }: SignOptions): Promise<string> {
    const underWay = this.signing.get(key)
    if (underWay) return underWay.url
    if (allowGalleryIntroVideo) this.options.allowGalleryIntroVideo = true
    if (readRegion) this.options.readRegion = readRegion
    const wish = this.wishes.get(key) ?? makeWish()
    wish.isLate = false
    this.wishes.set(key, wish)
    this.plan(GATHER_MS)
    return wish.url
  }

  private plan(ms: number): void {
    if (this.timer || this.signing.size > 0) return
    const coolDown = mediaSignCoolDownMs()
    this.timer = setTimeout(() => void this.sign(), Math.max(ms, coolDown && coolDown + AFTER_COOL_DOWN_MS))
  }

  private async sign(): Promise<void> {
    this.timer = undefined
    if (mediaSignCoolDownMs()) return this.plan(GATHER_MS)
    // Newer ones first: after a long scroll those are the pictures on screen.
    const late = [...this.wishes].sort(([, a], [, b]) => Number(a.isLate) - Number(b.isLate))
    const taken = late.splice(0, signBatchSize())
    for (const [key] of taken) this.wishes.delete(key)
    for (const [, wish] of late) wish.isLate = true
    const options = { ...this.options, variant: this.variant }
    if (late.length === 0) this.options = {}

    this.signing = new Map(taken)
    try {
      const { items } = await signMediaKeys(
        taken.map(([key]) => key),
        options,
      )
      const urls = new Map(items.map(({ key, signed }) => [key, signed]))
      for (const [key, { resolve, reject }] of taken) {
        const url = urls.get(key)
        if (url) resolve(url)
        else reject(new Error(localText(['签名结果为空', 'No address was signed'])))
      }
    } catch (error) {
      for (const [, { reject }] of taken) reject(error)
    }
    this.signing.clear()
    if (this.wishes.size > 0) this.plan(late.length > 0 ? SIGN_PAUSE_MS : GATHER_MS)
  }
}

function makeWish(): Wish {
  const wish = {} as Wish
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
  if (renew) forgetRememberedSignedUrl(ref.key, variant)
  const isIntroVideo = isGalleryIntroVideoKey(ref.key)
  const options = { variant, allowGalleryIntroVideo: isIntroVideo, readRegion: isIntroVideo ? readRegion : undefined }
  return signedUrlFor(ref, await signMediaKey(ref.key, options))
}
