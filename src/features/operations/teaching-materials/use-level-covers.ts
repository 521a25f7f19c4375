import { computed, reactive } from 'vue'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { uploadAdminInstitutionImage } from '@/media/upload/institution-uploads'
import { pickAndCropImages } from '@/media/upload/pick'
import { appendLevels, removeLevel } from '@/model/faculty/level-edits'
import { MAX_MATERIAL_LEVELS, type TeachingMaterial } from '@/model/faculty/materials'
import { showActionSheet, showToast, whileLoading } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import type { TemplateList } from './use-template-list'

/** Adds, replaces and removes the levels of the open template by their covers. */
export function useLevelCovers(templates: TemplateList) {
  const { active, activeMaterialIdx, activeMaterialLevelIdx: levelIndex } = templates
  const { act, busy } = useAction()
  /** Picked files by the key of their level, so that they follow it when it moves. */
  const previews = reactive(new Map<string, string>())
  const levelKey = computed(() => active.value?.levels[levelIndex.value]?._key ?? '')

  /** Levels whose picked file has not reached the server. */
  const unsent = reactive(new Set<string>())

  async function upload(path: string, doneText: string): Promise<void> {
    const { _key, text: materialName } = active.value!
    const [key, index] = [levelKey.value, levelIndex.value]
    previews.set(key, path)
    unsent.add(key)
    const { url } = await whileLoading(t('material.uploading'), () =>
      uploadAdminInstitutionImage(path, { purpose: 'teaching-level', materialName, levelIndex: index }),
    )
    const entry = templates.entryOf(_key)
    // It may have moved, or be gone.
    const place = entry?.levels.findIndex(level => level._key === key) ?? -1
    if (!url || !entry || place < 0) throw new Error(t('material.uploadFailed'))
    const images = entry.images.map((cover, at) => (at === place ? coerceMediaValueOrEmpty(url) : cover))
    templates.replace({ ...entry, images })
    unsent.delete(key)
    showToast(doneText, { icon: 'success' })
  }

  /** `prepare` runs once there is a picture, and makes the level that gets it the active one. */
  async function pickAndUpload(doneText: string, prepare?: (material: TeachingMaterial) => void): Promise<void> {
    const [path] = await pickAndCropImages(1)
    if (!path || !active.value) return
    prepare?.(active.value)
    await upload(path, doneText)
  }

  async function retryUpload(path: string): Promise<void> {
    const choices = [t('material.uploadAgain'), t('material.chooseAnotherPicture')]
    const doneText = t('material.coverUploaded')
    await ((await showActionSheet(choices)) === 0 ? upload(path, doneText) : pickAndUpload(doneText))
  }

  const run = (work: () => Promise<void>) => void act(work, { failed: t('material.uploadFailed') })

  function pickCover(): void {
    if (!active.value || active.value.levelCount >= MAX_MATERIAL_LEVELS) return
    run(() =>
      pickAndUpload(t('material.coverUploaded'), material => {
        templates.replace(appendLevels(material, ['']))
        levelIndex.value = material.levelCount
      }),
    )
  }

  function onCoverImageClick(): void {
    if (unsent.has(levelKey.value)) run(() => retryUpload(previews.get(levelKey.value)!))
    else {
      const hasCover = active.value?.images[levelIndex.value]
      run(() => pickAndUpload(t(hasCover ? 'material.coverUpdated' : 'material.coverUploaded')))
    }
  }

  /** For a picked file that can't be read any more: the stored cover takes its place. */
  function dropPreview(): void {
    previews.delete(levelKey.value)
    unsent.delete(levelKey.value)
  }

  function removeActiveLevel(): void {
    if (!active.value) return
    templates.replace(removeLevel(active.value, levelIndex.value))
    templates.select(activeMaterialIdx.value, levelIndex.value)
  }

  return {
    preview: computed(() => previews.get(levelKey.value)),
    hasUploadFailed: computed(() => !busy.value && unsent.has(levelKey.value)),
    dropPreview,
    pickCover,
    onCoverImageClick,
    removeActiveLevel,
  }
}
