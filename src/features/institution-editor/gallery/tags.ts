/** The tabs of the gallery: which one is open, the school's own tags, and their order. */
import { computed, ref, shallowRef, watch } from 'vue'
import { moveListEntry } from '@/base/lists'
import { t } from '@/locale/lookup'
import {
  customGalleryTagsFromLibrary,
  FIXED_GALLERY_TAGS,
  isFixedGalleryTag,
  MAX_CUSTOM_TAGS,
  normalizeGalleryTag,
  normalizeGalleryTagOrder,
  normalizeGalleryTagText,
  type CustomGalleryTag,
} from '@/model/gallery/gallery-tags'
import { ALBUM_TAG } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import type { EditorCore } from '../core/editor-core'
import type { Photos } from './photos'

const customTagsIn = (list: unknown) => normalizeGalleryTagOrder(list).filter(tag => !isFixedGalleryTag(tag))

export function createTags({ edit, guide }: EditorCore, { slots }: Photos) {
  const library = shallowRef<CustomGalleryTag[]>([])
  const order = shallowRef<string[]>([])
  /** "" shows all photos. */
  const activeTag = ref('')
  /** The tag of each place before they were cleared. */
  const clearedTags = shallowRef<string[] | null>(null)
  const change = (work: () => void) => edit('edit-anchor-gallery', work)

  /** A tag that only photos carry has a tab too. */
  const customTabs = computed(() => {
    const tags = customTagsIn([...library.value, ...slots.value.map(slot => slot.tag)])
    return customTagsIn([...order.value.filter(tag => tags.includes(tag)), ...tags])
  })
  const detailGalleryHasImageTags = computed(() => slots.value.some(slot => slot.url && slot.tag))

  function followGuide(): void {
    if (guide.isAt('galleryVideo')) activeTag.value = ALBUM_TAG
    if (!guide.isAt('galleryAlbum')) return
    const subStep = guide.gallerySub.value
    if (subStep !== 'custom') activeTag.value = FIXED_GALLERY_TAGS[subStep]
    else if (!customTabs.value.includes(activeTag.value)) activeTag.value = customTabs.value[0] ?? ''
  }
  watch([guide.isOn, guide.field, guide.gallerySub, customTabs], followGuide)

  function setLibrary(tags: readonly CustomGalleryTag[]): void {
    library.value = customGalleryTagsFromLibrary(tags)
  }

  function retag(from: string, to: string): void {
    for (const slot of slots.value) {
      if (slot.tag === from) slot.tag = to
      // A deleted photo stays in sight under the new name.
      if (to && slot.restoreBackup?.tag === from) slot.restoreBackup.tag = to
    }
    if (activeTag.value === from) activeTag.value = to
  }

  /** Names are compared as they will be kept: two that are cut to the same text would be one tag. */
  function refusalOf(text: string, editedIndex?: number): string {
    if (editedIndex === undefined && customTabs.value.length >= MAX_CUSTOM_TAGS) return t('instEdit.tooManyGalleryTags')
    if (!text) return t('instEdit.tagZhPlaceholder')
    if (isFixedGalleryTag(text)) return t('instEdit.galleryTagIsDefault')
    const isTaken = library.value.some((tag, index) => index !== editedIndex && normalizeGalleryTagText(tag) === text)
    return isTaken ? t('instEdit.galleryTagExists') : ''
  }

  return {
    library,
    activeTag,
    customTabs,
    detailGalleryHasImageTags,
    canRestoreTags: computed(() => clearedTags.value !== null),

    load({ galleryTagLibrary, galleryTagOrder }: InstitutionRecord): void {
      library.value = customGalleryTagsFromLibrary(galleryTagLibrary)
      order.value = customTagsIn(galleryTagOrder)
      clearedTags.value = null
      activeTag.value ||= ALBUM_TAG
      followGuide()
    },
    content: (): InstitutionRecord => ({ galleryTagLibrary: library.value, galleryTagOrder: order.value }),

    /** Outside of the guide, a second tap leaves the tab. */
    tapTab(tag: string): void {
      activeTag.value = tag === activeTag.value && !guide.isOn.value ? '' : tag
    },

    reorderDetailGalleryTags: (from: number, to: number) =>
      change(() => {
        order.value = moveListEntry(customTabs.value, from, to)
        const placeOf = (tag: CustomGalleryTag) => order.value.indexOf(normalizeGalleryTagText(tag))
        setLibrary([...library.value].sort((a, b) => placeOf(a) - placeOf(b)))
      }),

    /** A new tag, or the one at `index` anew. False when it was refused, which a toast explains. */
    saveTag(tag: CustomGalleryTag, index?: number): boolean {
      const text = normalizeGalleryTagText(normalizeGalleryTag(tag))
      const isCut = tag.label !== '' && text.replace(/ /g, '') !== tag.label.replace(/\s/g, '')
      const refusal = isCut && !isFixedGalleryTag(text) ? t('instEdit.tagTooLong') : refusalOf(text, index)
      if (refusal) showToast(refusal)
      else if (index === undefined) change(() => setLibrary([...library.value, tag]))
      else
        change(() => {
          retag(normalizeGalleryTagText(library.value[index]), text)
          setLibrary(library.value.map((each, at) => (at === index ? tag : each)))
        })
      return !refusal
    },

    moveTag: (from: number, to: number) => change(() => setLibrary(moveListEntry(library.value, from, to))),

    removeTag: (index: number) =>
      change(() => {
        retag(normalizeGalleryTagText(library.value[index]), '')
        setLibrary(library.value.filter((_, at) => at !== index))
      }),

    clearDetailGalleryImageTags(): void {
      if (!detailGalleryHasImageTags.value) return
      change(() => {
        clearedTags.value = slots.value.map(slot => slot.tag)
        for (const slot of slots.value) if (slot.url) slot.tag = ''
        activeTag.value = ''
      })
    },

    restoreDetailGalleryImageTags(): void {
      const cleared = clearedTags.value
      if (!cleared) return
      change(() => {
        for (const [index, slot] of slots.value.entries()) if (slot.url) slot.tag = cleared[index] ?? ''
        clearedTags.value = null
      })
    },
  }
}
