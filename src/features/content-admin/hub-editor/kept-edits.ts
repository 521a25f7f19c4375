/**
 * What was edited and not saved outlasts leaving the page, a reload and a failed save. The next opening of the same
 * service, or of a new one of its kind, offers it; it never replaces what is stored unasked.
 */
import { shallowRef, watch, type Ref } from 'vue'
import { changedFields } from '@/base/changed-fields'
import { isRecord } from '@/base/fields'
import type { HubItem } from '@/model/hub/hub-items'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

/** Only the fields that were changed, so that what others have saved meanwhile stays. */
type HubEdits = Partial<HubItem>

const isEmpty = (edits: HubEdits) => Object.keys(edits).length === 0

export function editsBetween(before: HubItem, after: HubItem): HubEdits {
  const edits = changedFields(before, after)
  return edits.content ? { ...edits, content: changedFields(before.content, after.content) } : edits
}

export function withEdits<Fields extends HubEdits>(fields: Fields, edits: HubEdits): Fields {
  const content = edits.content && { content: { ...fields.content, ...edits.content } }
  return { ...fields, ...edits, ...content }
}

export function useKeptEdits(form: Ref<HubItem>) {
  /** Of an earlier opening, until they are restored or discarded. */
  const offered = shallowRef<HubEdits | null>(null)
  /** The form as the server has it, and where edits of it are kept. */
  let saved: { item: HubItem; write: (edits: HubEdits) => void } | undefined

  function keepNow(): void {
    saved?.write(withEdits(offered.value ?? {}, editsBetween(saved.item, form.value)))
  }
  watch([form, offered], keepNow)

  function start(item: HubItem): void {
    const owner = getUserOwnerKey()
    const store = ownerStore(`hub_edit_unsaved_${item.id ?? `${item.module}:${item.sub_category}`}_`, stored =>
      isRecord(stored) ? (stored as HubEdits) : {},
    )
    saved = { item, write: edits => void (isEmpty(edits) ? store.remove(owner) : store.write(edits, owner)) }
    const kept = store.read(owner)
    // The last save may have arrived without its answer coming back.
    offered.value = isEmpty(editsBetween(item, withEdits(item, kept))) ? null : kept
    form.value = item
  }

  function markSaved(): void {
    if (saved) saved.item = form.value
    keepNow()
  }

  function discard(): void {
    offered.value = null
  }

  function restore(): void {
    form.value = withEdits(form.value, offered.value ?? {})
    discard()
  }

  return { offered, start, markSaved, discard, restore }
}
