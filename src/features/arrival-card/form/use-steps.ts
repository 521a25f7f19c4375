/** The three steps, how far each is filled, and the way to the first gap. */
import { computed, ref, shallowRef } from 'vue'
import { t, type MessageKey } from '@/locale/lookup'
import { isValidEmail } from '@/model/account/email'
import { isMdacArrivalPast, MDAC_STEP_FIELDS, type MdacField, type MdacForm } from '@/model/arrival-card/form'
import {
  isMdacPersonalComplete,
  validateMdacForm,
  validateMdacMobile,
  validatePassportNo,
} from '@/model/arrival-card/form-checks'
import { hasHanCharacter } from '@/model/text/han'
import { passportRule } from './input-rules'
import type { ScanKind } from './scan-texts'

export type Step = 1 | 2 | 3

const STEPS = [1, 2, 3] as const
const STEP_TITLES: Record<Step, MessageKey> = {
  1: 'arrivalForm.personal',
  2: 'arrivalForm.trip',
  3: 'arrivalForm.stay',
}
const REQUIRED_FIELDS = STEPS.flatMap(step => MDAC_STEP_FIELDS[step])

export function useSteps(form: MdacForm) {
  const currentStep = ref<Step>(1)
  /** A new object each time, so that asking twice for one place scrolls twice. */
  const scrollTarget = shallowRef<{ id: string }>()
  /** Only one explanation is open at a time. */
  const openTip = ref<ScanKind | 'lastPort' | ''>('')

  function fieldFilled(field: MdacField): boolean {
    const value = form[field].trim()
    const arrival = form.arrivalDate
    if (field === 'passportNo') return !validatePassportNo(value, passportRule(form))
    if (field === 'email') return isValidEmail(value)
    if (field === 'name') return value !== '' && !hasHanCharacter(value)
    if (field === 'arrivalDate') return value !== '' && !isMdacArrivalPast(form)
    if (field === 'departureDate') return value !== '' && value >= arrival
    if (field === 'passportExpiry') return value !== '' && (!arrival || value > arrival)
    return value !== '' && (field !== 'mobile' || !validateMdacMobile(form))
  }

  const stepInfos = computed(() =>
    STEPS.map(n => {
      const total = MDAC_STEP_FIELDS[n].length
      const filled = MDAC_STEP_FIELDS[n].filter(fieldFilled).length
      const complete = n === 1 ? isMdacPersonalComplete(form, passportRule(form)) : filled === total
      return { n, title: t(STEP_TITLES[n]), complete, filled, total }
    }),
  )
  const progressPercent = computed(() =>
    Math.round((100 * REQUIRED_FIELDS.filter(fieldFilled).length) / REQUIRED_FIELDS.length),
  )
  const allRequiredFilled = computed(() => !validateMdacForm(form, passportRule(form)) && !isMdacArrivalPast(form))

  function showStep(step: Step, field?: MdacField): void {
    currentStep.value = step
    scrollTarget.value = { id: field ? `f-${field}` : `step-${step}` }
  }

  function jumpToFirstUnfilled(): void {
    for (const step of STEPS) {
      const gap = MDAC_STEP_FIELDS[step].find(field => !fieldFilled(field))
      if (gap) return showStep(step, gap)
    }
  }

  function toggleTip(tip: typeof openTip.value): void {
    openTip.value = openTip.value === tip ? '' : tip
  }

  return {
    currentStep,
    scrollTarget,
    openTip,
    stepInfos,
    progressPercent,
    allRequiredFilled,
    fieldFilled,
    showStep,
    jumpToFirstUnfilled,
    toggleTip,
  }
}

export type Steps = ReturnType<typeof useSteps>
