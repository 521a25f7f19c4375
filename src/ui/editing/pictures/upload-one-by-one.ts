import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { localText, t } from '@/locale/lookup'
import { adoptLocalMediaFile } from '@/media/cache/disk-cache'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { hideLoading, showLoading } from '@/phone/layers/feedback'

const countedText = (number: number, total: number) => `${t('instEdit.galleryIntroVideoUploading')} ${number}/${total}`

/**
 * Uploads picked pictures in their order behind the loading indicator, and gives them as records keep them. A
 * failure that stays one rejects the whole batch; `onArrived` has had each picture before it by then.
 *
 *     const added = await uploadOneByOne(await pickCompressedImages(remain), path => uploadHubImage(path, { module }))
 *     showToast(uploadedText(added.length), { icon: 'success' })
 */
export async function uploadOneByOne(
  paths: readonly string[],
  upload: (path: string) => Promise<{ url?: string }>,
  loadingText = countedText,
  onArrived: (picture: MediaValue) => void = () => {},
): Promise<MediaValue[]> {
  const pictures: MediaValue[] = []
  try {
    for (const path of paths) {
      const { url } = await askingToRetry(() => {
        showLoading(loadingText(pictures.length + 1, paths.length))
        return upload(path).catch(error => {
          hideLoading()
          throw error
        })
      })
      if (!url) throw new Error(t('common.uploadFailed'))
      await adoptLocalMediaFile(url, path)
      pictures.push(coerceMediaValueOrEmpty(url))
      onArrived(pictures.at(-1)!)
    }
    return pictures
  } finally {
    hideLoading()
  }
}

export function uploadedText(count: number): string {
  return localText(count > 1 ? [`已上传${count}张`, `${count} pictures uploaded`] : ['上传成功', 'Uploaded'])
}
