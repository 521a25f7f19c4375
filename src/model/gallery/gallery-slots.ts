/** The 48 places of a gallery in its editor. A picture that is taken out stays in its place until the form is saved. */
import { toList, toRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, mediaRefKey, type MediaValue } from '@/base/media-ref'
import { normalizeFocusPoint, toFocusFields, type FocusFields, type FocusPoint } from './focus-point'
import { isAlbumGalleryTag, normalizeGalleryTagText } from './gallery-tags'
import { ALBUM_TAG } from './gallery-video'

/** What comes back when a removal is undone. */
export interface GalleryRestoreBackup extends FocusFields {
  url: MediaValue
  tag: string
}

export interface GallerySlot extends FocusFields {
  slotLabel: string
  tag: string
  url: MediaValue
  pendingDelete: boolean
  restoreBackup: GalleryRestoreBackup | null
  /** A new picture stands in the place of one that is to go. */
  _galleryReplaced?: boolean
}

/** What is left out is as in an empty place. */
type SlotFields = Partial<GallerySlot>

export interface FilledGallerySlot {
  slot: GallerySlot
  slotIndex: number
  /** Its position among the filled ones. */
  orderIndex: number
  orderLabel: string
  isPendingDelete: boolean
}

export const MAX_GALLERY_IMAGES = 48
export const MAX_ALBUM_IMAGES = 8
export const MAX_TAG_IMAGES = 5

const orderLabelOf = (index: number) => `第${index + 1}张`

function mapPlaces<T, R>(list: readonly T[], read: (entry: T | undefined, index: number) => R): R[] {
  return Array.from({ length: MAX_GALLERY_IMAGES }, (_, index) => read(list[index], index))
}

export function normalizeGalleryLabels(labels: unknown, fallback?: unknown): string[] {
  return mapPlaces(toList(Array.isArray(labels) ? labels : fallback), normalizeGalleryTagText)
}

export function normalizeGalleryFocusList(list: unknown): FocusPoint[] {
  return mapPlaces(toList(list), normalizeFocusPoint)
}

export function readGalleryBackup(stored: unknown): GalleryRestoreBackup | null {
  const { url, tag, ...focus } = toRecord(stored)
  const image = coerceMediaValueOrEmpty(url)
  return image ? { url: image, tag: normalizeGalleryTagText(tag), ...toFocusFields(focus) } : null
}

export function buildGallerySlotsFromContent(
  images: readonly MediaValue[] = [],
  focusList: readonly FocusPoint[] = [],
  labels: readonly string[] = [],
  backups: readonly (GalleryRestoreBackup | null)[] = [],
): GallerySlot[] {
  return mapPlaces(images, (url = '', index) => {
    const backup = backups[index] ?? null
    return {
      slotLabel: `图片${index + 1}`,
      tag: (backup ?? { tag: labels[index] }).tag || (backup || url ? ALBUM_TAG : ''),
      url,
      ...toFocusFields(backup ?? focusList[index]),
      pendingDelete: backup !== null,
      restoreBackup: backup,
    }
  })
}

function isGallerySlotPendingDelete({ pendingDelete, url, restoreBackup }: SlotFields): boolean {
  return Boolean(pendingDelete && (restoreBackup?.url || url))
}

/** Families will see it, maybe in the place of one that is to go. */
function isLive(slot: SlotFields): boolean {
  return Boolean(slot.url) && (!isGallerySlotPendingDelete(slot) || gallerySlotHasReplacement(slot))
}

/** The pictures of `images`, then those of `slots` that are to go, then empty places. */
export function packGallerySlots(images: readonly SlotFields[], slots: readonly SlotFields[]): GallerySlot[] {
  const filled = [
    ...images.filter(isLive).map(slot => (isGallerySlotPendingDelete(slot) ? pendingSlot(slot) : liveSlot(slot))),
    ...slots.filter(slot => isGallerySlotPendingDelete(slot) && !isLive(slot)).map(pendingSlot),
  ]
  return mapPlaces(filled, (slot = EMPTY_SLOT, index) => ({ ...slot, slotLabel: orderLabelOf(index) }))
}

