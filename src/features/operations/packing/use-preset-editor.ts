import { computed, markRaw, reactive, ref, shallowRef } from 'vue'
import { readEditedPreset, savePackingPreset } from '@/model/travel/calls'
import { sortCategoriesList, type PackingCategory, type TravelPackingPreset } from '@/model/travel/packing-preset'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { createSeenRevision } from '@/ui/forms/kept/seen-revision'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useStaffLoader } from '@/ui/staff/use-staff-loader'
import { useAction } from '@/ui/use-action'
import { categoryKey, KEEP_ONE_CATEGORY, planDeletion, renumberPackingSortOrders } from './preset-edits'

type PresetAnswer = Partial<TravelPackingPreset>
interface PresetForm {
  categories: PackingCategory[]
}

const fetchPreset = (): Promise<PresetAnswer> => send(readEditedPreset)
const toForm = ({ categories }: { categories?: unknown }): PresetForm => ({
  categories: sortCategoriesList(categories),
})

/** The preset as it is being edited. Nothing reaches the server before `save`. */
export function usePresetEditor() {
  const isManaging = ref(false)
  const isDragging = ref(false)
  const ticked = reactive(new Set<string>())

  const form = shallowRef<PresetForm>()
  const edits = useOfferedEdits(form)
  const seen = createSeenRevision(fetchPreset, newest => edits.takeNewer(toForm(newest)))
  const loader = useStaffLoader(fetchPreset, {
    isEdited: () => edits.isEdited() || isManaging.value || isDragging.value,
    onLoaded(preset) {
      seen.read(preset)
      edits.fill('packing_preset', toForm(preset))
    },
  })
  const categories = computed(() => form.value?.categories ?? [])
  const { act, busy: isSaving } = useAction()

  /** They are numbered only when they are sent: an entry whose number has changed would count as edited. */
  function edit(changed: readonly PackingCategory[]): void {
    form.value = { categories: [...changed] }
  }

  async function save(): Promise<void> {
    const sent = form.value
    if (!loader.requireLoaded() || !sent) return
    if (sent.categories.length === 0) return showToast(KEEP_ONE_CATEGORY)
    loader.cancel()
    const data = { categories: renumberPackingSortOrders(sent.categories) }
    const answer: PresetAnswer = await seen.send(revision => send(savePackingPreset, { ...data, revision }))
    const saved = answer.categories ? toForm(answer) : data
    // What was edited while the request was under way waits for the next save.
    edits.markSaved(sent)
    if (form.value === sent) edits.fill('packing_preset', saved)
    showToast('已保存', { icon: 'success' })
  }

  function toggleManaging(): void {
    if (isDragging.value) return
    isManaging.value = !isManaging.value
    ticked.clear()
  }

  const toggleTick = (key: string) => void (ticked.delete(key) || ticked.add(key))

  function tickCategory(category: PackingCategory): void {
    if (category.items.length > 0) showToast('请先删除该分类下全部物品')
    else toggleTick(categoryKey(category))
  }

  async function deleteTicked(): Promise<void> {
    const plan = planDeletion(categories.value, ticked)
    if ('refusal' in plan) return showToast(plan.refusal)
    if (plan.skipsCategories) showToast('有物品的分类已跳过，仅删空分类', { duration: 1200 })
    if (!(await showDialog({ title: '确认删除', text: plan.question }))) return
    edit(plan.remaining)
    toggleManaging()
  }

  return reactive({
    categories,
    state: loader.state,
    reload: loader.reload,
    edit,
    keptEdits: markRaw(edits),
    save: () => act(save, { failed: '保存失败' }),
    isSaving,
    isManaging,
    isDragging,
    setDragging: (isActive: boolean) => void (isDragging.value = isActive),
    isTicked: (key: string) => ticked.has(key),
    toggleManaging,
    toggleTick,
    tickCategory,
    deleteTicked,
  })
}

export type PresetEditor = ReturnType<typeof usePresetEditor>
