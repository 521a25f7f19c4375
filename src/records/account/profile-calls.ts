/** Changes to the signed-in person's profile. The caller hands an answer's `user` to `setSession`. */
import { handlePhoneReverifyError } from '@/api/account-gates'
import { ApiError } from '@/api/api-error'
import type { LooseRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { postFile } from '@/media/upload/upload-core'
import { saveProfile, uploadAvatar, type ProfileChange } from '@/model/account/calls'
import { send } from '@/session/auth-request'

export const patchUserProfile = (fields: ProfileChange) => send(saveProfile, fields)

/** By the path of a call. */
export async function uploadUserFile(filePath: string, { path }: { path: string }) {
  if (!filePath) throw new ApiError(t('common.noPictureWasChosen'))
  try {
    return await askingToRetry(() => postFile(path, { filePath, timeout: 60_000 }))
  } catch (error) {
    handlePhoneReverifyError(error)
    throw error
  }
}

/** The answer holds the changed `user`, or at least `avatarUrl`. Too many changes: the code "PROFILE_CHANGE_LIMIT". */
export function uploadAvatarFile(filePath: string): Promise<LooseRecord> {
  return uploadUserFile(filePath, uploadAvatar)
}
