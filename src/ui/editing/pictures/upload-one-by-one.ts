import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { localText, t } from '@/locale/lookup'
import { adoptLocalMediaFile } from '@/media/cache/disk-cache'
import { askingToRetry, isCutOff } from '@/media/upload/ask-to-retry'
import { hideLoading, showLoading, showToast } from '@/phone/layers/feedback'
import { wordsOf } from '@/ui/use-action'

const countedText = (number: number, total: number) => `${t('instEdit.galleryIntroVideoUploading')} ${number}/${total}`

interface Batch {
  loadingText?: (number: number, total: number) => string
  /** Has each picture at once, so that not even the end of the app takes it back. */
  onArrived?: (picture: MediaValue, path: string) => void
}

/**
 * Uploads picked pictures in their order behind the loading indicator, tells what has become of them, and gives those that
 * have arrived, as records keep them. One that fails doesn't take the others with it.
 *
 *     const takeIn = (picture: MediaValue) => (pictures.value = [...pictures.value, picture])
 *     await uploadOneByOne(await pickCompressedImages(remain), uploadHubImage, { onArrived: takeIn })
 */
export async function uploadOneByOne(
  paths: readonly string[],
  upload: (path: string) => Promise<{ url?: string }>,
  { loadingText = countedText, onArrived }: Batch = {},
): Promise<MediaValue[]> {
  const pictures: MediaValue[] = []
  const failures: string[] = []
  let givenUp: unknown

  async function send(path: string): Promise<void> {
    const { url } = await askingToRetry(() => {
      showLoading(loadingText(failures.length + 1, paths.length))
      return upload(path).finally(hideLoading)
    })
    if (!url) throw new Error(t('common.uploadFailed'))
    await adoptLocalMediaFile(url, path).catch(() => {})
    const picture = coerceMediaValueOrEmpty(url)
    pictures.push(picture)
    onArrived?.(picture, path)
  }

  for (const path of paths) {
    try {
      if (givenUp) throw givenUp
      await send(path)
      failures.push('')
    } catch (error) {
      // Whoever gives up a bad connection isn't asked again for each of the others.
      if (isCutOff(error)) givenUp = error
      failures.push(uploadFailureText(error))
    }
  }
  tellUploads(failures)
  return pictures
}

export const uploadFailureText = (error: unknown) => wordsOf(error) || t('common.uploadFailed')

/** Takes why each of the picked pictures has failed, "" for those that have arrived. */
export function tellUploads(failures: readonly string[]): void {
  const failed = failures.flatMap((failure, index) => (failure ? [index + 1] : []))
  const arrived = failures.length - failed.length
  if (failed.length === 0) return showToast(uploadedText(arrived), { icon: 'success' })
  const reason = failures.find(Boolean)!
  const numbers = failed.join(localText(['、', ', ']))
  const words = t('common.uploadedButNot', { n: arrived, numbers, reason })
  showToast(arrived > 0 ? words : reason, { duration: 4000 })
}

export function uploadedText(count: number): string {
  return count > 1 ? t('common.picturesUploaded', { n: count }) : t('common.uploaded')
}
