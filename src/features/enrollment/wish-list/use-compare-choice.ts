import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import {
  enrollmentItemRecordKey,
  enrollmentItemsToCompareRecords,
  type EnrollmentItem,
} from '@/records/enrollment/enrollment-item'
import { MAX_COMPARE, MIN_COMPARE, saveCompareItems, type CompareEntry } from '@/records/favorites/compare-list'
import { keyOf } from '@/records/favorites/content-record-lists'
import { isCompareCompatible, recordCategoryLabel } from '@/records/favorites/record-categories'

const isSameProduct = (line: EnrollmentItem) => (other: EnrollmentItem) =>
  enrollmentItemRecordKey(other) === enrollmentItemRecordKey(line)
const toRecord = ({ type, category, sub }: EnrollmentItem) => ({ type, module: category, sub })

export type CompareChoice = ReturnType<typeof useCompareChoice>

/** Two or three of `lines`, all of one kind, for the page of comparisons. */
export function useCompareChoice(lines: Readonly<Ref<readonly EnrollmentItem[]>>) {
  /** Record keys, as the page of comparisons names its columns. */
  const keys = ref<readonly string[]>([])
  const isSelected = (line: EnrollmentItem) => keys.value.includes(enrollmentItemRecordKey(line))
  /** Compared already, though they are not on the wish list: they came from the search. */
  const others = shallowRef<readonly CompareEntry[]>([])
  /** A school that is listed with two classes is compared by the first of them. */
  const picked = computed(() => [
    ...others.value,
    ...enrollmentItemsToCompareRecords(
      lines.value.filter((line, at) => isSelected(line) && lines.value.findIndex(isSameProduct(line)) === at),
    ),
  ])
  const isFull = computed(() => picked.value.length >= MAX_COMPARE)
  watch(lines, () => (keys.value = lines.value.filter(isSelected).map(enrollmentItemRecordKey)))

  const tip = computed(() => {
    const [first] = picked.value
    const category = first ? recordCategoryLabel(first) : t('cart.sameSubCategory')
    return t('cart.compareTip', { category, max: MAX_COMPARE })
  })

  function isDisabled(line: EnrollmentItem): boolean {
    return !isSelected(line) && (isFull.value || !isCompareCompatible(picked.value, toRecord(line)))
  }

  function toggle(line: EnrollmentItem): void {
    const key = enrollmentItemRecordKey(line)
    if (isSelected(line)) keys.value = keys.value.filter(each => each !== key)
    else if (!isDisabled(line)) keys.value = [...keys.value, key]
    else if (isFull.value) showToast(t('cart.compareMaxItems', { max: MAX_COMPARE }))
    else showToast(t('cart.compareOnlySame'))
  }

  /** Chooses these, or nothing. */
  function begin(compared: readonly CompareEntry[] = []): void {
    keys.value = compared.map(keyOf)
    others.value = compared.filter(entry => !lines.value.some(line => enrollmentItemRecordKey(line) === keyOf(entry)))
  }

  /** True when it leads to the comparison. */
  function start(): boolean {
    if (picked.value.length < MIN_COMPARE) {
      showToast(t('cart.compareMinItems'))
      return false
    }
    saveCompareItems(picked.value)
    void pushPage('/subPkg/favorites-compare/favorites-compare')
    return true
  }

  return { keys, picked, tip, isSelected, isDisabled, toggle, begin, start }
}
