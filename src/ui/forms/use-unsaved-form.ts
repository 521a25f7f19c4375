import { watch, type Ref } from 'vue'
import { toRecord, toText } from '@/base/fields'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

/**
 * What is typed into a sheet and not saved comes back when the sheet opens for the same thing again: after a slip of the
 * finger beside it, and after a reload, for which the phone's camera is often enough. With `isOpen`, only after a
 * reload: closing the sheet drops it.
 *
 *     const unsaved = useUnsavedForm('learner_form', form)
 *     const open = (profile: Profile) => unsaved.start(formOf(profile), profile.id)
 *     const close = () => unsaved.discard()
 */
export function useUnsavedForm<Form extends object>(name: string, form: Ref<Form>, isOpen?: Readonly<Ref<boolean>>) {
  const store = ownerStore(`${name}_unsaved_v1_`, toRecord)
  let owner = ''
  let startText = ''

  /** True when something came back. What has changed elsewhere since starts as it is now. */
  function start(initial: Form, subject = ''): boolean {
    owner = getUserOwnerKey()
    startText = subject + JSON.stringify(initial)
    const kept = store.read(owner)
    const isKept = kept.startText === startText
    form.value = isKept ? (JSON.parse(toText(kept.formText)) as Form) : initial
    return isKept
  }

  const discard = () => store.remove(owner)

  watch(
    form,
    () => {
      const formText = JSON.stringify(form.value)
      if (!startText) return
      if (!startText.endsWith(formText)) store.write({ startText, formText }, owner)
      else if (store.read(owner).startText === startText) discard()
    },
    { deep: true },
  )
  if (isOpen) watch(isOpen, stillOpen => stillOpen || discard())

  return { start, discard }
}