/** Closes the gaps that a removal or a move has left. */
export function repackGallerySlots(slots: readonly SlotFields[]): GallerySlot[] {
  return packGallerySlots(slots, slots)
}

const EMPTY_SLOT: GallerySlot = {
  slotLabel: '',
  tag: '',
  url: '',
  ...toFocusFields(),
  pendingDelete: false,
  restoreBackup: null,
}

function liveSlot({ tag = '', url = '', ...focus }: SlotFields): GallerySlot {
  return { ...EMPTY_SLOT, tag, url, ...toFocusFields(focus) }
}

function pendingSlot(slot: SlotFields): GallerySlot {
  const restoreBackup = backupOf(slot)
  return {
    ...liveSlot({ ...slot, tag: restoreBackup.tag }),
    pendingDelete: true,
    _galleryReplaced: Boolean(slot._galleryReplaced),
    restoreBackup,
  }
}

function backupOf({ url = '', tag = '', restoreBackup, ...focus }: SlotFields): GalleryRestoreBackup {
  return {
    url: restoreBackup?.url || url,
    tag: restoreBackup?.tag || tag,
    ...toFocusFields(restoreBackup ?? focus),
  }
}

/** Whether another picture has already taken the place of the one that is to go. */
export function gallerySlotHasReplacement(slot: SlotFields): boolean {
  const { url, restoreBackup, _galleryReplaced } = slot
  if (!isGallerySlotPendingDelete(slot)) return false
  const [own, old] = [url, restoreBackup?.url].map(value => mediaRefKey(value) || value)
  return Boolean(_galleryReplaced || (own && old && own !== old))
}

export function listFilledGallerySlots(slots: readonly GallerySlot[]): FilledGallerySlot[] {
  return slots
    .map((slot, slotIndex) => ({ slot, slotIndex, isPendingDelete: isGallerySlotPendingDelete(slot) }))
    .filter(({ slot, isPendingDelete }) => isPendingDelete || isLive(slot))
    .map((filled, orderIndex) => ({ ...filled, orderIndex, orderLabel: orderLabelOf(orderIndex) }))
}

export function countGalleryImagesWithTag(slots: readonly SlotFields[], tag: string): number {
  return tag ? slots.filter(slot => isLive(slot) && slot.tag === tag).length : 0
}

/** How many more pictures the tag takes; without a tag, the gallery. */
export function remainingGalleryCapacity(slots: readonly SlotFields[], tag = ''): number {
  const room = !tag
    ? MAX_GALLERY_IMAGES - slots.filter(isLive).length
    : (isAlbumGalleryTag(tag) ? MAX_ALBUM_IMAGES : MAX_TAG_IMAGES) - countGalleryImagesWithTag(slots, tag)
  return Math.max(0, room)
}

/** This and the next three are what a record keeps of the slots, each list by place. */
export function gallerySlotsToImageList(slots: readonly SlotFields[]): MediaValue[] {
  return mapPlaces(slots, slot => slot?.url ?? '')
}

export function gallerySlotsToFocusList(slots: readonly SlotFields[]): FocusPoint[] {
  return mapPlaces(slots, normalizeFocusPoint)
}

export function gallerySlotsToLabelList(slots: readonly SlotFields[]): string[] {
  return mapPlaces(slots, slot => slot?.tag ?? '')
}

export function gallerySlotsToRestoreBackups(slots: readonly SlotFields[]): (GalleryRestoreBackup | null)[] {
  return mapPlaces(slots, slot => (slot && isGallerySlotPendingDelete(slot) ? backupOf(slot) : null))
}

/** The photos as a school's record keeps them: lists that only mean something together. */
export function galleryFieldsOf(photos: readonly SlotFields[]) {
  const slots = repackGallerySlots(photos)
  return {
    images: gallerySlotsToImageList(slots),
    galleryImageFocus: gallerySlotsToFocusList(slots),
    galleryLabels: gallerySlotsToLabelList(slots),
    galleryRestoreBackups: gallerySlotsToRestoreBackups(slots),
  }
}
