import { parseMediaRefOrKey, type MediaValue } from '@/base/media-ref'
import { adoptLocalMediaFile } from '@/media/cache/disk-cache'
import { resolveImageToLocalFile } from '@/media/cache/image-files'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { openImageCropper, pickCompressedImages } from '@/media/upload/pick'
import { uploadReviewImage } from '@/media/upload/review-uploads'
import { showActionSheet, showToast, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'

function localCopyOf(picture: MediaValue): Promise<string> {
  return whileLoading('准备裁剪', () => resolveImageToLocalFile(picture)).catch((cause: unknown) => {
    throw new Error('下载图片失败', { cause })
  })
}

async function upload(file: string): Promise<MediaValue> {
  const { url } = await uploadReviewImage(file)
  const stored = parseMediaRefOrKey(url)
  if (!stored) throw new Error('图片上传失败')
  await adoptLocalMediaFile(url, file).catch(() => {})
  return stored
}

/** Crops a review's picture, or a new photo in its place. It is uploaded at once, and used when the review is saved. */
export function usePictureReplacement() {
  const { act } = useAction()

  async function replacePicture(picture: MediaValue, use: (fresh: MediaValue) => void): Promise<void> {
    const choice = await showActionSheet(['裁剪', '重新上传']).catch(() => null)
    if (choice === null) return
    const crops = choice === 0
    await act(
      async () => {
        const source = crops ? await localCopyOf(picture) : (await pickCompressedImages(1))[0]!
        const cropped = await openImageCropper(source, 'square')
        use(await askingToRetry(() => whileLoading('上传中', () => upload(cropped))))
        showToast('已更新', { icon: 'success' })
      },
      { failed: crops ? '裁剪失败' : '重新上传失败' },
    )
  }

  return { replacePicture }
}
