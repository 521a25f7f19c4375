/** The uploads of one editor. Saves wait for all of them, so that no path of a phone's file ends up in a record. */
import { computed, ref } from 'vue'
import { writeLogLine } from '@/base/log'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { t } from '@/locale/lookup'
import { adoptLocalMediaFile } from '@/media/cache/disk-cache'
import {
  uploadAdminInstitutionImage,
  uploadMerchantInstitutionImage,
  type InstitutionImage,
} from '@/media/upload/institution-uploads'
import { pickCompressedImages } from '@/media/upload/pick'
import type { MediaSource } from '@/phone/capture/pickers'
import { hideLoading, showLoading, whileLoading } from '@/phone/layers/feedback'

export function createUploads(institutionId: number, isAdminMode: boolean) {
  const running = ref(0)
  const uploading = computed(() => running.value > 0)

  /** Counts as an upload for as long as `work` runs. With a text, the screen is blocked meanwhile. */
  async function whileUploading<T>(work: () => Promise<T>, blockingText?: string): Promise<T> {
    running.value++
    try {
      return await (blockingText ? whileLoading(blockingText, work) : work())
    } finally {
      running.value--
    }
  }

  /**
   * For a picker. What was chosen counts as an upload at once, while it is still being read and made smaller: nobody leaves
   * or publishes without it.
   */
  async function whilePicking<T>(pick: (onChosen: () => void) => Promise<T>): Promise<T> {
    let endPreparing = () => {}
    const onChosen = () => {
      running.value++
      showLoading(t('instEdit.preparingYourFiles'))
      endPreparing = () => {
        running.value--
        hideLoading()
      }
    }
    return pick(onChosen).finally(() => endPreparing())
  }

  /** The bare call of this role, for `uploadOneByOne`. */
  function sendImage(path: string, image: InstitutionImage = {}) {
    const send = isAdminMode ? uploadAdminInstitutionImage : uploadMerchantInstitutionImage
    return send(path, { ...image, institutionId })
  }

  /** Gives the picture as records keep it. The picked file becomes its cached copy. */
  function uploadImage(path: string, image?: InstitutionImage): Promise<MediaValue> {
    return whileUploading(async () => {
      const { url } = await sendImage(path, image)
      if (!url) throw new Error(t('common.uploadFailed'))
      await adoptLocalMediaFile(url, path).catch(error =>
        writeLogLine('warn', 'inst-edit prime upload cache', 'failed', error),
      )
      return coerceMediaValueOrEmpty(url)
    })
  }

  /** By a timer, so that whoever waited for an upload has put its result into the form by then. */
  async function untilUploaded(): Promise<void> {
    while (uploading.value) await sleepMs(80)
  }

  return {
    uploading,
    whileUploading,
    whilePicking,
    pickImages: (count: number, sources?: readonly MediaSource[]) =>
      whilePicking(onChosen => pickCompressedImages(count, sources, onChosen)),
    sendImage,
    uploadImage,
    untilUploaded,
  }
}
