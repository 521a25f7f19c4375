/** What each picture was last shown from in this run: the same source comes up again without a blink. */
import { appEventBus } from '@/base/event-bus'
import {
  mediaDisplayMemoKey,
  normalizeMediaKey,
  parseMediaRef,
  signedUrlFor,
  type MediaRef,
  type MediaVariant,
} from '@/base/media-ref'
import { isSignedUrlFresh } from '../signing/media-urls'
import type { SignAnswer } from '../signing/sign-requests'

export const MEDIA_VARIANTS: readonly MediaVariant[] = ['full', 'gallery', 'list']

const sources = new Map<string, string>()

export function rememberDisplaySource(ref: MediaRef, variant: MediaVariant, source: string): void {
  sources.set(mediaDisplayMemoKey(ref.key, ref.updatedAt, variant), source)
}

/** The path or address that this version of the picture can be shown from at once, or "". */
export function peekSignedMediaUrl(value: unknown, { variant }: { variant?: MediaVariant } = {}): string {
  const ref = parseMediaRef(value)
  const source = (ref && sources.get(mediaDisplayMemoKey(ref.key, ref.updatedAt, variant))) ?? ''
  return isSignedUrlFresh(source) ? source : ''
}

/** A key forgets all versions and variants, a reference only its own version. */
export function forgetSignedMediaUrl(value: MediaRef | string, variant?: MediaVariant): void {
  if (typeof value === 'string') {
    for (const name of sources.keys()) if (name.startsWith(`${value.trim()}@`)) sources.delete(name)
  } else {
    for (const each of variant ? [variant] : MEDIA_VARIANTS) {
      sources.delete(mediaDisplayMemoKey(value.key, value.updatedAt, each))
    }
  }
}

/** Puts the addresses of a signing in place for these references, and tells pictures that still wait for one. */
export function seedMediaDisplayMemo(
  items: SignAnswer['items'],
  refs: readonly unknown[],
  variant: MediaVariant = 'full',
): void {
  if (items.length === 0) return
  const urls = new Map(items.map(({ key, signed }) => [key, signed]))
  for (const ref of refs.map(parseMediaRef)) {
    const url = ref && urls.get(normalizeMediaKey(ref.key))
    // What can still be shown stays, so that no picture loads twice.
    if (url && !peekSignedMediaUrl(ref, { variant })) rememberDisplaySource(ref, variant, signedUrlFor(ref, url))
  }
  appEventBus.emit('MEDIA_SRC_CACHE_SEEDED', { variant })
}
