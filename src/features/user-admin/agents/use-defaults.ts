import { t } from '@/locale/lookup'
import { uploadCsAdminImage } from '@/media/upload/chat-uploads'
import { BUILT_IN_CS_DEFAULTS, type CsDefaultsAnswer } from '@/model/chat/settings-answers'
import type { CsPlatformDefaults } from '@/model/chat/chat-answers'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import { putCsDefaults } from './cs-admin-calls'
import { useAvatarUpload } from './use-avatar-upload'
import { useRefillableForm } from './use-refillable-form'

/** The name under which unsaved edits are kept. */
const RECORD = 'cs_defaults'

interface DefaultsOptions {
  requireLoaded: () => boolean
  /** Agents without a name or a picture of their own show the default ones. */
  refreshAgents: () => Promise<void>
}

/** The platform's default name, picture and welcome, and whether administrators may reply. */
export function useDefaults({ requireLoaded, refreshAgents }: DefaultsOptions) {
  const { form, edits, saved, ...defaults } = useRefillableForm<CsPlatformDefaults>(BUILT_IN_CS_DEFAULTS)
  const fill = (settings: CsPlatformDefaults) => defaults.fill(RECORD, settings)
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
      defaults.markSaved(RECORD, typed)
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

  return { form, edits, saved, fill, avatar, isSaving: busy, save, setAdminCanReply }
}
