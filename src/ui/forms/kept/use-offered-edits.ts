import { computed, shallowRef, watch, type Ref } from 'vue'
import { isSameValue } from '@/base/changes'
import { copyValue } from '@/phone/storage/copy-value'
import { editsBetween, readFormEdits, withEdits, type FormEdits } from './form-edits'
import { createEditsOffer } from './edits-offer'

/**
 * `createEditsOffer` for a form over one record of the server. Only what this person has changed is kept, and laid over what
 * is there when it comes back.
 *
 *     const edits = useOfferedEdits(form)
 *     edits.fill('app_update', answer) // with each load, and with what a save has answered
 *
 *     <UnsavedNote v-if="edits.offered.value" @restore="edits.restore" @discard="edits.discard" />
 *     <div :inert="edits.offered.value !== null">…</div>
 */
export function useOfferedEdits<Form extends object>(form: Ref<Form | undefined>) {
  let name = ''
  let saved: Form | undefined
  const kept = shallowRef<ReturnType<typeof createEditsOffer<FormEdits<Form>>>>()
  /** The edits of an earlier opening. */
  const offered = computed(() => kept.value?.offered.value ?? null)

  const edited = () => (saved && form.value ? editsBetween(saved, form.value) : null)
  const keepNow = () => kept.value?.keep(edited())
  watch(form, keepNow, { deep: true })

  function discard(): void {
    keepNow()
    kept.value?.discard()
  }

  /** The last save of an earlier opening may have arrived without its answer coming back. */
  function dropWhatArrived(stored: Form): void {
    if (offered.value && isSameValue(withEdits(stored, offered.value), stored)) discard()
  }

  return {
    isEdited: () => edited() !== null,
    offered,

    /** `record` tells which one it is; another one has edits of its own. */
    fill(record: string, stored: Form): void {
      if (record !== name) {
        name = record
        kept.value = createEditsOffer(record, readFormEdits<Form>)
      }
      saved = copyValue(stored)
      form.value = stored
      dropWhatArrived(stored)
    },

    /** What somebody else has saved since comes into the form, and what this person has changed stays. */
    takeNewer(stored: Form): void {
      const own = edited()
      saved = copyValue(stored)
      form.value = own ? copyValue(withEdits(stored, own)) : stored
      dropWhatArrived(stored)
    },

    /** The form stays as it is: what was typed since then waits for the next save. */
    markSaved(sent: Form): void {
      saved = copyValue(sent)
      keepNow()
    },

    restore(): void {
      if (form.value && offered.value) form.value = copyValue(withEdits(form.value, offered.value))
      discard()
    },

    discard,
  }
}
