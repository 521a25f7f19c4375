import { computed, ref, watch, type Ref } from 'vue'
import { translateMessage } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import {
  enrollmentItemRecordKey,
  enrollmentItemsToCompareRecords,
  type EnrollmentItem,
} from '@/records/enrollment/enrollment-item'
import { MAX_COMPARE, MIN_COMPARE, saveCompareItems } from '@/records/favorites/compare-list'
import { isCompareCompatible, recordCategoryLabel } from '@/records/favorites/record-categories'

const toRecord = ({ type, category, sub }: EnrollmentItem) => ({ type, module: category, sub })

export type CompareChoice = ReturnType<typeof useCompareChoice>

/** Two or three of `lines`, all of one kind, for the page of comparisons. */
export function useCompareChoice(lines: Readonly<Ref<readonly EnrollmentItem[]>>) {
  /** Record keys, as the page of comparisons names its columns. */
  const keys = ref<readonly string[]>([])
  const isSelected = (line: EnrollmentItem) => keys.value.includes(enrollmentItemRecordKey(line))
  const picked = computed(() => lines.value.filter(isSelected))
  const isFull = computed(() => picked.value.length >= MAX_COMPARE)
  watch(lines, () => (keys.value = picked.value.map(enrollmentItemRecordKey)))

  const tip = computed(() => {
    const [first] = picked.value
    const category = first ? recordCategoryLabel(toRecord(first)) : translateMessage('cart.sameSubCategory')
    return translateMessage('cart.compareTip', { category, max: MAX_COMPARE })
  })

  function isDisabled(line: EnrollmentItem): boolean {
    return !isSelected(line) && (isFull.value || !isCompareCompatible(picked.value.map(toRecord), toRecord(line)))
  }

  function toggle(line: EnrollmentItem): void {
    const key = enrollmentItemRecordKey(line)
    if (isSelected(line)) keys.value = keys.value.filter(each => each !== key)
    else if (!isDisabled(line)) keys.value = [...keys.value, key]
    else if (isFull.value) showToast(translateMessage('cart.compareMaxItems', { max: MAX_COMPARE }))
    else showToast(translateMessage('cart.compareOnlySame'))
  }

  /** True when it leads to the comparison. */
  function start(): boolean {
    if (picked.value.length < MIN_COMPARE) {
      showToast(translateMessage('cart.compareMinItems'))
      return false
    }
    saveCompareItems(enrollmentItemsToCompareRecords(picked.value))
    void pushPage('/subPkg/favorites-compare/favorites-compare')
    return true
  }

  return { keys, picked, tip, isSelected, isDisabled, toggle, start }
}
