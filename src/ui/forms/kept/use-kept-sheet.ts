import { reactive, type MaybeRef } from 'vue'
import { useKeptForm } from './use-kept-form'

/**
 * A form in a sheet or a dialog. A tap beside it and the back key only put it away: what was typed is there again when it
 * opens for the same thing. Its "cancel" button and `close` drop what was typed.
 *
 *     const { sheet, start, close } = useKeptSheet('learner_form_unsaved_v1', form)
 *     function open(profile: Profile) {
 *       start(formOf(profile), profile.id)
 *       sheet.open = true
 *     }
 *
 *     <FormSheet v-bind="sheet" title="…" @confirm="save">…</FormSheet>
 */
export function useKeptSheet<Form extends object>(key: string, form: MaybeRef<Form>) {
  const { start, discard } = useKeptForm(key, form)
  const sheet = reactive({
    open: false,
    'onUpdate:open': (isOpen: boolean) => void (sheet.open = isOpen),
    onCancel: close,
  })

  /** For good: it is saved, or not wanted. */
  function close(): void {
    discard()
    sheet.open = false
  }

  return { sheet, start, close }
}
