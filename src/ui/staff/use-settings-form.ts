import { ref, type Ref } from 'vue'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '../use-action'
import { defaultFailureToast, useLoader } from '../use-loader'
import { useFormEdits } from './use-form-edits'

/**
 * A form over one record of the server. It is never saved before it was loaded, and a reload keeps unsaved edits; after
 * one of the whole app, `edits` offers them. `name` is that under which they are kept.
 */
export function useSettingsForm<Form extends object>(name: string, initial: Form, fetchForm: () => Promise<Form>) {
  const form = ref(initial) as Ref<Form>
  const edits = useFormEdits(form)
  const show = (saved: Form) => edits.fill(name, saved)

  const loader = useLoader(fetchForm, { onLoaded: show, isEdited: edits.isEdited })
  const { act, busy } = useAction()

  /** For each show of the page. */
  async function reload(): Promise<void> {
    if (loader.isLoading.value) return
    await loader.refresh()
    if (loader.hasFailed.value) showToast(defaultFailureToast(loader.error.value))
  }

  /** `refusal` tells what is wrong with the form, if anything. `send` gives the form as the server has kept it. */
  async function save(refusal: string, send: () => Promise<Form>): Promise<void> {
    if (!loader.requireLoaded()) return
    if (refusal) return showToast(refusal)
    await act(
      async () => {
        const saved = await whileLoading('保存中', send)
        loader.cancel()
        show(saved)
        showToast('已保存生效', { icon: 'success' })
      },
      { failed: '保存失败', toast: { duration: 2800 } },
    )
  }

  return { form, edits, state: loader.state, reload, save, isSaving: busy }
}
