import { shallowRef } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { normalizeFocusPoint } from '@/model/gallery/focus-point'
import { pickHomeCoverImages } from '@/model/gallery/cover'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import type { EditorCore } from '../core/editor-core'

/** The cover of the home card and the one before it. The focus stays where it is when they change places. */
export function createCover({ edit, editable, pickImages, uploading, whileUploading, uploadImage }: EditorCore) {
  const homeImages = shallowRef<MediaValue[]>([])
  const homeCoverFocus = shallowRef(normalizeFocusPoint(null))
  const { act } = useAction()

  async function uploadCover(): Promise<void> {
    const [path] = await pickImages(1)
    const upload = () => uploadImage(path!, { purpose: 'list-cover' })
    const cover = await askingToRetry(() => whileUploading(upload, t('common.uploading')))
    edit('edit-anchor-home', () => {
      homeImages.value = [cover, ...homeImages.value.slice(0, 1)]
      homeCoverFocus.value = normalizeFocusPoint(null)
    })
  }

  return {
    homeImages,
    homeCoverFocus: editable('edit-anchor-home', homeCoverFocus),

    load(content: InstitutionRecord): void {
      homeImages.value = pickHomeCoverImages(content.homeImages, content.images)
      homeCoverFocus.value = normalizeFocusPoint(content.homeCoverFocus)
    },
    content: () => ({ homeImages: pickHomeCoverImages(homeImages.value), homeCoverFocus: homeCoverFocus.value }),

    /** True when there is a new cover. */
    async pickHomeCover(): Promise<boolean> {
      if (!uploading.value) return act(uploadCover, { failed: t('common.uploadFailed') })
      showToast(t('instEdit.uploadRunning'))
      return false
    },

    swapToPrevAsCurrent(): void {
      edit('edit-anchor-home', () => {
        homeImages.value = [...homeImages.value].reverse()
        showToast(t('instEdit.previousCoverRestored'), { icon: 'success' })
      })
    },
  }
}
