import { computed, ref, shallowRef } from 'vue'
import { placesOf } from '@/base/changes'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { invalidateStaleMediaForRecord } from '@/media/cache/prefetch'
import { pickAndCropImages } from '@/media/upload/pick'
import { appendLevels, removeLevel } from '@/model/faculty/level-edits'
import { applyTemplatesToTeachingMaterials } from '@/model/faculty/material-templates'
import {
  createBlankTeachingMaterial,
  MAX_MATERIAL_LEVELS,
  MAX_TEACHING_MATERIALS,
  normalizeTeachingMaterial,
  normalizeTeachingMaterialList,
  shouldShowTeachingMaterialsSection,
  teachingMaterialsPayload,
  type TeachingMaterial,
  type TeachingMaterialTemplate,
} from '@/model/faculty/materials'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import { fetchTeachingMaterialTemplates } from '@/records/institutions/template-library'
import { uploadOneByOne } from '@/ui/editing/pictures/upload-one-by-one'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

const ANCHOR = 'edit-anchor-teaching-materials'

export type MaterialsStore = ReturnType<typeof createMaterialsStore>

/** The textbook series of the school, and the library of templates that fills them by name. */
export function createMaterialsStore(core: EditorCore) {
  const { edit, editable, fieldDisabled, form, uploading, whileUploading, sendImage } = core
  const showTeachingMaterials = ref(false)
  const list = shallowRef<TeachingMaterial[]>([])
  const templates = shallowRef<TeachingMaterialTemplate[]>([])
  const activeMaterialIdx = ref(0)
  const activeMaterialLevelIdx = ref(0)
  const active = computed<TeachingMaterial | undefined>(() => list.value[activeMaterialIdx.value])
  const canAddMaterial = computed(() => !fieldDisabled.value && list.value.length < MAX_TEACHING_MATERIALS)

  const allLevels = () => list.value.flatMap(material => material.levels)

  const store = {
    load(content: InstitutionRecord) {
      const stored = content.teachingMaterials
      const opened = teachingMaterialsPayload(active.value ? [active.value] : [])
      showTeachingMaterials.value = shouldShowTeachingMaterialsSection(content.showTeachingMaterials, stored)
      list.value = applyTemplatesToTeachingMaterials(normalizeTeachingMaterialList(stored), templates.value)
      // Others may have removed one before it.
      activeMaterialIdx.value = placesOf(opened, teachingMaterialsPayload(list.value)).get(0) ?? activeMaterialIdx.value
      if (!active.value?.levels[activeMaterialLevelIdx.value]) switchMaterialTab(activeMaterialIdx.value)
    },
    content: () => ({
      showTeachingMaterials: showTeachingMaterials.value,
      teachingMaterials: teachingMaterialsPayload(list.value),
    }),
    isEmpty: {
      material: () => !list.value.some(({ text }) => text.trim()),
      materialNote: () => !list.value.some(({ note }) => note.trim()),
      materialLevel: () =>
        !allLevels().some(level =>
          (level.name + level.suggestedAge + level.cefr + level.cambridgeExam + level.domesticStage).trim(),
        ),
      materialCover: () => !list.value.some(({ images }) => images.some(Boolean)),
      materialCatalog: () => !allLevels().some(({ units }) => units.length > 0),
    },
    onShow: () => void loadTeachingMaterialTemplates(),
  } satisfies EditorStore

  async function loadTeachingMaterialTemplates(): Promise<TeachingMaterialTemplate[]> {
    const library = await fetchTeachingMaterialTemplates()
    form.withoutCountingAsEdit(() => {
      templates.value = library
      list.value = applyTemplatesToTeachingMaterials(list.value, library)
    })
    invalidateStaleMediaForRecord({ teachingMaterials: list.value })
    return library
  }

  function switchMaterialTab(index: number): void {
    activeMaterialIdx.value = Math.max(0, Math.min(index, list.value.length - 1))
    activeMaterialLevelIdx.value = 0
  }

  /** In the place of the one with its key. */
  function replaceMaterial(material: TeachingMaterial): void {
    edit(ANCHOR, () => (list.value = list.value.map(each => (each._key === material._key ? material : each))))
  }

  /** A template brings its levels and covers; name and description are the typed ones. */
  function addMaterial({ templateId, text, note }: { templateId: string; text: string; note: string }): void {
    if (!canAddMaterial.value) return
    const { images = [], levels = [] } = templates.value.find(({ id }) => id === templateId) ?? {}
    const material = { ...createBlankTeachingMaterial(), text, note, images, levels, _levelTemplate: levels }
    edit(ANCHOR, () => {
      list.value = [...list.value, normalizeTeachingMaterial(material)]
      showTeachingMaterials.value = true
      switchMaterialTab(list.value.length - 1)
    })
  }

  function removeActiveMaterial(): void {
    edit(ANCHOR, () => {
      list.value = list.value.filter((_, index) => index !== activeMaterialIdx.value)
      if (list.value.length === 0) showTeachingMaterials.value = false
      switchMaterialTab(activeMaterialIdx.value)
    })
  }

  function removeActiveLevel(): void {
    if (!active.value || fieldDisabled.value) return
    const material = removeLevel(active.value, activeMaterialLevelIdx.value)
    replaceMaterial(material)
    activeMaterialLevelIdx.value = Math.max(0, Math.min(activeMaterialLevelIdx.value, material.levels.length - 1))
  }

  /** Each picked cover becomes a level as soon as it has arrived. Rejects when the pick fails. */
  async function pickTeachingMaterialImages(): Promise<void> {
    if (!active.value || fieldDisabled.value || uploading.value) return
    const { _key, text: materialName, levelCount } = active.value
    if (levelCount >= MAX_MATERIAL_LEVELS) {
      return showToast(t('instEdit.upToCovers', { maxMaterialLevels: MAX_MATERIAL_LEVELS }))
    }
    const paths = await pickAndCropImages(Math.min(MAX_MATERIAL_LEVELS - levelCount, 9))
    if (paths.length === 0) return
    // The return from the crop page applies the library again.
    const current = () => list.value.find(material => material._key === _key)
    const send = (path: string) =>
      sendImage(path, { purpose: 'teaching-level', materialName, levelIndex: current()?.levelCount })
    function onArrived(cover: MediaValue): void {
      const material = current()
      if (material) replaceMaterial(appendLevels(material, [cover]))
    }
    const covers = await whileUploading(() => uploadOneByOne(paths, send, { onArrived }))
    if (covers.length === 0) return
    activeMaterialLevelIdx.value = Math.max(0, (current()?.levelCount ?? 0) - covers.length)
    if (paths.length === 1) showToast(t('instEdit.coverUploaded'), { icon: 'success' })
  }

  return {
    ...store,
    showTeachingMaterials: editable(ANCHOR, showTeachingMaterials),
    teachingMaterialsList: list,
    activeTeachingMaterial: active,
    activeMaterialIdx,
    activeMaterialLevelIdx,
    canAddMaterial,
    loadTeachingMaterialTemplates,
    switchMaterialTab,
    addMaterial,
    replaceMaterial,
    removeActiveMaterial,
    removeActiveLevel,
    pickTeachingMaterialImages,
  }
}
