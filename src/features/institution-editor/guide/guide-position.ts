/** Whether the guide leads, and at which step it stands: what the sections ask before they show a part of themselves. */
import { computed, ref } from 'vue'
import { storage } from '@/phone/storage/storage'
import { GUIDE_STEPS, type GallerySubStep, type GuideField, type GuideStage } from './guide-steps'

export type EditUiMode = 'guide' | 'quick'

const MODE_KEY = 'plovik_inst_edit_ui_mode'

export function createGuidePosition(isAdminMode: boolean) {
  const stored = storage.get(MODE_KEY)
  const editUiMode = ref<EditUiMode>(
    stored === 'guide' || stored === 'quick' ? stored : isAdminMode ? 'quick' : 'guide',
  )
  const isOn = computed(() => editUiMode.value === 'guide')
  const field = ref<GuideField>('name')
  const stage = computed(() => GUIDE_STEPS[field.value].stage)

  return {
    editUiMode,
    isOn,
    field,
    stage,
    gallerySub: ref<GallerySubStep>('album'),

    setEditUiMode(mode: EditUiMode): void {
      editUiMode.value = mode
      storage.set(MODE_KEY, mode)
    },
    /** True in the regular form, and in the guide at one of these steps. */
    shows: (...fields: GuideField[]) => !isOn.value || fields.includes(field.value),
    showsStage: (...stages: GuideStage[]) => !isOn.value || stages.includes(stage.value),
    /** True only in the guide. */
    isAt: (...fields: GuideField[]) => isOn.value && fields.includes(field.value),
  }
}
