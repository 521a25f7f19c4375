/*
 * Shows, uploads and removes the photos of one timetable, one for each language. Uploads and
 * removals both end in `classes.timetables.update` with the fields that `photoFields` builds, and
 * the computeds read the result back through `timetable()`. The language picked last is kept here,
 * but it is shown only while it has a photo. Picking and sending use the editor's shared uploads.
 */
import { computed, ref, watch } from 'vue'
import { t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import {
  normalizeScheduleImageFocus,
  normalizeScheduleImageRef,
  scheduleImageForLang,
  type ScheduleImage,
} from '@/model/classes/schedule-images'
import type { ScheduleTemplate } from '@/model/classes/schedules'
import { showActionSheet, whileLoading } from '@/phone/layers/feedback'
import type { Language } from '@/ui/editing/bilingual-text'
import { useAction } from '@/ui/use-action'
import { useEditor } from '../../editor-context'
import { confirmRemoval } from '../confirm-removal'

/**
 * Serves removal too, which passes an empty photo. The focus is reset each time because the old
 * one belonged to the former picture. A Chinese photo is written to `scheduleImage` as well as
 * `scheduleImageZh`, so the two stay equal.
 */
function photoFields(language: Language, photo: ScheduleImage): Partial<ScheduleTemplate> {
  const focus = normalizeScheduleImageFocus(null)
  // It becomes "image" again for as long as either photo is there.
  const fields = { scheduleEntryMode: 'manual' } as const
  if (language === 'en') return { ...fields, scheduleImageEn: photo, scheduleImageEnFocus: focus }
  return {
    ...fields,
    scheduleImageZh: photo,
    scheduleImageZhFocus: focus,
    scheduleImage: photo,
    scheduleImageFocus: focus,
  }
}

/** The photos of a timetable. An administrator keeps both; everybody else sees only the one in the app's language. */
export function useTimetablePhotos(timetable: () => ScheduleTemplate) {
  const { classes, homeLocaleEditLang, isFullAdminMode, pickImages, uploading, uploadImage } = useEditor()

  const languages = computed<Language[]>(() => {
    const own = homeLocaleEditLang.value
    return isFullAdminMode ? [own, own === 'en' ? 'zh' : 'en'] : [own]
  })
  const photoIn = (language: Language) => scheduleImageForLang(timetable(), language)
  const uploaded = computed(() => languages.value.filter(photoIn))
  const chosen = ref(homeLocaleEditLang.value)
  watch(homeLocaleEditLang, own => (chosen.value = own))
  const language = computed({
    // With "en" chosen and only a Chinese photo there, this gives "zh"; with no photo at all, the
    // person's own language.
    get: () => (uploaded.value.includes(chosen.value) ? chosen.value : (uploaded.value[0] ?? homeLocaleEditLang.value)),
    set: value => (chosen.value = value),
  })

  const { act } = useAction()

  async function pickAndUpload(target: Language): Promise<void> {
    // Read before the first wait, so that the photo goes to the timetable it was picked for even
    // if another is shown by the time the upload ends.
    const { key } = timetable()
    const source = await showActionSheet([
      { text: t('instEdit.detailSchedulePickCamera'), icon: 'camera' },
      { text: t('instEdit.detailSchedulePickAlbum'), icon: 'image' },
    ])
    const [path] = await pickImages(1, [source === 0 ? 'camera' : 'album'])
    if (!path) return
    const send = () => uploadImage(path, { purpose: 'gallery' })
    // Only the sending is repeated on a retry; the file stays picked.
    const photo = await askingToRetry(() => whileLoading(t('common.uploading'), send))
    classes.timetables.update(key, photoFields(target, normalizeScheduleImageRef(photo)))
    chosen.value = target
  }

  return {
    languages,
    uploaded,
    language,
    photo: computed(() => photoIn(language.value)),

    upload(target: Language): void {
      // `uploading` covers the whole editor, so a tap does nothing while a file of another section
      // is on its way.
      if (!uploading.value) void act(() => pickAndUpload(target), { failed: t('common.uploadFailed') })
    },

    async remove(): Promise<void> {
      // Held from before the question, so that the photo removed is in the language that the
      // question named.
      const target = language.value
      const word = t(target === 'en' ? 'instEdit.nameEnSub' : 'instEdit.nameZhSub')
      const isConfirmed = await confirmRemoval({
        title: t('instEdit.deleteTimetableImage'),
        text: t('instEdit.deleteTimetableImageQuestion', { word }),
      })
      if (isConfirmed) classes.timetables.update(timetable().key, photoFields(target, ''))
    },
  }
}
