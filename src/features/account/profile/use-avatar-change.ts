import { ref } from 'vue'
import { toRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { forgetSignedMediaUrl } from '@/media/cache/display-memo'
import { pickAndCropAvatar } from '@/media/upload/pick'
import { reachedChangeLimit } from '@/model/account/change-quota'
import { showToast } from '@/phone/layers/feedback'
import { useIsOnTop } from '@/phone/pages'
import { uploadAvatarFile } from '@/records/account/profile-calls'
import { refreshUserProfile } from '@/session/refresh'
import { getCurrentUser } from '@/session/session-store'
import { useAction } from '@/ui/use-action'
import { applyUser } from './use-profile'

export function useAvatarChange() {
  const isOnTop = useIsOnTop()
  const { act } = useAction()
  /** The cropped file, for as long as it is being uploaded. */
  const tempAvatar = ref('')
  /** The server may keep the old key for the new picture, so whatever shows it is made anew. */
  const uploadCount = ref(0)

  async function upload(file: string): Promise<void> {
    tempAvatar.value = file
    try {
      const answer = await uploadAvatarFile(file)
      applyUser(answer)
      forgetSignedMediaUrl(coerceMediaValueOrEmpty(toRecord(answer.user).avatarUrl))
      uploadCount.value++
      showToast(t('personalInfo.avatarSaved'), { icon: 'success' })
    } finally {
      tempAvatar.value = ''
    }
  }

  const changeAvatar = () =>
    act(
      async () => {
        // Nobody should pick and crop a picture only to have it refused.
        await refreshUserProfile({ notify: false, force: true })
        if (!isOnTop()) return
        const limit = reachedChangeLimit(getCurrentUser(), 'avatar')
        if (limit) showToast(t('mine.avatarChangeLimit', limit), { duration: 3000 })
        else await upload(await pickAndCropAvatar())
      },
      { failed: t('common.saveFailed') },
    )

  return { tempAvatar, uploadCount, changeAvatar }
}
