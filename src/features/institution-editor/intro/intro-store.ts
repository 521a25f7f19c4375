import { shallowRef } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import { normalizeIntroImageRefs } from '@/model/institution/intro-images'
import { showToast } from '@/phone/layers/feedback'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import { uploadedText, uploadOneByOne } from '@/ui/editing/pictures/upload-one-by-one'
import { useAction } from '@/ui/use-action'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

/** The school's introduction, and the pictures that its page shows one below the other. */
export function createIntroStore({
  edit,
  editable,
  isFilled,
  uploading,
  whileUploading,
  pickImages,
  sendImage,
}: EditorCore) {
  const text = shallowRef<BilingualText>({ zh: '', en: '' })
  const introImages = shallowRef<MediaValue[]>([])
  const showIntroImages = shallowRef(true)
  const { act } = useAction()

  const store = {
    load(content: InstitutionRecord) {
      text.value = { zh: content.intro ?? '', en: content.introEn ?? '' }
      introImages.value = content.introImages ?? []
      showIntroImages.value = content.showIntroImages !== false
    },
    content: () => ({
      intro: text.value.zh.trim(),
      introEn: text.value.en.trim(),
      introImages: normalizeIntroImageRefs(introImages.value),
      showIntroImages: showIntroImages.value,
    }),
    refusePublish() {
      if (introImages.value.length === 0 || normalizeIntroImageRefs(introImages.value).length > 0) return ''
      return t('instEdit.introPhotosCouldNot')
    },
    isEmpty: { intro: () => !isFilled(text.value), introImages: () => introImages.value.length === 0 },
  } satisfies EditorStore

  async function uploadBatch(remain: number): Promise<void> {
    const paths = await pickImages(remain)
    const added = await whileUploading(() => uploadOneByOne(paths, path => sendImage(path, { purpose: 'intro' })))
    edit('edit-anchor-inst-intro', () => (introImages.value = [...introImages.value, ...added]))
    showToast(uploadedText(added.length), { icon: 'success' })
  }

  return {
    ...store,
    text: editable('edit-anchor-intro', text),
    introImages: editable('edit-anchor-inst-intro', introImages),
    showIntroImages: editable('edit-anchor-inst-intro', showIntroImages),

    async pickIntroImagesBatch(remain: number): Promise<void> {
      if (!uploading.value) await act(() => uploadBatch(remain), { failed: t('common.uploadFailed') })
    },
  }
}
