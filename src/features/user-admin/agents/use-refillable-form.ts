import { ref, type Ref } from 'vue'
import { copyValue } from '@/phone/storage/copy-value'
import { editsBetween } from '@/ui/staff/form-edits'
import { useFormEdits } from '@/ui/staff/use-form-edits'

/**
 * A form over one record of the server, or one after the other. A load passes over the fields that were edited since
 * the last one; after a reload of the app, or a look at another record, `edits` offers them.
 */
export function useRefillableForm<Form extends object>(initial: Form) {
  const form = ref(copyValue(initial)) as Ref<Form>
  const edits = useFormEdits(form)
  let record = ''
  let saved = initial

  return {
    form,
    edits,
    /** Without the edits. */
    saved: () => saved,

    fill(name: string, fresh: Form): void {
      const edited = name === record ? copyValue(editsBetween(saved, form.value)) : {}
      record = name
      saved = copyValue(fresh)
      edits.fill(name, fresh)
      form.value = { ...form.value, ...edited }
    },

    /** Whatever differs from what was sent has been edited since. */
    markSaved(name: string, sent: Form): void {
      if (name !== record) return
      saved = sent
      edits.markSaved(sent)
    },
  }
}
