/** Reads the system and the translation settings, and writes both back whole. */
import { computed, ref, shallowRef } from 'vue'
import { toRecord, toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import {
  readSystemSettings,
  readTranslateSettings,
  saveSystemSettings,
  saveTranslateSettings,
} from '@/model/system-settings/calls'
import { TRANSLATE_SETTINGS_DEFAULTS } from '@/model/system-settings/settings'
import type { PassportOcrQuota, SystemSettingsAnswer } from '@/model/system-settings/settings-answers'
import { showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { createSeenRevision } from '@/ui/forms/kept/seen-revision'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useStaffLoader } from '@/ui/staff/use-staff-loader'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { captionOfSetting } from './setting-captions'
import { buildPayload, toSettingsForm, toTranslateForm, withoutKeys, type SettingsForm } from './settings-form'

const fetchSystem = () => send(readSystemSettings)
const fetchTranslation = () => send(readTranslateSettings)

/** The server names a refused field by its inner name. */
function nameWrongSetting(error: unknown): never {
  const caption = captionOfSetting(toText(toRecord(toRecord(error).body).field))
  throw caption ? new Error(t('sysSettings.check', { caption }), { cause: error }) : error
}

export function useSystemSettings() {
  const translateForm = ref(toTranslateForm(TRANSLATE_SETTINGS_DEFAULTS))
  const translateEdits = useOfferedEdits(translateForm)
  const seenTranslation = createSeenRevision(fetchTranslation, ({ settings }) =>
    translateEdits.takeNewer(toTranslateForm(settings)),
  )
  const translation = useLoader(fetchTranslation, {
    onLoaded(answer) {
      seenTranslation.read(answer)
      translateEdits.fill('translate_settings', toTranslateForm(answer.settings))
    },
    isEdited: translateEdits.isEdited,
  })

  const system = useStaffLoader(fetchSystem, {
    onLoaded(answer) {
      show(answer)
      void translation.refresh()
    },
    isEdited: (): boolean => edits.isEdited(),
  })
  const form = ref(toSettingsForm())
  /** The keys of providers are never kept on the phone. */
  const keyless = computed<Partial<SettingsForm>>({
    get: () => withoutKeys(form.value),
    set: fields => (form.value = { ...form.value, ...fields }),
  })
  const edits = useOfferedEdits(keyless)
  const seen = createSeenRevision(fetchSystem, ({ settings }) => edits.takeNewer(withoutKeys(toSettingsForm(settings))))
  const quota = shallowRef<PassportOcrQuota>({})

  function show(answer: SystemSettingsAnswer): void {
    const { settings, passportOcrQuota } = answer
    seen.read(answer)
    form.value = toSettingsForm(settings)
    edits.fill('system_settings', keyless.value)
    quota.value = passportOcrQuota ?? quota.value
  }

  const saving = useAction()

  async function saveBoth(): Promise<void> {
    const data = buildPayload(form.value)
    const answer = await seen.send(revision => send(saveSystemSettings, { ...data, revision }))
    show(answer)
    // Until they were read, the form holds defaults that must not replace them.
    if (translation.hasLoaded.value) {
      const sent = { ...translateForm.value }
      await seenTranslation.send(revision => send(saveTranslateSettings, { ...sent, revision }))
      translateEdits.markSaved(sent)
    }
    await translation.refresh()
    showToast(t('sysSettings.saveOk'), { icon: 'success' })
  }

  const bothEdits = [edits, translateEdits]

  return {
    form,
    edits: {
      offered: computed(() => bothEdits.some(({ offered }) => offered.value)),
      restore: () => bothEdits.forEach(each => each.restore()),
      discard: () => bothEdits.forEach(each => each.discard()),
    },
    quota,
    answer: system.data,
    translateForm,
    translateAnswer: translation.data,
    state: system.state,
    hasLoaded: system.hasLoaded,
    load: system.reload,
    isSaving: saving.busy,
    save: () => system.requireLoaded() && saving.act(() => saveBoth().catch(nameWrongSetting)),
  }
}
