/** The 48 places of a gallery in its editor. A picture that is taken out stays in its place until the form is saved. */
import { scalarTextOrEmpty, toList, toNumber, toRecord } from '@/base/fields'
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
  /** While a picture is uploaded: its small copy on this phone. */
  _localThumb?: string
  _localPreview?: boolean
}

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

function mapPlaces<T>(list: unknown, read: (entry: unknown, index: number) => T): T[] {
  const entries = toList(list)
  return Array.from({ length: MAX_GALLERY_IMAGES }, (_, index) => read(entries[index], index))
}

export function normalizeGalleryLabels(labels: unknown, fallback?: unknown): string[] {
  return mapPlaces(Array.isArray(labels) ? labels : fallback, normalizeGalleryTagText)
}

export function normalizeGalleryFocusList(list: unknown): FocusPoint[] {
  return mapPlaces(list, normalizeFocusPoint)
}

export function buildGallerySlotsFromContent(
  images: unknown,
  focusList?: unknown,
  labels?: unknown,
  backups?: unknown,
): GallerySlot[] {
  const tags = normalizeGalleryLabels(labels)
  return mapPlaces(images, (image, index) => {
    const url = coerceMediaValueOrEmpty(image)
    const backup = readBackup(toList(backups)[index])
    return {
      slotLabel: `图片${index + 1}`,
      tag: (backup ? backup.tag : tags[index]) || (backup || url ? ALBUM_TAG : ''),
      url,
      ...toFocusFields(backup ?? toList(focusList)[index]),
      pendingDelete: backup !== null,
      restoreBackup: backup,
    }
  })
}

function readBackup(stored: unknown): GalleryRestoreBackup | null {
  const { url, tag } = toRecord(stored)
  const image = coerceMediaValueOrEmpty(url)
  return image ? { url: image, tag: normalizeGalleryTagText(tag), ...toFocusFields(stored) } : null
}

function isGallerySlotPendingDelete(slot: unknown): boolean {
  const { pendingDelete, url, restoreBackup } = toRecord(slot)
  return Boolean(
    pendingDelete && (coerceMediaValueOrEmpty(toRecord(restoreBackup).url) || coerceMediaValueOrEmpty(url)),
  )
}

/** Families will see it, maybe in the place of one that is to go. */
function isLive(slot: unknown): boolean {
  const hasPicture = Boolean(coerceMediaValueOrEmpty(toRecord(slot).url))
  return hasPicture && (!isGallerySlotPendingDelete(slot) || gallerySlotHasReplacement(slot))
}

/** The pictures of `images`, then those of `slots` that are to go, then empty places. */
export function packGallerySlots(images: unknown, slots: unknown): GallerySlot[] {
  const filled = [
    ...toList(images)
      .filter(isLive)
      .map(slot => (isGallerySlotPendingDelete(slot) ? pendingSlot(slot) : liveSlot(slot))),
    ...toList(slots)
      .filter(slot => isGallerySlotPendingDelete(slot) && !isLive(slot))
      .map(pendingSlot),
  ]
  return mapPlaces(filled, (_, index) => ({ ...(filled[index] ?? emptySlot()), slotLabel: orderLabelOf(index) }))
}

/** Closes the gaps that a removal or a move has left. */
export function repackGallerySlots(slots: unknown): GallerySlot[] {
  return packGallerySlots(slots, slots)
}

function emptySlot(): GallerySlot {
  return { slotLabel: '', tag: '', url: '', ...toFocusFields(), pendingDelete: false, restoreBackup: null }
}

function liveSlot(stored: unknown): GallerySlot {
  const { tag, url, _localThumb, _localPreview } = toRecord(stored)
  return {
    ...emptySlot(),
    tag: normalizeGalleryTagText(tag),
    url: coerceMediaValueOrEmpty(url),
    ...toFocusFields(stored),
    _localThumb: scalarTextOrEmpty(_localThumb),
    _localPreview: Boolean(_localPreview),
  }
}

