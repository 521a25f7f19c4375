import { ref, type Ref } from 'vue'
import { onPageUnload } from '@/phone/pages'
import { getUserOwnerKey } from '@/session/session-store'
import { useKeptForm } from '@/ui/forms/kept/use-kept-form'

/** A form over settings that the server keeps. Unsaved edits come back after a reload. Leaving the page drops them. */
export function useChatSettingsForm<Form extends object>(name: string, initial: Form) {
  const form = ref(initial) as Ref<Form>
  const kept = useKeptForm(`cs_settings_edits_v1_${name}`, form)
  let savedText = JSON.stringify(initial)
  onPageUnload(kept.discard)

  /** Earlier edits come back, unless the settings have changed elsewhere since. */
  function showLoaded(loaded: Form): void {
    savedText = JSON.stringify(loaded)
    kept.start(loaded)
  }

  /** `send` gives the form as the server has kept it. What is typed while it runs stays. */
  async function save(send: (form: Form) => Promise<Form>): Promise<void> {
    const [sentText, sentBy] = [JSON.stringify(form.value), getUserOwnerKey()]
    const saved = await send(form.value)
    if (getUserOwnerKey() !== sentBy) return
    const typed = form.value
    kept.discard()
    showLoaded(saved)
    if (JSON.stringify(typed) !== sentText) form.value = typed
  }

  return { form, isEdited: () => JSON.stringify(form.value) !== savedText, showLoaded, save }
}
