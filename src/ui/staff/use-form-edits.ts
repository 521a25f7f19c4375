import { computed, shallowRef, watch, type Ref } from 'vue'
import { changedFields } from '@/base/changed-fields'
import { isRecord } from '@/base/fields'
import { copyValue } from '@/phone/storage/copy-value'
import { useKeptEdits } from './use-kept-edits'

const hasFields = (edits: object) => Object.keys(edits).length > 0

/**
 * `useKeptEdits` for a form over one record of the server. Only the edited fields are kept, so that what others have
 * saved meanwhile stays.
 *
 *     const edits = useFormEdits(form)
 *     edits.fill('app_update', answer) // with each load, and with what a save has answered
 *
 *     <UnsavedNote v-if="edits.offered.value" @restore="edits.restore" @discard="edits.discard" />
 */
export function useFormEdits<Form extends object>(form: Ref<Form | undefined>) {
  let name = ''
  let saved: Form | undefined
  const kept = shallowRef<ReturnType<typeof useKeptEdits<Partial<Form>>>>()

  const edited = () => (saved && form.value ? changedFields(saved, form.value) : {})

  function keepNow(): void {
    const edits = edited()
    kept.value?.keep(hasFields(edits) ? edits : null)
  }
  watch(form, keepNow, { deep: true })

  return {
    isEdited: () => hasFields(edited()),

    /** The edits of an earlier opening. Null when they change nothing: the last save may have arrived unanswered. */
    offered: computed(() => {
      const edits = kept.value?.offered.value
      return edits && form.value && hasFields(changedFields(form.value, { ...form.value, ...edits })) ? edits : null
    }),

    /** `record` tells which one it is; another one has edits of its own. */
    fill(record: string, stored: Form): void {
      if (record !== name) {
        name = record
        kept.value = useKeptEdits(record, edits => (isRecord(edits) ? (edits as Partial<Form>) : null))
      }
      saved = copyValue(stored)
      form.value = stored
    },

    /** The form stays as it is: what was typed since then waits for the next save. */
    markSaved(sent: Form): void {
      saved = sent
      keepNow()
    },

    restore(): void {
      if (form.value) form.value = { ...form.value, ...kept.value?.offered.value }
      keepNow()
      kept.value?.discard()
    },

    discard: () => kept.value?.discard(),
  }
}
