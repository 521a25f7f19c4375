/** The photos of the gallery. A deleted one keeps a backup, so that it can come back until the school is published. */
import { computed, ref } from 'vue'
import { moveListEntry } from '@/base/lists'
import { isPhoneFile, type MediaValue } from '@/base/media-ref'
import { toFocusFields, type FocusPoint } from '@/model/gallery/focus-point'
import {
  buildGallerySlotsFromContent,
  galleryFieldsOf,
  listFilledGallerySlots,
  MAX_GALLERY_IMAGES,
  remainingGalleryCapacity,
  repackGallerySlots,
  type GallerySlot,
} from '@/model/gallery/gallery-slots'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { EditorCore } from '../core/editor-core'

export type Photos = ReturnType<typeof createPhotos>

export const isOnPhone = (picture: MediaValue = ''): picture is string =>
  typeof picture === 'string' && isPhoneFile(picture)

/** Where the places run out, the backups of photos that nothing has replaced give way. */
function packed(slots: readonly GallerySlot[]): GallerySlot[] {
  let roomForBackups = MAX_GALLERY_IMAGES - slots.filter(slot => slot.url).length
  return slots.filter(slot => slot.url || roomForBackups-- > 0)
}

export function createPhotos({ edit, fieldDisabled }: EditorCore) {
  /** Only the filled places. A slot stays the same object wherever it moves, so that its upload finds it again. */
  const slots = ref<GallerySlot[]>([])
  const change = (work: () => void) => edit('edit-anchor-gallery', work)

  const canRestore = computed(() => !fieldDisabled.value)

  return {
    slots,
    canRestore,

    load({ images, galleryImageFocus, galleryLabels, galleryRestoreBackups }: InstitutionRecord): void {
      const stored = buildGallerySlotsFromContent(images, galleryImageFocus, galleryLabels, galleryRestoreBackups)
      slots.value = listFilledGallerySlots(repackGallerySlots(stored)).map(({ slot }) => slot)
    },

    content(): InstitutionRecord {
      const uploaded = slots.value.filter(slot => !isOnPhone(slot.url) && !isOnPhone(slot.restoreBackup?.url))
      return galleryFieldsOf(packed(uploaded))
    },

    /** What the tab of a tag shows, its deleted photos included; without a tag, all that are not deleted. */
    entriesOf: (tag: string) =>
      listFilledGallerySlots(slots.value).filter(({ slot, isPendingDelete }) =>
        tag ? (slot.restoreBackup ?? slot).tag === tag : !isPendingDelete,
      ),

    /** Photos without a tag count against none, but they take places of the gallery too. */
    roomFor: (tag: string) =>
      Math.min(
        remainingGalleryCapacity(slots.value, tag),
        MAX_GALLERY_IMAGES - slots.value.filter(slot => slot.url).length,
      ),

    /** Gives the new slot. */
    add(url: string, tag: string): GallerySlot {
      slots.value.push({ slotLabel: '', url, tag, ...toFocusFields(), pendingDelete: false, restoreBackup: null })
      const added = slots.value.at(-1)!
      slots.value = packed(slots.value)
      return added
    },

    /** Removes a slot for good: it can't be restored. */
    forget(slot: GallerySlot): void {
      slots.value = slots.value.filter(each => each !== slot)
    },

    frame: (slot: GallerySlot, focus: FocusPoint) => change(() => Object.assign(slot, toFocusFields(focus))),

    move(slot: GallerySlot, target: GallerySlot): void {
      if (slot.pendingDelete || target.pendingDelete) return
      const ordered = packed(slots.value)
      change(() => (slots.value = moveListEntry(ordered, ordered.indexOf(slot), ordered.indexOf(target))))
    },

    remove(slot: GallerySlot): void {
      if (slot.pendingDelete) return
      const restoreBackup = { url: slot.url, tag: slot.tag, ...toFocusFields(slot) }
      change(() => Object.assign(slot, { url: '', pendingDelete: true, _galleryReplaced: false, restoreBackup }))
    },

    /** Brings back the deleted photo, also over one that has replaced it. */
    restore(slot: GallerySlot): void {
      const backup = slot.restoreBackup
      if (!backup || !canRestore.value) return
      const live = { pendingDelete: false, _galleryReplaced: false, restoreBackup: null }
      change(() => Object.assign(slot, backup, { tag: backup.tag || slot.tag }, live))
    },
  }
}
