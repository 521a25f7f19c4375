import { ref, watch, type Ref } from 'vue'
import { toRecord, toText } from '@/base/fields'
import { onPageUnload } from '@/phone/pages'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

/**
 * A form over settings that the server keeps. Unsaved edits outlast a switch to another app, even when the browser ends
 * this one meanwhile. Leaving the page drops them.
 */
export function useKeptForm<Form extends object>(name: string, initial: Form) {
  const form = ref(initial) as Ref<Form>
  const edits = ownerStore(`cs_settings_edits_v1_${name}_`, toRecord)
  let owner = getUserOwnerKey()
  let savedText = JSON.stringify(initial)

  const isEdited = () => JSON.stringify(form.value) !== savedText

  function keepEdits(): void {
    if (isEdited()) edits.write({ savedText, formText: JSON.stringify(form.value) }, owner)
    else edits.remove(owner)
  }
  watch(form, keepEdits, { deep: true })
  onPageUnload(() => edits.remove(owner))

  /** Earlier edits come back, unless the settings have changed elsewhere since. */
  function showLoaded(loaded: Form): void {
    owner = getUserOwnerKey()
    savedText = JSON.stringify(loaded)
    const kept = edits.read(owner)
    form.value = kept.savedText === savedText ? (JSON.parse(toText(kept.formText)) as Form) : loaded
  }

  /** `send` gives the form as the server has kept it. What is typed while it runs stays. */
  async function save(send: (form: Form) => Promise<Form>): Promise<void> {
    const [sentText, sentBy] = [JSON.stringify(form.value), owner]
    const saved = await send(form.value)
    if (owner !== sentBy) return
    savedText = JSON.stringify(saved)
    if (JSON.stringify(form.value) === sentText) form.value = saved
    keepEdits()
  }

  return { form, isEdited, showLoaded, save }
}
