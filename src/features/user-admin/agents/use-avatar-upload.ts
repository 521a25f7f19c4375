import { ref } from 'vue'
import { parseMediaRef, type MediaValue } from '@/base/media-ref'
import { adoptLocalMediaFile } from '@/media/cache/disk-cache'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { pickImageFromCameraOrAlbum } from '@/media/upload/pick'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'

/** An avatar is stored as soon as it is picked. `upload` sends the file and gives what the server made of it. */
export function useAvatarUpload(upload: (file: string) => Promise<MediaValue>) {
  const { act } = useAction()
  /** Shown until the upload has ended. */
  const file = ref('')

  async function send(): Promise<void> {
    const stored = parseMediaRef(await upload(file.value))
    // Spares a download of the picture that was just sent.
    if (stored) await adoptLocalMediaFile(stored.key, file.value, stored.updatedAt).catch(() => '')
  }

  async function pickAndSend(): Promise<void> {
    file.value = await pickImageFromCameraOrAlbum()
    await askingToRetry(() => whileLoading('上传中…', send)).finally(() => (file.value = ''))
    showToast('头像已更新', { icon: 'success' })
  }

  return { file, pick: () => act(pickAndSend, { failed: '上传失败' }) }
}
