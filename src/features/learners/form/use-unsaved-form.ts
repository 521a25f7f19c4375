import { watch, type Ref } from 'vue'
import { toRecord, toText } from '@/base/fields'
import type { LearnerProfileForm } from '@/model/learners/profiles'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

const unsavedForm = ownerStore('learner_form_unsaved_v1_', toRecord)

/**
 * What is typed and not saved comes back when the same form is opened again: after a slip of the finger beside the
 * sheet, and after a reload, for which the phone's camera is often enough.
 */
export function useUnsavedForm(form: Ref<LearnerProfileForm>) {
  let owner = ''
  let startText = ''

  /** True when something came back. A profile that has changed elsewhere since starts as it is now. */
  function start(initial: LearnerProfileForm): boolean {
    owner = getUserOwnerKey()
    startText = JSON.stringify(initial)
    const kept = unsavedForm.read(owner)
    const isKept = kept.startText === startText
    form.value = isKept ? (JSON.parse(toText(kept.formText)) as LearnerProfileForm) : initial
    return isKept
  }

  watch(
    form,
    () => {
      const formText = JSON.stringify(form.value)
      if (startText && formText !== startText) unsavedForm.write({ startText, formText }, owner)
    },
    { deep: true },
  )

  return { start, discard: () => unsavedForm.remove(owner) }
}
