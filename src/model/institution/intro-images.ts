/** Up to eight pictures below an institution's introduction, and their places in the editor. */
import { isRecord, toList, toRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, normalizeMediaValue, type MediaValue } from '@/base/media-ref'

export interface IntroImageSlot {
  slotLabel: string
  url: MediaValue
}

const MAX_INTRO_IMAGES = 8

const labelOf = (index: number) => `第${index + 1}张`

/** An address stays as it was typed or uploaded until it is saved. */
function urlOf(slot: unknown): MediaValue {
  const { url } = toRecord(slot)
  return typeof url === 'string' ? url.trim() : coerceMediaValueOrEmpty(url)
}

export function normalizeIntroImageRefs(list: unknown): MediaValue[] {
  return toList(list)
    .map(normalizeMediaValue)
    .filter(value => value !== null)
    .slice(0, MAX_INTRO_IMAGES)
}

export function introImageSlotsFromRefs(refs: readonly MediaValue[]): IntroImageSlot[] {
  return buildIntroImageSlots(normalizeIntroImageRefs(refs).map(url => ({ url })))
}

/** The filled ones first. An empty slot of `previous` keeps what the editor noted on it. */
export function buildIntroImageSlots(filled: unknown, previous?: unknown): IntroImageSlot[] {
  const urls = toList(filled).map(urlOf).filter(Boolean)
  return Array.from({ length: MAX_INTRO_IMAGES }, (_, index) => {
    const before = toList(previous)[index]
    const kept = !urls[index] && isRecord(before) && !urlOf(before) ? before : {}
    return { ...kept, slotLabel: labelOf(index), url: urls[index] ?? '' }
  })
}

/** Closes the gaps. */
export function packIntroImageSlots(slots: unknown): IntroImageSlot[] {
  return buildIntroImageSlots(slots, slots)
}

export function introSlotsToImageList(slots: unknown): MediaValue[] {
  return normalizeIntroImageRefs(toList(slots).slice(0, MAX_INTRO_IMAGES).map(urlOf))
}

export function remainingIntroImageCapacity(slots: readonly IntroImageSlot[]): number {
  return Math.max(0, MAX_INTRO_IMAGES - slots.filter(urlOf).length)
}
