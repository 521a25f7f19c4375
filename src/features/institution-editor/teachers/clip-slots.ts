/** A teacher has two slots for voices and two for videos. Families get the selected one, or the other when it is empty. */
import { isPhoneFile, type MediaValue } from '@/base/media-ref'
import type { FacultyVideo } from '@/media/upload/institution-uploads'

export const SLOT_NUMBERS = [1, 2] as const

export type SlotNumber = (typeof SLOT_NUMBERS)[number]

export interface ClipSlot {
  /** The only part that is saved. */
  uploaded: MediaValue
  /** Waits for its upload, and stands in front of `uploaded` until then. */
  draft: MediaValue
  draftSec: number
  /** The picture that came with a picked video. */
  thumb: string
  /** The file that `uploaded` was made of: it plays without a download. */
  localPreview: string
}

export type ClipSlots = Record<SlotNumber, ClipSlot> & { selected: SlotNumber }

const NO_DRAFT = { draft: '', draftSec: 0 }

export const EMPTY_SLOT: ClipSlot = { uploaded: '', ...NO_DRAFT, thumb: '', localPreview: '' }

export const selectedSlot = (slots: ClipSlots): ClipSlot => slots[slots.selected]

export const slotContent = (slot: ClipSlot): MediaValue => slot.draft || slot.uploaded

export const hasAnyClip = (slots: ClipSlots): boolean => SLOT_NUMBERS.some(number => slotContent(slots[number]))

/** The file that an upload would send; "" when there is none. */
export function localDraftOf({ draft }: ClipSlot): string {
  return typeof draft === 'string' && isPhoneFile(draft) ? draft : ''
}

/** While either slot holds a draft, both count as not uploaded. */
export function selectedSlotState(slots: ClipSlots): 'empty' | 'draft' | 'uploaded' {
  if (!slotContent(selectedSlot(slots))) return 'empty'
  return SLOT_NUMBERS.some(number => slots[number].draft) ? 'draft' : 'uploaded'
}

function withSlot(slots: ClipSlots, number: SlotNumber, changes: Partial<ClipSlot>): ClipSlots {
  return { ...slots, [number]: { ...slots[number], ...changes } }
}

/** A new take in slot 1 pushes the one before it into slot 2, so that the two can be compared. */
export function withTake(slots: ClipSlots, path: string, seconds: number): ClipSlots {
  const { draft, draftSec } = slots[1]
  const pushed = slots.selected === 1 && draft ? withSlot(slots, 2, { draft, draftSec }) : slots
  return withSlot(pushed, slots.selected, { draft: path, draftSec: seconds })
}

export function withPickedVideo(slots: ClipSlots, { path, durationSec, thumbPath }: FacultyVideo): ClipSlots {
  const thumb = thumbPath || selectedSlot(slots).thumb
  return withSlot(slots, slots.selected, { draft: path, draftSec: durationSec, thumb })
}

/** A take that has ended during the upload keeps its place as the draft. */
export function withUpload(slots: ClipSlots, number: SlotNumber, path: string, uploaded: MediaValue): ClipSlots {
  return withSlot(slots, number, { uploaded, localPreview: path, ...(slots[number].draft === path && NO_DRAFT) })
}

/** A take goes first, and uncovers the uploaded voice that it was to replace. */
export function withVoiceCleared(slots: ClipSlots): ClipSlots {
  return withSlot(slots, slots.selected, selectedSlot(slots).draft ? NO_DRAFT : EMPTY_SLOT)
}

export function withVideoCleared(slots: ClipSlots): ClipSlots {
  return withSlot(slots, slots.selected, EMPTY_SLOT)
}
