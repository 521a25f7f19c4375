/** The class and tuition period that a family has chosen at the open school. The page and the enroll sheet share it. */
import { computed, ref, watch, type Ref } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import {
  bookableClasses,
  defaultPeriodLabel,
  isClassFull,
  offeredClasses,
  offeredPeriods,
} from '@/model/classes/class-choice'
import { normalizeTuitionByClass, pickClassTuitionView } from '@/model/classes/class-prices'
import type { EnrollmentSelection } from '@/model/classes/class-selection'
import { resolveShowcaseClassKeys } from '@/model/classes/showcase-classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { showToast } from '@/phone/layers/feedback'
import { useClassTerm } from './use-class-term'

export type ClassChoice = ReturnType<typeof useClassChoice>

/** Everything is derived on demand, so it costs nothing while the page slides in, and a refresh keeps the picks. */
export function useClassChoice(inst: Readonly<Ref<InstitutionRecord | null>>, isSettled: Readonly<Ref<boolean>>) {
  const pickedKey = ref('')
  const pickedPeriod = ref('')
  /** The picks come from a line of the wish list, and count even when they can no longer be booked. */
  const isRestored = ref(false)

  const term = useClassTerm(() => {
    pickedKey.value = activeClassKey.value
    isRestored.value = false
  })
  // A school that is opened again begins with this month.
  watch(isSettled, settled => settled || term.reset())

  const school = computed<InstitutionRecord>(() => inst.value ?? {})
  const offer = computed(() => offeredClasses(school.value, term.monday.value))
  const classEnrollment = computed(() => offer.value.classes)
  const featuredKeys = computed(() =>
    resolveShowcaseClassKeys(
      school.value.homeShowcaseClassKeys,
      classEnrollment.value.map(({ key }) => key),
    ),
  )
  const bookable = computed(() => bookableClasses(classEnrollment.value, featuredKeys.value))

  const activeClassKey = computed((): string => {
    if (isRestored.value && pickedKey.value) return pickedKey.value
    const candidates = bookable.value.length > 0 ? bookable.value : classEnrollment.value
    return (candidates.find(({ key }) => key === pickedKey.value) ?? candidates[0])?.key ?? ''
  })
  const activeClass = computed(() => classEnrollment.value.find(({ key }) => key === activeClassKey.value))
  const classStudioCanProceedPay = computed(() => activeClass.value !== undefined && !isClassFull(activeClass.value))

  const tuitionByClass = computed(() => normalizeTuitionByClass(school.value, getAppLocale()))
  const tuition = computed(() => pickClassTuitionView(tuitionByClass.value, activeClassKey.value))
  const periods = computed(() => offeredPeriods(tuition.value, getAppLocale()))
  const selectedTuitionPeriod = computed(() => {
    const picked = pickedPeriod.value
    const counts = picked && (isRestored.value || periods.value.some(({ label }) => label === picked))
    return counts ? picked : defaultPeriodLabel(periods.value)
  })

  /** A picked period stays where that class has it too. A full class is refused with a toast. */
  function pickClass(key: string): void {
    if (!key || key === activeClassKey.value) return
    if (classEnrollment.value.some(each => each.key === key && isClassFull(each))) return sayClassIsFull()
    pickedKey.value = key
    isRestored.value = false
  }

  function pickPeriod(label: string): void {
    if (!periods.value.some(period => period.label === label)) return
    if (!classStudioCanProceedPay.value) return sayClassIsFull()
    pickedKey.value = activeClassKey.value
    pickedPeriod.value = label
  }

  /** Until something is picked, a line of the wish list is the better proposal, as far as it can still be booked. */
  function propose({ classKey, tuitionPeriod, classTerm }: Partial<EnrollmentSelection>): void {
    if (pickedKey.value || !bookable.value.some(({ key }) => key === classKey)) return
    if (classTerm) term.pickTerm(classTerm)
    pickedKey.value = classKey!
    pickedPeriod.value = tuitionPeriod ?? ''
  }

  /** Takes over the choice of a line of the wish list, unchecked. */
  function restore({ classKey, tuitionPeriod, classTerm }: Partial<EnrollmentSelection>): void {
    if (classTerm) term.pickTerm(classTerm)
    if (classKey || tuitionPeriod) pickedPeriod.value = tuitionPeriod ?? ''
    pickedKey.value = classKey || activeClassKey.value
    isRestored.value = true
  }

  return {
    term,
    school,
    showEnrollmentSection: computed(() => offer.value.showSection),
    /** All visible classes in the school's order, full ones included. */
    classEnrollment,
    featuredKeys,
    bookable,
    activeClassKey,
    /** Until then the page proposes one. */
    hasPickedClass: computed(() => pickedKey.value !== ''),
    activeClass,
    classStudioCanProceedPay,
    tuitionByClass,
    tuitionPeriodMode: computed(() => tuition.value.mode),
    /** The priced periods of the active class. */
    periods,
    selectedTuitionPeriod,
    selectedTuitionPeriodRow: computed(() => periods.value.find(({ label }) => label === selectedTuitionPeriod.value)),
    pickClass,
    pickPeriod,
    propose,
    restore,
  }
}

function sayClassIsFull(): void {
  showToast(t('instDetail.classFull'))
}
