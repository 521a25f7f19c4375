import { ref, type Ref } from 'vue'
import type { Call, NoFields } from '@/base/calls'
import { t } from '@/locale/lookup'
import { showToast, whileLoading, type DialogOptions } from '@/phone/layers/feedback'
import { copyValue } from '@/phone/storage/copy-value'
import { send } from '@/session/auth-request'
import { useAction } from '../../use-action'
import { defaultFailureToast, useLoader } from '../../use-loader'
import { createSeenRevision } from './seen-revision'
import { useOfferedEdits } from './use-offered-edits'

interface SettingsAnswer<Settings> {
  settings?: Partial<Settings>
  revision?: number
}

interface SettingsFormOptions<Form, Settings, Body> {
  reading: Call<NoFields, SettingsAnswer<Settings>>
  saving: Call<Body & { revision?: number }, SettingsAnswer<Settings>>
  toForm: (settings: Partial<Settings>) => Form
  toBody: (form: Form) => Body
  /** What is wrong with the form; "" when it may be sent. */
  refusalOf: (form: Form) => string
  /** What to ask before it is sent. */
  questionOf?: (form: Form) => DialogOptions | undefined
}

/**
 * A form over one record of settings. It is never saved before it was loaded, and a reload keeps unsaved edits; after one
 * of the whole app, `edits` offers them. `name` is that under which they are kept.
 */
export function useSettingsForm<Form extends object, Settings, Body>(
  name: string,
  { reading, saving, toForm, toBody, refusalOf, questionOf }: SettingsFormOptions<Form, Settings, Body>,
) {
  const form = ref(toForm({})) as Ref<Form>
  const edits = useOfferedEdits(form)
  const fetchSettings = () => send(reading)
  const seen = createSeenRevision(fetchSettings, ({ settings = {} }) => edits.takeNewer(toForm(settings)))

  const loader = useLoader(fetchSettings, {
    onLoaded(answer) {
      seen.read(answer)
      edits.fill(name, toForm(answer.settings ?? {}))
    },
    isEdited: edits.isEdited,
  })
  const { act, busy } = useAction()

  /** For each show of the page. */
  async function reload(): Promise<void> {
    if (loader.isLoading.value) return
    await loader.refresh()
    if (loader.hasFailed.value) showToast(defaultFailureToast(loader.error.value))
  }

  async function saveForm(): Promise<void> {
    const sent = copyValue(form.value)
    loader.cancel()
    const { settings = {} } = await whileLoading(t('common.savingSettings'), () =>
      seen.send(revision => send(saving, { ...toBody(sent), revision })),
    )
    // A server may answer only some of the fields.
    const answered = Object.entries(toForm(settings)).filter(([field]) => field in settings)
    edits.markSaved(sent)
    edits.fill(name, { ...sent, ...Object.fromEntries(answered) })
    showToast(t('common.settingsSaved'), { icon: 'success' })
  }

  async function save(): Promise<void> {
    if (!loader.requireLoaded()) return
    const refusal = refusalOf(form.value)
    if (refusal) return showToast(refusal)
    await act(saveForm, {
      failed: t('common.saveFailed'),
      toast: { duration: 2800 },
      confirm: questionOf?.(form.value),
    })
  }

  return { form, edits, state: loader.state, reload, save, isSaving: busy }
}
