import { computed, ref } from 'vue'
import { moveListEntry } from '@/base/lists'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { toFocusFields, type FocusPoint } from '@/model/gallery/focus-point'
import {
  buildGallerySlotsFromContent,
  gallerySlotsToFocusList,
  gallerySlotsToImageList,
  gallerySlotsToLabelList,
  listFilledGallerySlots,
  packGallerySlots,
  remainingGalleryCapacity,
  type GallerySlot,
} from '@/model/gallery/gallery-slots'
import { showToast } from '@/phone/layers/feedback'
import { useHubEditor } from '../editor-context'

/** The pictures of a fitness class's page. Positions count the pictures, not the 48 places that store them. */
export function useVenueGallery() {
  const { form, change, changeContent, pickPictures } = useHubEditor()

  const entries = computed(() => {
    const { images, content } = form.value
    return listFilledGallerySlots(
      buildGallerySlotsFromContent(
        images.map(coerceMediaValueOrEmpty),
        content.galleryImageFocus,
        content.galleryLabels,
      ),
    )
  })
  const pictures = computed(() => entries.value.map(({ slot }) => slot))
  const remain = computed(() => remainingGalleryCapacity(pictures.value))
  /** The position of the picture that is being framed, else -1. */
  const framedAt = ref(-1)

  /** Pictures, tags and framings are three lists that have to stay aligned. */
  function keep(changed: readonly Partial<GallerySlot>[]): void {
    const slots = packGallerySlots(changed, [])
    change({ images: gallerySlotsToImageList(slots) })
    changeContent({ galleryLabels: gallerySlotsToLabelList(slots), galleryImageFocus: gallerySlotsToFocusList(slots) })
  }

  function changePicture(position: number, fields: Partial<GallerySlot>): void {
    keep(pictures.value.map((slot, at) => (at === position ? { ...slot, ...fields } : slot)))
  }

  async function add(): Promise<void> {
    const firstNew = pictures.value.length
    const added = await pickPictures(remain.value, { onArrived: url => keep([...pictures.value, { url }]) })
    if (added.length > 0) framedAt.value = firstNew
  }

  /** The new picture takes over the tag and the framing. */
  async function replaceFramed(): Promise<void> {
    const position = framedAt.value
    framedAt.value = -1
    const [url] = await pickPictures(1)
    if (!url) return
    changePicture(position, { url })
    framedAt.value = position
  }

  function keepFocus(focus: FocusPoint): void {
    changePicture(framedAt.value, toFocusFields(focus))
    framedAt.value = -1
    showToast(t('hubEdit.framingSaved'), { icon: 'success' })
  }

  return {
    entries,
    pictures,
    remain,
    framedAt,
    add,
    replaceFramed,
    keepFocus,
    setTag: (position: number, tag: string) => changePicture(position, { tag }),
    move: (from: number, to: number) => keep(moveListEntry(pictures.value, from, to)),
    remove: (position: number) => keep(pictures.value.filter((_, at) => at !== position)),
  }
}
