/** Signed addresses of media, remembered for this run. */
import { readAccessToken } from '@/api/tokens'
import { parseMediaRefOrKey, signedUrlMemoryKey, type MediaVariant } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { isSignedUrlFresh } from './media-urls'
import {
  isMediaSignCoolingDown,
  keysToSign,
  signMediaKeysWithRetry,
  type SignAnswer,
  type SignOptions,
} from './sign-requests'

export const SIGN_PAUSE_MS = 600

const signedUrls = new Map<string, string>()

/** How many keys the server takes at once. */
export function signBatchSize(): number {
  return readAccessToken() ? 40 : 10
}

export function getRememberedSignedUrl(key: string, variant?: MediaVariant): string {
  const url = signedUrls.get(signedUrlMemoryKey(key, variant)) ?? ''
  return isSignedUrlFresh(url) ? url : ''
}

export function rememberSignedKey({ key, signed }: SignAnswer['items'][number], variant?: MediaVariant): void {
  signedUrls.set(signedUrlMemoryKey(key, variant), signed)
}

export function forgetRememberedSignedUrl(key: string, variant?: MediaVariant): void {
  signedUrls.delete(signedUrlMemoryKey(key, variant))
}

/** Signs any number of keys and remembers what comes back. */
export async function signMediaKeys(
  values: readonly unknown[],
  { ignoreCooldown = false, ...options }: SignOptions & { ignoreCooldown?: boolean } = {},
): Promise<SignAnswer> {
  if (!ignoreCooldown && isMediaSignCoolingDown()) return { items: [], skipped: 'cooldown' }
  const keys = keysToSign(values, options)
  const size = signBatchSize()
  const items: SignAnswer['items'] = []
  for (let start = 0; start < keys.length; start += size) {
    if (start > 0) await sleepMs(SIGN_PAUSE_MS)
    const answer = await signMediaKeysWithRetry(keys.slice(start, start + size), options)
    for (const item of answer.items) rememberSignedKey(item, options.variant)
    items.push(...answer.items)
  }
  return { items }
}

/** Signs those that have no address yet. */
export async function signMissingMediaKeys(
  values: readonly unknown[],
  options: { variant?: MediaVariant; ignoreCooldown?: boolean } = {},
): Promise<SignAnswer> {
  const hasUrl = (value: unknown) => getRememberedSignedUrl(parseMediaRefOrKey(value)?.key ?? '', options.variant)
  return signMediaKeys(
    values.filter(value => !hasUrl(value)),
    options,
  )
}
