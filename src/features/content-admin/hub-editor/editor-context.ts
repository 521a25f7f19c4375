/** The service that is being edited, for all fields of its page. It lives as long as the page. */
import { computed, inject, provide, shallowRef, type InjectionKey } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { pickCompressedImages } from '@/media/upload/pick'
import { normalizeSwimContent } from '@/model/hub/sports-class'
import { createBlankHubItem, type HubItem } from '@/model/hub/hub-items'
import { usePage } from '@/phone/pages'
import { uploadHubImage } from '@/records/hub/hub-image-upload'
import { uploadOneByOne } from '@/ui/editing/pictures/upload-one-by-one'
import { useAction } from '@/ui/use-action'
import { createClassTimes } from './swim/class-times'

const MAX_PICTURES_AT_ONCE = 6

function createHubEditor() {
  /** Texts stand in it as they were typed; they are tidied on their way to the server. */
  const form = shallowRef(createBlankHubItem('', ''))
  const upload = useAction()

  function change(fields: Partial<HubItem>): void {
    form.value = { ...form.value, ...fields }
  }

  function changeContent(fields: HubItem['content']): void {
    change({ content: { ...form.value.content, ...fields } })
  }

  /** Gives those that have arrived, and tells of the others. `onArrived` has each at once. */
  async function pickPictures(
    count: number,
    { loadingText, onArrived }: { loadingText?: string; onArrived?: (picture: MediaValue) => void } = {},
  ): Promise<MediaValue[]> {
    let pictures: MediaValue[] = []
    await upload.act(
      async () => {
        const paths = await pickCompressedImages(Math.min(count, MAX_PICTURES_AT_ONCE))
        const send = (path: string) => uploadHubImage(path, { module: form.value.module })
        pictures = await uploadOneByOne(paths, send, {
          loadingText: loadingText ? () => loadingText : undefined,
          onArrived,
        })
      },
      { failed: t('common.uploadFailed') },
    )
    return pictures
  }

  const swimContent = computed(() => normalizeSwimContent(form.value.content))

  return {
    form,
    swimContent,
    classTimes: createClassTimes(swimContent, changeContent, usePage().query),
    change,
    changeContent,
    uploading: upload.busy,
    pickPictures,
  }
}

export type HubEditor = ReturnType<typeof createHubEditor>

const KEY: InjectionKey<HubEditor> = Symbol('hub editor')

export function provideHubEditor(): HubEditor {
  const editor = createHubEditor()
  provide(KEY, editor)
  return editor
}

export const useHubEditor = (): HubEditor => inject(KEY)!
