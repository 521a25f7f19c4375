import { computed, shallowRef, watch, type Ref } from 'vue'
import { isSameValue } from '@/base/changes'
import { copyValue } from '@/phone/storage/copy-value'
import { getUserOwnerKey } from '@/session/session-store'
import { editsBetween, readFormEdits, withEdits, type FormEdits } from './form-edits'
import { createEditsOffer } from './edits-offer'

/**
 * A form over one record of the server, or one after the other. What this person has changed and not saved outlasts leaving
 * the page and a reload. The next opening offers it, and restoring lays it over what is there by then.
 *
 *     const edits = useOfferedEdits(form)
 *     edits.fill('app_update', answer) // with each load, and with what a save has answered
 *
 *     <OfferedEdits :edits>…</OfferedEdits>
 */
export function useOfferedEdits<Form extends object>(form: Ref<Form | undefined>) {
  let opened = ''
  let saved: Form | undefined
  const offer = shallowRef<ReturnType<typeof createEditsOffer<FormEdits<Form>>>>()
  /** The edits of an earlier opening. */
  const offered = computed(() => offer.value?.offered.value ?? null)

  const edited = () => (saved && form.value ? editsBetween(saved, form.value) : null)
  const keepNow = () => offer.value?.keep(edited())
  watch(form, keepNow, { deep: true })

  function discard(): void {
    keepNow()
    offer.value?.discard()
  }

  function show(stored: Form, own: FormEdits<Form> | null): void {
    saved = copyValue(stored)
    form.value = own ? copyValue(withEdits(stored, own)) : stored
    // The last save of an earlier opening may have arrived without its answer coming back.
    if (offered.value && isSameValue(withEdits(stored, offered.value), stored)) discard()
  }

  /** What somebody else has saved since comes into the form, and what this person has changed stays. */
  const takeNewer = (stored: Form) => show(stored, edited())

  return {
    isEdited: () => edited() !== null,
    offered,

    /** `record` tells which one it is. Another one has edits of its own; for the same one it is `takeNewer`. */
    fill(record: string, stored: Form): void {
      const opening = `${getUserOwnerKey()} ${record}`
      if (opening === opened) return takeNewer(stored)
      opened = opening
      offer.value = createEditsOffer(record, readFormEdits<Form>)
      show(stored, null)
    },

    takeNewer,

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
