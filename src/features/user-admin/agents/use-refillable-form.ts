import { ref, type Ref } from 'vue'
import { copyValue } from '@/phone/storage/copy-value'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'

/**
 * A form over one record of the server, or one after the other. A load passes over what was edited since the last one;
 * after a reload of the app, or a look at another record, `edits` offers it.
 */
export function useRefillableForm<Form extends object>(initial: Form) {
  const form = ref(copyValue(initial)) as Ref<Form>
  const edits = useOfferedEdits(form)
  let record = ''
  let saved = initial

  return {
    form,
    edits,
    /** Without the edits. */
    saved: () => saved,

    fill(name: string, fresh: Form): void {
      saved = copyValue(fresh)
      if (name === record) return edits.takeNewer(fresh)
      record = name
      edits.fill(name, fresh)
    },

    /** Whatever differs from what was sent has been edited since. */
    markSaved(name: string, sent: Form): void {
      if (name !== record) return
      saved = sent
      edits.markSaved(sent)
    },
  }
}
