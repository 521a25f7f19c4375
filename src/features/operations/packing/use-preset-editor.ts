import { computed, reactive, ref } from 'vue'
import { sortCategoriesList, type PackingCategory, type TravelPackingPreset } from '@/model/travel/packing-preset'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { authApiRequest } from '@/session/auth-request'
import { useKeptEdits } from '@/ui/staff/use-kept-edits'
import { useStaffLoader } from '@/ui/staff/use-staff-loader'
import { useAction } from '@/ui/use-action'
import { categoryKey, KEEP_ONE_CATEGORY, planDeletion, renumberPackingSortOrders } from './preset-edits'

const path = '/admin/travel-packing/preset'
type PresetAnswer = Partial<TravelPackingPreset>

const fetchCategories = async () => sortCategoriesList((await authApiRequest<PresetAnswer>({ path })).categories)

/** The preset as it is being edited. Nothing reaches the server before `save`. */
export function usePresetEditor({ embedded }: { embedded: boolean }) {
  let hasUnsavedEdits = false
  const isManaging = ref(false)
  const isDragging = ref(false)
  const ticked = reactive(new Set<string>())

  const loader = useStaffLoader('packing_list', fetchCategories, {
    restores: embedded,
    toEntry: categories => ({ categories }),
    fromEntry: entry => (entry.categories ? sortCategoriesList(entry.categories) : undefined),
    isEdited: () => hasUnsavedEdits || isManaging.value || isDragging.value,
    onLoaded: () => (hasUnsavedEdits = false),
  })
  const categories = computed(() => loader.data.value ?? [])
  const { act, busy: isSaving } = useAction()
  const kept = useKeptEdits('packing_preset', stored => (Array.isArray(stored) ? sortCategoriesList(stored) : null))

  function edit(changed: readonly PackingCategory[]): void {
    loader.data.value = renumberPackingSortOrders(changed)
    hasUnsavedEdits = true
    kept.keep(loader.data.value)
  }

  function restoreEdits(): void {
    if (kept.offered.value) edit(kept.offered.value)
    kept.discard()
  }

  async function save(): Promise<void> {
    const sent = categories.value
    if (!loader.requireLoaded()) return
    if (sent.length === 0) return showToast(KEEP_ONE_CATEGORY)
    const answer = await authApiRequest<PresetAnswer>({ path, method: 'PUT', data: { categories: sent } })
    const saved = sortCategoriesList(answer.categories ?? sent)
    loader.cancel()
    loader.persist(saved)
    // What was edited while the request was under way waits for the next save.
    if (categories.value === sent) {
      loader.data.value = saved
      hasUnsavedEdits = false
      kept.keep(null)
    }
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
    offeredEdits: kept.offered,
    restoreEdits,
    discardEdits: kept.discard,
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
