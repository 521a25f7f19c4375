import { computed, shallowRef, watch, type Ref } from 'vue'
import { isRecord } from '@/base/fields'
import { copyValue } from '@/phone/storage/copy-value'
import { editsBetween, withEdits } from './form-edits'
import { useKeptEdits } from './use-kept-edits'

const hasFields = (edits: object) => Object.keys(edits).length > 0

/**
 * `useKeptEdits` for a form over one record of the server. Only the edited fields are kept, so that what others have
 * saved meanwhile stays. `part` names a record inside the form of which, again, only the edited fields are kept.
 *
 *     const edits = useFormEdits(form)
 *     edits.fill('app_update', answer) // with each load, and with what a save has answered
 *
 *     <UnsavedNote v-if="edits.offered.value" @restore="edits.restore" @discard="edits.discard" />
 */
export function useFormEdits<Form extends object>(form: Ref<Form | undefined>, part?: string & keyof Form) {
  let name = ''
  let saved: Form | undefined
  const kept = shallowRef<ReturnType<typeof useKeptEdits<Partial<Form>>>>()
  /** The edits of an earlier opening. */
  const offered = computed(() => kept.value?.offered.value ?? null)

  const edited = () => (saved && form.value ? editsBetween(saved, form.value, part) : {})

  /** What was offered stays beside new edits until somebody decides. */
  function keepNow(): void {
    const edits = edited()
    kept.value?.keep(hasFields(edits) ? withEdits<Partial<Form>>(offered.value ?? {}, edits, part) : null)
  }
  watch(form, keepNow, { deep: true })

  function discard(): void {
    kept.value?.discard()
    keepNow()
  }

  return {
    isEdited: () => hasFields(edited()),
    offered,

    /** `record` tells which one it is; another one has edits of its own. */
    fill(record: string, stored: Form): void {
      if (record !== name) {
        name = record
        kept.value = useKeptEdits(record, edits => (isRecord(edits) ? (edits as Partial<Form>) : null))
      }
      saved = copyValue(stored)
      form.value = stored
      // The last save may have arrived without its answer coming back.
      if (offered.value && !hasFields(editsBetween(stored, withEdits(stored, offered.value, part), part))) discard()
    },

    /** The form stays as it is: what was typed since then waits for the next save. */
    markSaved(sent: Form): void {
      saved = sent
      keepNow()
    },

    restore(): void {
      if (form.value) form.value = withEdits(form.value, offered.value ?? {}, part)
      discard()
    },

    discard,
  }
}
