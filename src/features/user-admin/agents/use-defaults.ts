import { ref } from 'vue'
import { requestOf } from '@/api/calls'
import { t } from '@/locale/lookup'
import { uploadCsAdminImage } from '@/media/upload/chat-uploads'
import { BUILT_IN_CS_DEFAULTS } from '@/model/chat/settings-answers'
import { saveAgentDefaults, uploadDefaultAvatar } from '@/model/chat/settings-calls'
import type { CsPlatformDefaults } from '@/model/chat/chat-answers'
import { showToast } from '@/phone/layers/feedback'
import { fetchCsDefaults } from '@/records/chat/chat-calls'
import { send } from '@/session/auth-request'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useAction } from '@/ui/use-action'
import { withStandIns } from './cs-admin-calls'
import { useAvatarUpload } from './use-avatar-upload'

interface DefaultsOptions {
  requireLoaded: () => boolean
  /** Agents without a name or a picture of their own show the default ones. */
  refreshAgents: () => Promise<void>
}

function trimmed(settings: CsPlatformDefaults): CsPlatformDefaults {
  const { defaultAgentNickName, defaultAgentNickNameEn, welcomeMessage, welcomeMessageEn } = settings
  return {
    ...settings,
    defaultAgentNickName: defaultAgentNickName.trim(),
    defaultAgentNickNameEn: defaultAgentNickNameEn.trim(),
    welcomeMessage: welcomeMessage.trim(),
    welcomeMessageEn: welcomeMessageEn.trim(),
  }
}

/** The platform's default name, picture and welcome, and whether administrators may reply. */
export function useDefaults({ requireLoaded, refreshAgents }: DefaultsOptions) {
  const form = ref<CsPlatformDefaults>({ ...BUILT_IN_CS_DEFAULTS })
  const edits = useOfferedEdits(form)
  const fill = (settings?: CsPlatformDefaults, standIns = BUILT_IN_CS_DEFAULTS) =>
    edits.fill('cs_defaults', withStandIns(standIns, settings))
  const { act, busy } = useAction()

  async function save(): Promise<void> {
    if (!requireLoaded()) return
    const typed = trimmed(form.value)
    if (!typed.defaultAgentNickName && !typed.defaultAgentNickNameEn) return showToast(t('userManageCs.nickRequired'))
    if (!typed.welcomeMessage && !typed.welcomeMessageEn) return showToast(t('userManageCs.welcomeRequired'))
    const sendForm = async () => {
      // What colleagues have saved since the form was read stays.
      fill((await fetchCsDefaults()).settings)
      const sent = { ...form.value }
      const { settings } = await send(saveAgentDefaults, trimmed(sent))
      edits.markSaved(sent)
      fill(settings, trimmed(sent))
      await refreshAgents()
      showToast(t('userManageCs.saved'), { icon: 'success' })
    }
    await act(sendForm, { failed: '保存失败' })
  }

  /** Saved at once and alone: texts that are still being written wait for their own button. */
  async function setAdminCanReply(isOn: boolean): Promise<void> {
    if (!requireLoaded()) return
    form.value.adminCanReply = isOn
    const sendSwitch = async () => {
      const sent = { ...BUILT_IN_CS_DEFAULTS, ...(await fetchCsDefaults()).settings, adminCanReply: isOn }
      fill((await send(saveAgentDefaults, sent)).settings, sent)
    }
    if (!(await act(sendSwitch, { failed: '保存失败' }))) form.value.adminCanReply = !isOn
  }

  const avatar = useAvatarUpload(async file => {
    await uploadCsAdminImage(file, requestOf(uploadDefaultAvatar))
    fill((await fetchCsDefaults()).settings)
    await refreshAgents()
    return form.value.defaultAgentAvatarUrl
  })

  return { form, edits, fill, avatar, isSaving: busy, save, setAdminCanReply }
}
