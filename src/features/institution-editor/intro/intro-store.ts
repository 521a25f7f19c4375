import { shallowRef } from 'vue'
import { toList } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import { normalizeIntroImageRefs } from '@/model/institution/intro-images'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import { uploadOneByOne } from '@/ui/editing/pictures/upload-one-by-one'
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
  /** Picked pictures that haven't arrived yet. They outlast a reload, and then set out again. */
  const underWay = shallowRef<readonly string[]>([])
  const { act } = useAction()

  const store = {
    load(content: InstitutionRecord) {
      text.value = { zh: content.intro ?? '', en: content.introEn ?? '' }
      introImages.value = content.introImages ?? []
      showIntroImages.value = content.showIntroImages !== false
      const cutOff = toList(content.introUploads)
      if (cutOff.length > 0 && underWay.value.length === 0) void send(cutOff)
    },
    content: () => ({
      intro: text.value.zh.trim(),
      introEn: text.value.en.trim(),
      introImages: normalizeIntroImageRefs(introImages.value),
      showIntroImages: showIntroImages.value,
    }),
    localDrafts: () => (underWay.value.length > 0 ? { introUploads: [...underWay.value] } : null),
    refusePublish() {
      if (introImages.value.length === 0 || normalizeIntroImageRefs(introImages.value).length > 0) return ''
      return t('instEdit.introPhotosFailed')
    },
    isEmpty: { intro: () => !isFilled(text.value), introImages: () => introImages.value.length === 0 },
  } satisfies EditorStore

  function takeIn(picture: MediaValue, path: string): void {
    underWay.value = underWay.value.filter(each => each !== path)
    edit('edit-anchor-inst-intro', () => (introImages.value = [...introImages.value, picture]))
  }

  async function uploadBatch(paths: readonly string[]): Promise<void> {
    underWay.value = paths
    const sendOne = (path: string) => sendImage(path, { purpose: 'intro' })
    try {
      await whileUploading(() => uploadOneByOne(paths, sendOne, { onArrived: takeIn }))
    } finally {
      underWay.value = []
    }
  }

  const send = (paths: readonly string[]) => act(() => uploadBatch(paths), { failed: t('common.uploadFailed') })

  return {
    ...store,
    text: editable('edit-anchor-intro', text),
    introImages: editable('edit-anchor-inst-intro', introImages),
    showIntroImages: editable('edit-anchor-inst-intro', showIntroImages),

    async pickIntroImagesBatch(remain: number): Promise<void> {
      if (uploading.value) return
      await act(async () => uploadBatch(await pickImages(remain)), { failed: t('common.uploadFailed') })
    },
  }
}
