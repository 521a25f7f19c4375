import { computed, ref, shallowRef, watch } from 'vue'
import { t } from '@/locale/lookup'
import type { EnrollmentSelection } from '@/model/classes/class-selection'
import { showToast } from '@/phone/layers/feedback'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { deleteEnrollmentItems, updateEnrollmentItem } from '@/records/enrollment/enrollment-list'
import { enrollmentSelectionComplete, filterEnrollmentItems } from '@/records/enrollment/enrollment-texts'
import { recordDisplayTitle, type RecordCategory } from '@/records/favorites/record-categories'
import { requireLogin } from '@/session/login-redirect'
import { getUserOwnerKey } from '@/session/session-store'
import { useSelection } from '@/ui/lists/use-selection'
import { useAction } from '@/ui/use-action'
import { useEnrollmentItems } from '../use-enrollment-items'
import { useCheckout } from './use-checkout'
import { useCompareChoice } from './use-compare-choice'

export type ToolbarMode = 'list' | 'compare' | 'manage'
export type EnrollmentList = ReturnType<typeof useEnrollmentList>

/** The wish list, as its tab, its full page and its popover show and change it. */
export function useEnrollmentList() {
  const { items } = useEnrollmentItems()
  const toolbarMode = ref<ToolbarMode>('list')
  const filterPrimary = ref<RecordCategory>('all')
  const cartList = computed(() => items.value.filter(({ status }) => status === 'cart'))
  const filteredCartList = computed(() => filterEnrollmentItems(cartList.value, filterPrimary.value))
  const selection = useSelection(filteredCartList, ({ id }) => id)
  const compare = useCompareChoice(filteredCartList)
  const editTarget = shallowRef<EnrollmentItem | null>(null)
  const { checkOut } = useCheckout(selection, editTarget)
  const { act, busy } = useAction()

  /** Each mode begins without ticks. */
  function setToolbarMode(mode: ToolbarMode): void {
    toolbarMode.value = mode
    selection.clear()
    compare.begin()
  }

  // The tab page stays alive when another account signs in.
  watch(getUserOwnerKey, () => {
    setToolbarMode('list')
    filterPrimary.value = 'all'
    editTarget.value = null
  })

  function saveOptions(patch: EnrollmentSelection): void {
    if (!editTarget.value) return
    const outcome = updateEnrollmentItem(editTarget.value.id, patch)
    if (!outcome.ok) return showToast(outcome.message)
    editTarget.value = null
    showToast(t('cart.optionsUpdated'), { icon: 'success' })
  }

  function submitSelected(): void {
    if (!requireLogin(undefined, t('cart.loginToSubmitPay'))) return
    const lines = selection.picked.value
    const incomplete = lines.find(line => !enrollmentSelectionComplete(line))
    if (incomplete) {
      showToast(t('cart.completeClassTuition', { title: recordDisplayTitle(incomplete) }))
      editTarget.value = incomplete
      return
    }
    void act(() => checkOut(lines), { failed: t('common.submitFailed') })
  }

  function deleteAfterAsking(lines: readonly EnrollmentItem[], text: string): void {
    const owner = getUserOwnerKey()
    const remove = async () => {
      const outcome = deleteEnrollmentItems(
        lines.map(({ id }) => id),
        owner,
      )
      if (outcome.ok) showToast(t('cart.deleted'), { icon: 'success' })
      else showToast(outcome.message)
    }
    void act(remove, {
      confirm: { title: t('cart.deleteItemTitle'), text, isHarmful: true },
    })
  }

  function deleteLine(line: EnrollmentItem): void {
    deleteAfterAsking([line], t('cart.deleteItemConfirm', { title: recordDisplayTitle(line) }))
  }

  function deleteSelected(): void {
    const lines = selection.picked.value
    deleteAfterAsking(lines, t('cart.deleteBatchConfirm', { n: lines.length }))
  }

  return {
    ...{ cartList, filteredCartList, filterPrimary, toolbarMode, selection, compare, editTarget, busy },
    ...{ setToolbarMode, saveOptions, submitSelected, deleteLine, deleteSelected },
  }
}
