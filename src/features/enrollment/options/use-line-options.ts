import { computed, ref, watch } from 'vue'
import { malaysiaToday } from '@/base/dates'
import { getAppLocale, t } from '@/locale/lookup'
import {
  bookableClasses,
  defaultPeriodLabel,
  isClassFull,
  offeredPeriods,
  resolveEnrollmentClasses,
} from '@/model/classes/class-choice'
import { isOnSale, normalizeTuitionByClass, pickClassTuitionView } from '@/model/classes/class-prices'
import { offeredTermOf } from '@/model/classes/class-terms'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'

/**
 * The class and period while a line is being changed. In place of what the school no longer offers, its first class or
 * its best-value period is chosen. A choice made here stays when the school's record is loaded anew.
 * For another class no period is chosen that was not asked for: three months in place of a week would be ten times the
 * price.
 */
export function useLineOptions(inst: () => InstitutionRecord | undefined, line: () => EnrollmentItem | null) {
  const pickedKey = ref('')
  const pickedPeriod = ref('')
  const pickedTerm = ref('')
  const hasPickedClass = ref(false)
  watch(line, next => {
    if (!next) return
    hasPickedClass.value = false
    pickedKey.value = next.classKey
    pickedPeriod.value = next.tuitionPeriod
    pickedTerm.value = offeredTermOf(next.classTerm, malaysiaToday())
  })

  const classEnrollment = computed(() => (inst() ? resolveEnrollmentClasses(inst()) : []))
  const classOf = (wanted: string) => classEnrollment.value.find(({ key }) => key === wanted)
  const firstClass = computed(() => bookableClasses(classEnrollment.value, [])[0] ?? classEnrollment.value[0])
  const activeClass = computed(() => classOf(pickedKey.value) ?? firstClass.value)
  const tuitionByClass = computed(() => normalizeTuitionByClass(inst(), getAppLocale()))
  const tuition = computed(() => pickClassTuitionView(tuitionByClass.value, activeClass.value?.key ?? ''))
  const periods = computed(() => (activeClass.value ? offeredPeriods(tuition.value, getAppLocale()) : []))
  const periodOf = (wanted: string) => periods.value.find(({ label }) => label === wanted)
  const proposed = computed(() => (hasPickedClass.value ? '' : defaultPeriodLabel(periods.value)))
  const period = computed(() => periodOf(pickedPeriod.value) ?? periodOf(proposed.value))

  function pickClass(key: string): void {
    const wanted = classOf(key)
    if (!wanted || wanted === activeClass.value) return
    if (isClassFull(wanted)) return showToast(t('instDetail.classFull'))
    pickedPeriod.value = period.value?.label ?? pickedPeriod.value
    pickedKey.value = key
    hasPickedClass.value = true
  }

  const periodMode = computed(() => tuition.value.mode)
  const canOrder = computed(() => !activeClass.value || isOnSale(activeClass.value, tuitionByClass.value))
  return {
    ...{ classEnrollment, activeClass, periods, period, periodMode, canOrder },
    ...{ pickedPeriod, pickedTerm, pickClass },
  }
}
