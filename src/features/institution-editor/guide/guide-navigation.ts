/** How far a school has come in the guide, and the moves from step to step. */
import { computed, watch } from 'vue'
import { localText, t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import type { EditorCore } from '../core/editor-core'
import type { EditUiMode } from './guide-position'
import { GUIDE_STAGES, GUIDE_STEPS, guideTitleOf, type GuideField, type GuideStage } from './guide-steps'

const ALL_FIELDS = Object.keys(GUIDE_STEPS) as GuideField[]

interface GuideExits {
  /** True when it was saved. */
  saveDraft(): Promise<boolean>
  submit(): Promise<void>
}

export type GuideNavigation = ReturnType<typeof createGuideNavigation>

export function createGuideNavigation(editor: EditorCore, exits: GuideExits) {
  const { guide, form, fieldDisabled } = editor
  const { field, stage } = guide
  const lastFieldOf: Partial<Record<GuideStage, GuideField>> = {}

  const isEmpty = (key: GuideField) => form.stores.some(store => store.isEmpty?.[key]?.())
  const isOffered = (key: GuideField) => !GUIDE_STEPS[key].onOffer || form.stores.some(store => store.offers?.[key]?.())
  const fieldsOf = (key: GuideStage) => ALL_FIELDS.filter(each => GUIDE_STEPS[each].stage === key && isOffered(each))

  const missing = computed(() => ALL_FIELDS.filter(key => GUIDE_STEPS[key].required && isEmpty(key)))
  const isComplete = (key: GuideStage) => missing.value.every(each => GUIDE_STEPS[each].stage !== key)
  const stages = computed(() => GUIDE_STAGES.filter(({ optional }) => !optional || missing.value.length === 0))
  const fields = computed(() => fieldsOf(stage.value))
  const position = computed(() => fields.value.indexOf(field.value))
  const isLast = computed(() => position.value === fields.value.length - 1)
  const isNextBlocked = computed(() => missing.value.includes(field.value))

  /** At the step where it was left. */
  function openStage(key: GuideStage): void {
    const own = fieldsOf(key)
    lastFieldOf[stage.value] = field.value
    field.value = own.find(each => each === lastFieldOf[key]) ?? own[0]!
  }

  function setMode(mode: EditUiMode): void {
    guide.setEditUiMode(mode)
    if (mode === 'guide') openStage('home')
  }

  function previous(): void {
    field.value = fields.value[position.value - 1] ?? field.value
  }

  async function next(): Promise<void> {
    if (fieldDisabled.value) return
    if (isNextBlocked.value) tellMissing([field.value])
    else if (isLast.value) await saveStage()
    else field.value = fields.value[position.value + 1]!
  }

  async function saveStage(): Promise<void> {
    const saved = stage.value
    if (!(await exits.saveDraft())) return
    const following = stages.value[stages.value.findIndex(({ key }) => key === saved) + 1]
    // Whoever has gone to another stage during the save stays there.
    if (following && stage.value === saved) {
      lastFieldOf[saved] = field.value
      field.value = fieldsOf(following.key)[0]!
    }
    showToast(t('instEdit.stepGuideStageSavedToast'), { duration: 1800 })
  }

  async function submit(): Promise<void> {
    if (editor.isReviewLocked.value) return
    if (missing.value.length > 0) tellMissing(missing.value, 2800)
    else await exits.submit()
  }

  function tellMissing(keys: readonly GuideField[], duration?: number): void {
    const list = keys.map(guideTitleOf).join(localText(['、', ', ']))
    // A bare `list` would be taken for an option of the lookup.
    showToast(t('instEdit.stepGuideNeedList', { list }), { duration })
  }

  // An edit can take away the step that the guide stands on.
  watch(
    () => guide.isOn.value && !stages.value.some(({ key }) => key === stage.value),
    isLockedAgain => isLockedAgain && openStage('classes'),
  )
  watch(
    () => guide.isOn.value && position.value < 0,
    isGone => isGone && openStage(stage.value),
  )
  watch(
    [guide.isOn, field],
    () => {
      if (!guide.isOn.value) return
      editor.editTab.value = GUIDE_STEPS[field.value].tab
      if (stage.value === 'teachers' || stage.value === 'materials') editor.facultyEditTab.value = stage.value
    },
    { immediate: true, flush: 'sync' },
  )

  return {
    stages,
    fields,
    missing,
    isEmpty,
    isComplete,
    isFirst: computed(() => position.value <= 0),
    isLast,
    isNextBlocked,
    /** The last step of the required stages, from where a school can be handed in or go on to the extras. */
    isAtFinish: computed(() => field.value === 'students' && isComplete('classes')),
    setMode,
    openStage,
    previous,
    next,
    saveStage,
    submit,
  }
}
