/** The next opening of the same service, or of a new one of its kind, offers what was edited and not saved. */
import { computed, shallowRef, watch, type Ref } from 'vue'
import { changedFields } from '@/base/changed-fields'
import { isRecord } from '@/base/fields'
import type { HubItem } from '@/model/hub/hub-items'
import { useKeptEdits } from '@/ui/staff/use-kept-edits'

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

export function useHubEdits(form: Ref<HubItem>) {
  /** The form as the server has it. */
  let saved = form.value
  const kept = shallowRef<ReturnType<typeof useKeptEdits<HubEdits>>>()
  const offered = computed(() => kept.value?.offered.value ?? null)

  function keepNow(): void {
    const edits = editsBetween(saved, form.value)
    kept.value?.keep(isEmpty(edits) ? null : withEdits(offered.value ?? {}, edits))
  }
  watch([form, offered], keepNow)

  function start(item: HubItem): void {
    saved = form.value = item
    kept.value = useKeptEdits(`hub_edit_${item.id ?? `${item.module}:${item.sub_category}`}`, stored => {
      // The last save may have arrived without its answer coming back.
      const changesNothing = !isRecord(stored) || isEmpty(editsBetween(item, withEdits(item, stored)))
      return changesNothing ? null : (stored as HubEdits)
    })
  }

  function markSaved(): void {
    saved = form.value
    keepNow()
  }

  const discard = () => kept.value?.discard()

  function restore(): void {
    form.value = withEdits(form.value, offered.value ?? {})
    discard()
  }

  return { offered, start, markSaved, discard, restore }
}
