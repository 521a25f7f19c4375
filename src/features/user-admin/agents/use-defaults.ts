import { ref } from 'vue'
import { t } from '@/locale/lookup'
import { uploadCsAdminImage } from '@/media/upload/chat-uploads'
import { BUILT_IN_CS_DEFAULTS, type CsDefaultsAnswer } from '@/model/chat/settings-answers'
import type { CsPlatformDefaults } from '@/model/chat/chat-answers'
import { showToast } from '@/phone/layers/feedback'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useAction } from '@/ui/use-action'
import { putCsDefaults } from './cs-admin-calls'
import { useAvatarUpload } from './use-avatar-upload'

interface DefaultsOptions {
  requireLoaded: () => boolean
  /** Agents without a name or a picture of their own show the default ones. */
  refreshAgents: () => Promise<void>
}

/** The platform's default name, picture and welcome, and whether administrators may reply. */
export function useDefaults({ requireLoaded, refreshAgents }: DefaultsOptions) {
  const form = ref<CsPlatformDefaults>({ ...BUILT_IN_CS_DEFAULTS })
  const edits = useOfferedEdits(form)
  const fill = (settings: CsPlatformDefaults) => edits.fill('cs_defaults', settings)
  const { act, busy } = useAction()

  async function save({ silentToast = false } = {}): Promise<void> {
    if (!requireLoaded()) return
    const typed = { ...form.value }
    const sent = { ...typed }
    for (const name of [
      'defaultAgentNickName',
      'defaultAgentNickNameEn',
      'welcomeMessage',
      'welcomeMessageEn',
    ] as const) {
      sent[name] = sent[name].trim()
    }
    if (!sent.defaultAgentNickName && !sent.defaultAgentNickNameEn) {
      return showToast(t('userManageCs.nickRequired'))
    }
    if (!sent.welcomeMessage && !sent.welcomeMessageEn) return showToast(t('userManageCs.welcomeRequired'))
    const send = async () => {
      const { settings } = await putCsDefaults(sent)
      edits.markSaved(typed)
      fill(settings)
      await refreshAgents()
      if (!silentToast) showToast(t('userManageCs.saved'), { icon: 'success' })
    }
    await act(send, { failed: '保存失败' })
  }

  function setAdminCanReply(isOn: boolean): Promise<void> {
    form.value.adminCanReply = isOn
    return save({ silentToast: true })
  }

  const avatar = useAvatarUpload(async file => {
    const { settings } = await uploadCsAdminImage<CsDefaultsAnswer>(file, 'defaults/avatar')
    fill(settings)
    await refreshAgents()
    return settings.defaultAgentAvatarUrl
  })

  return { form, edits, fill, avatar, isSaving: busy, save, setAdminCanReply }
}
