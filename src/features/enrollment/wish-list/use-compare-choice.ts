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

const toRecord = ({ type, category, sub }: EnrollmentItem) => ({ type, module: category, sub })

export type CompareChoice = ReturnType<typeof useCompareChoice>

/** Two or three of `lines`, all of one kind, for the page of comparisons. */
export function useCompareChoice(lines: Readonly<Ref<readonly EnrollmentItem[]>>) {
  /** The ids of the ticked lines by their record keys: a school that is listed with two classes is compared by one. */
  const ticked = ref<ReadonlyMap<string, string>>(new Map())
  const isSelected = (line: EnrollmentItem) => ticked.value.get(enrollmentItemRecordKey(line)) === line.id
  /** Compared already, though they are not on the wish list: they came from the search. */
  const others = shallowRef<readonly CompareEntry[]>([])
  const picked = computed(() => [...others.value, ...enrollmentItemsToCompareRecords(lines.value.filter(isSelected))])
  const isFull = computed(() => picked.value.length >= MAX_COMPARE)
  watch(lines, () => tick(lines.value.filter(isSelected)))

  const tip = computed(() => {
    const [first] = picked.value
    const category = first ? recordCategoryLabel(first) : t('cart.sameSubCategory')
    return t('cart.compareTip', { category, max: MAX_COMPARE })
  })

  function tick(chosen: readonly EnrollmentItem[]): void {
    ticked.value = new Map(chosen.map(line => [enrollmentItemRecordKey(line), line.id]))
  }

  function isDisabled(line: EnrollmentItem): boolean {
    if (ticked.value.has(enrollmentItemRecordKey(line))) return false
    return isFull.value || !isCompareCompatible(picked.value, toRecord(line))
  }

  function toggle(line: EnrollmentItem): void {
    const chosen = lines.value.filter(isSelected)
    if (isSelected(line)) tick(chosen.filter(({ id }) => id !== line.id))
    else if (!isDisabled(line)) tick([...chosen, line])
    else if (isFull.value) showToast(t('cart.compareMaxItems', { max: MAX_COMPARE }))
    else showToast(t('cart.compareOnlySame'))
  }

  /** Ticks the first line of each record. */
  function preselect(keys: readonly string[]): void {
    tick(keys.flatMap(key => lines.value.find(line => enrollmentItemRecordKey(line) === key) ?? []))
  }

  /** Chooses these, or nothing. */
  function begin(compared: readonly CompareEntry[] = []): void {
    const linesOf = (entry: CompareEntry) => lines.value.filter(line => enrollmentItemRecordKey(line) === keyOf(entry))
    others.value = compared.filter(entry => linesOf(entry).length === 0)
    tick(
      compared.flatMap(entry => {
        const listed = linesOf(entry)
        return listed.find(({ classKey }) => classKey === entry.classKey) ?? listed[0] ?? []
      }),
    )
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

  return { picked, tip, isSelected, isDisabled, toggle, preselect, begin, start }
}
