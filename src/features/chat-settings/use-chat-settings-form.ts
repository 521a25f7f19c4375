import { ref, type Ref } from 'vue'
import { layChangesOver } from '@/base/changes'
import { onPageUnload } from '@/phone/pages'
import { copyValue } from '@/phone/storage/copy-value'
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

  /**
   * Only what was changed here goes over the settings as `fetchNewest` gives them: another phone may have saved since.
   * `send` gives the form as the server has kept it. What is typed while it runs stays.
   */
  async function save(fetchNewest: () => Promise<Form>, send: (form: Form) => Promise<Form>): Promise<void> {
    const [before, own, sentBy] = [JSON.parse(savedText) as Form, copyValue(form.value), getUserOwnerKey()]
    const newest = await fetchNewest()
    if (getUserOwnerKey() !== sentBy) return
    const saved = await send(layChangesOver(newest, before, own))
    if (getUserOwnerKey() !== sentBy) return
    const typed = form.value
    kept.discard()
    showLoaded(saved)
    form.value = layChangesOver(saved, own, typed)
  }

  return { form, isEdited: () => JSON.stringify(form.value) !== savedText, showLoaded, save }
}
