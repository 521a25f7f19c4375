import { computed, reactive, ref } from 'vue'
import { withLocaleQuery } from '@/api/query'
import { toNumber } from '@/base/fields'
import { getAppLocale, translateMessage, type MessageKey } from '@/locale/lookup'
import { pickAndCropAvatar } from '@/media/upload/pick'
import { defaultCsConfig, normalizeCsConfig, type CsConfig } from '@/model/chat/cs-config'
import type { CsSettingsAnswer } from '@/model/chat/settings-answers'
import { institutionDisplayName } from '@/model/institution/card-readers'
import { showToast } from '@/phone/layers/feedback'
import { goBack, onPageHide, onPageShow, setNavTitle, usePage, usePageTimers } from '@/phone/pages'
import { authApiRequest } from '@/session/auth-request'
import { ensureLogin } from '@/session/login-redirect'
import { getCurrentUser } from '@/session/session-store'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

/** What differs between the settings of a school and those of a sport hub. */
export interface DeskKind {
  pathOf: (id: number) => string
  uploadAvatar: (file: string) => Promise<{ url: string }>
  /** By default the page takes the name of the school. */
  pageTitle?: MessageKey
  texts: Record<'invalidId' | 'scheduleHint' | 'welcomeZh' | 'welcomeEn' | 'saveHint', MessageKey>
}

export function useDeskSettings(kind: DeskKind) {
  const id = toNumber(usePage().query.id) ?? 0
  const { laterOnTop } = usePageTimers()
  const saving = useAction()
  const picking = useAction()

  const draft = reactive({ config: defaultCsConfig(), nickName: '', welcomeZh: '', welcomeEn: '' })
  /** Uploaded in this visit and not saved yet. It outlasts a reload. */
  const newAvatar = ref<{ file: string; url: string }>()
  const uploadingFile = ref('')

  const loader = useLoader(() => authApiRequest<CsSettingsAnswer>({ path: withLocaleQuery(kind.pathOf(id)) }), {
    failureToast: error => wordsOf(error) || translateMessage('merchantCs.loadFail'),
    onLoaded(answer) {
      fillDraft(answer)
      setNavTitle(() => (kind.pageTitle ? translateMessage(kind.pageTitle) : defaultName.value))
    },
  })

  const defaultName = computed((): string => {
    const names = loader.data.value?.defaultDisplay
    return institutionDisplayName({ name: names?.nickNameEn, nameZh: names?.nickNameZh })
  })

  function fillDraft({ csConfig }: CsSettingsAnswer): void {
    draft.config = normalizeCsConfig(csConfig, getCurrentUser()?.uid)
    draft.nickName = draft.config.displayNickName ?? ''
    draft.welcomeZh = draft.config.welcomeMessage ?? ''
    draft.welcomeEn = draft.config.welcomeMessageEn ?? ''
  }

  // The way back from the crop page must not replace what was typed.
  let leftToCrop = false
  onPageHide(() => (leftToCrop = picking.busy.value && !uploadingFile.value))
  onPageShow(() => {
    if (!ensureLogin() || leftToCrop) return
    if (id) return void loader.load()
    showToast(translateMessage(kind.texts.invalidId))
    laterOnTop(() => void goBack(), 600)
  })

  const changeAvatar = () =>
    picking.act(
      async () => {
        const file = await pickAndCropAvatar()
        uploadingFile.value = file
        const { url } = await kind.uploadAvatar(file).finally(() => (uploadingFile.value = ''))
        newAvatar.value = { file, url }
      },
      { failed: translateMessage('common.uploadFailed') },
    )

  function useDefaultAvatar(): void {
    newAvatar.value = undefined
    draft.config.displayAvatarUrl = null
    showToast(translateMessage('merchantCs.useDefaultAvatarDone'))
  }

  function useDefaultNick(): void {
    draft.nickName = ''
    showToast(translateMessage('merchantCs.nickRestored'))
  }

  async function sendDraft(): Promise<void> {
    const sentAvatar = newAvatar.value
    const csConfig: CsConfig = {
      ...draft.config,
      displayNickName: draft.nickName.trim() || null,
      displayAvatarUrl: sentAvatar?.url ?? draft.config.displayAvatarUrl,
      welcomeMessage: draft.welcomeZh.trim() || null,
      welcomeMessageEn: draft.welcomeEn.trim() || null,
    }
    const data = { csConfig, locale: getAppLocale() }
    fillDraft(await authApiRequest<CsSettingsAnswer>({ path: kind.pathOf(id), method: 'PATCH', data }))
    if (newAvatar.value === sentAvatar) newAvatar.value = undefined
    showToast(translateMessage('common.saved'), { icon: 'success' })
  }

  return {
    draft,
    defaultName,
    hubTitle: computed(() => loader.data.value?.hubTitle?.trim() || defaultName.value),
    avatar: computed(
      () =>
        uploadingFile.value ||
        newAvatar.value?.file ||
        draft.config.displayAvatarUrl ||
        loader.data.value?.defaultDisplay.avatarUrl,
    ),
    uploadingFile,
    state: computed(() => (loader.isLoading.value ? 'loading' : loader.state.value)),
    saving: saving.busy,
    load: loader.load,
    save: () => saving.act(sendDraft, { failed: translateMessage('common.saveFailed') }),
    changeAvatar,
    useDefaultAvatar,
    useDefaultNick,
  }
}
