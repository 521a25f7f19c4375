import { computed, ref } from 'vue'
import { toNumber } from '@/base/fields'
import { getAppLocale, t, type MessageKey } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { pickAndCropAvatar } from '@/media/upload/pick'
import { normalizeCsConfig, type CsConfig } from '@/model/chat/cs-config'
import type { CsSettingsAnswer } from '@/model/chat/settings-answers'
import type { DeskSettingsCalls } from '@/model/chat/settings-calls'
import { institutionDisplayName } from '@/model/institution/home/card-readers'
import { showToast } from '@/phone/layers/feedback'
import { goBack, onPageShow, usePage, usePageTimers } from '@/phone/pages'
import { send } from '@/session/auth-request'
import { ensureLogin } from '@/session/login-redirect'
import { getCurrentUser } from '@/session/session-store'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { useChatSettingsForm } from './use-chat-settings-form'

/** What differs between the settings of a school and those of a sport hub. */
export interface DeskKind {
  name: 'school' | 'hub'
  calls: DeskSettingsCalls
  uploadAvatar: (file: string) => Promise<{ url: string }>
  texts: Record<'invalidId' | 'scheduleHint' | 'welcomeZh' | 'welcomeEn' | 'saveHint', MessageKey>
}

interface Draft {
  config: CsConfig
  nickName: string
  welcomeZh: string
  welcomeEn: string
}

function toDraft({ csConfig }: Pick<CsSettingsAnswer, 'csConfig'>): Draft {
  const config = normalizeCsConfig(csConfig, getCurrentUser()?.uid)
  const { displayNickName, welcomeMessage, welcomeMessageEn } = config
  return {
    config,
    nickName: displayNickName ?? '',
    welcomeZh: welcomeMessage ?? '',
    welcomeEn: welcomeMessageEn ?? '',
  }
}

export function useDeskSettings(kind: DeskKind) {
  const { query, look } = usePage()
  const id = toNumber(query.id) ?? 0
  const { laterOnTop } = usePageTimers()
  const saving = useAction()
  const picking = useAction()

  const { form: draft, isEdited, showLoaded, save } = useChatSettingsForm(`${kind.name}_${id}`, toDraft({}))
  const uploadingFile = ref('')
  /** Shown in place of its address, which would first have to be loaded. */
  const uploaded = ref<{ file: string; url: string }>()
  /** A save waits for it, so that it never leaves out the picture that is shown. */
  let avatarUpload: Promise<void> = Promise.resolve()

  const fetchSettings = () => send(kind.calls.read, { id, locale: getAppLocale() })
  const loader = useLoader(fetchSettings, {
    failureToast: error => wordsOf(error) || t('merchantCs.loadFail'),
    isEdited,
    onLoaded: answer => showLoaded(toDraft(answer)),
  })

  const defaultName = computed((): string => {
    const { defaultDisplay, defaultNickNameEn, defaultNickNameZh } = loader.data.value ?? {}
    return institutionDisplayName({
      name: defaultNickNameEn || defaultDisplay?.nickNameEn,
      nameZh: defaultNickNameZh || defaultDisplay?.nickNameZh,
    })
  })
  if (kind.name === 'school') look.title = () => (loader.hasLoaded.value ? defaultName.value : '')

  onPageShow(() => {
    if (!ensureLogin()) return
    if (id) return void (loader.hasLoaded.value ? loader.refresh() : loader.load())
    showToast(t(kind.texts.invalidId))
    laterOnTop(() => void goBack(), 600)
  })

  const changeAvatar = () =>
    picking.act(
      async () => {
        const file = await pickAndCropAvatar()
        uploadingFile.value = file
        const upload = askingToRetry(() => kind.uploadAvatar(file))
          .then(({ url }) => {
            uploaded.value = { file, url }
            draft.value.config.displayAvatarUrl = url
          })
          .finally(() => (uploadingFile.value = ''))
        avatarUpload = upload.catch(() => {})
        await upload
      },
      { failed: t('common.uploadFailed') },
    )

  function useDefaultAvatar(): void {
    draft.value.config.displayAvatarUrl = null
    showToast(t('merchantCs.useDefaultAvatarDone'))
  }

  function useDefaultNick(): void {
    draft.value.nickName = ''
    showToast(t('merchantCs.nickRestored'))
  }

  async function sendDraft({ config, nickName, welcomeZh, welcomeEn }: Draft): Promise<Draft> {
    const csConfig: CsConfig = {
      ...config,
      displayNickName: nickName.trim() || null,
      welcomeMessage: welcomeZh.trim() || null,
      welcomeMessageEn: welcomeEn.trim() || null,
    }
    const answer = await send(kind.calls.save, { id, csConfig, locale: getAppLocale() })
    loader.cancel()
    return toDraft(answer)
  }

  async function saveDraft(): Promise<void> {
    await avatarUpload
    await save(async () => toDraft(await fetchSettings()), sendDraft)
    showToast(t('common.saved'), { icon: 'success' })
  }

  return {
    draft,
    defaultName,
    hubTitle: computed(() => loader.data.value?.hubTitle?.trim() || defaultName.value),
    avatar: computed(() => {
      const { displayAvatarUrl } = draft.value.config
      if (uploadingFile.value) return uploadingFile.value
      if (displayAvatarUrl && displayAvatarUrl === uploaded.value?.url) return uploaded.value.file
      return displayAvatarUrl || loader.data.value?.defaultDisplay?.avatarUrl
    }),
    uploadingFile,
    state: loader.state,
    saving: saving.busy,
    load: loader.load,
    save: () => saving.act(saveDraft, { failed: t('common.saveFailed') }),
    changeAvatar,
    useDefaultAvatar,
    useDefaultNick,
  }
}