function pendingSlot(stored: unknown): GallerySlot {
  const { url, restoreBackup, _galleryReplaced } = toRecord(stored)
  return {
    ...emptySlot(),
    tag: backupOf(stored).tag,
    url: coerceMediaValueOrEmpty(url),
    ...focusOfEither(stored, restoreBackup),
    pendingDelete: true,
    _galleryReplaced: Boolean(_galleryReplaced),
    restoreBackup: backupOf(stored),
  }
}

function backupOf(slot: unknown): GalleryRestoreBackup {
  const { url, tag, restoreBackup } = toRecord(slot)
  const backup = toRecord(restoreBackup)
  return {
    url: coerceMediaValueOrEmpty(backup.url) || coerceMediaValueOrEmpty(url),
    tag: normalizeGalleryTagText(backup.tag) || normalizeGalleryTagText(tag),
    ...focusOfEither(restoreBackup, slot),
  }
}

/** Each of the three values from the first record, else from the second. */
function focusOfEither(first: unknown, second: unknown): FocusFields {
  const [{ focusX, focusY, focusScale }, other] = [toRecord(first), toRecord(second)]
  return toFocusFields({
    focusX: toNumber(focusX) ?? other.focusX,
    focusY: toNumber(focusY) ?? other.focusY,
    focusScale: toNumber(focusScale) ?? other.focusScale,
  })
}

/** Whether another picture has already taken the place of the one that is to go. */
export function gallerySlotHasReplacement(slot: unknown): boolean {
  const { url, restoreBackup, _galleryReplaced } = toRecord(slot)
  if (!isGallerySlotPendingDelete(slot)) return false
  const [own, old] = [url, toRecord(restoreBackup).url].map(value => mediaRefKey(value) || scalarTextOrEmpty(value))
  return Boolean(_galleryReplaced || (own && old && own !== old))
}

export function listFilledGallerySlots(slots: readonly GallerySlot[]): FilledGallerySlot[] {
  return toList(slots)
    .map((slot, slotIndex) => ({ slot, slotIndex, isPendingDelete: isGallerySlotPendingDelete(slot) }))
    .filter(({ slot, isPendingDelete }) => isPendingDelete || isLive(slot))
    .map((filled, orderIndex) => ({ ...filled, orderIndex, orderLabel: orderLabelOf(orderIndex) }))
}

export function countGalleryImagesWithTag(slots: unknown, tag: unknown): number {
  const text = normalizeGalleryTagText(tag)
  if (!text) return 0
  return toList(slots).filter(slot => isLive(slot) && normalizeGalleryTagText(toRecord(slot).tag) === text).length
}

/** How many more pictures the tag takes; without a tag, the gallery. */
export function remainingGalleryCapacity(slots: unknown, tag?: unknown): number {
  const room = !normalizeGalleryTagText(tag)
    ? MAX_GALLERY_IMAGES - toList(slots).filter(isLive).length
    : (isAlbumGalleryTag(tag) ? MAX_ALBUM_IMAGES : MAX_TAG_IMAGES) - countGalleryImagesWithTag(slots, tag)
  return Math.max(0, room)
}

/** This and the next three are what a record keeps of the slots, each list by place. */
export function gallerySlotsToImageList(slots: unknown): MediaValue[] {
  return mapPlaces(slots, slot => coerceMediaValueOrEmpty(toRecord(slot).url))
}

export function gallerySlotsToFocusList(slots: unknown): FocusPoint[] {
  return mapPlaces(slots, normalizeFocusPoint)
}

export function gallerySlotsToLabelList(slots: unknown): string[] {
  return mapPlaces(slots, slot => normalizeGalleryTagText(toRecord(slot).tag))
}

export function gallerySlotsToRestoreBackups(slots: unknown): (GalleryRestoreBackup | null)[] {
  return mapPlaces(slots, slot => (isGallerySlotPendingDelete(slot) ? backupOf(slot) : null))
}

/** The photos as a school's record keeps them: lists that only mean something together. */
export function galleryFieldsOf(photos: unknown) {
  const slots = repackGallerySlots(photos)
  return {
    images: gallerySlotsToImageList(slots),
    galleryImageFocus: gallerySlotsToFocusList(slots),
    galleryLabels: gallerySlotsToLabelList(slots),
    galleryRestoreBackups: gallerySlotsToRestoreBackups(slots),
  }
}
