/** What the parts of the form page share. It lives as long as the page. */
import { computed, inject, provide, watch, type InjectionKey } from 'vue'
import { malaysiaDateKey } from '@/base/dates'
import { getAppLocale, t } from '@/locale/lookup'
import {
  MDAC_STAY_FIELDS,
  MDAC_STEP_FIELDS,
  MDAC_TRIP_FIELDS,
  withoutFields,
  type MdacField,
} from '@/model/arrival-card/form'
import { isStayOver, stayMarkFrom } from '@/model/arrival-card/stay'
import { showDialog, showToast } from '@/phone/layers/feedback'
import type { FormChanges } from './input-rules'
import { useInvite } from './use-invite'
import { useOpenForm } from './use-open-form'
import { usePersonalInputs } from './use-personal-inputs'
import { useScans } from './use-scans'
import { useStay } from './use-stay'
import { useSteps, type Step } from './use-steps'
import { useTravelers } from './use-travelers'

export type ArrivalForm = ReturnType<typeof createArrivalForm>

const ARRIVAL_FORM: InjectionKey<ArrivalForm> = Symbol('arrival form')

function createArrivalForm() {
  const open = useOpenForm()
  const { form } = open
  const steps = useSteps(form)
  const personal = usePersonalInputs(open)
  const stay = useStay(open)
  const travelers = useTravelers(open, steps)
  const scans = useScans(open, steps, stay, travelers)
  const invite = useInvite(open, travelers)
  watch(getAppLocale, () => (steps.openTip.value = ''))

  function clear(fields: readonly MdacField[], changes: FormChanges = {}): void {
    open.edit({ ...withoutFields(form, fields), ...changes })
    stay.settle()
    showToast(t('arrivalForm.cleared'), { duration: 1200 })
  }

  async function clearStep(step: Step, title: string): Promise<void> {
    const companions = step === 1 ? (['nameZh', 'nameEn', 'confirmEmail'] as const) : []
    const fields = [...MDAC_STEP_FIELDS[step], ...companions]
    if (fields.every(field => !form[field])) return
    const clearThese = open.whileSameTraveler(() => clear(fields))
    const isConfirmed = await showDialog({
      title,
      text: t('arrivalForm.clearStepWarning'),
      confirmText: t('arrivalForm.clear'),
      isHarmful: true,
    })
    if (isConfirmed) clearThese()
  }

  /** Without asking again: the button says what it clears. */
  function beginNextTrip(): void {
    clear([...MDAC_TRIP_FIELDS, ...MDAC_STAY_FIELDS], stayMarkFrom(malaysiaDateKey(), form))
    steps.showStep(2)
  }

  /** Says so, too. Whoever sends the card or turns to the next person at once would take the old place along. */
  function isPlaceComing(): boolean {
    if (!stay.isPlaceComing()) return false
    showToast(t('arrivalForm.placeIsComing'), { duration: 2400 })
    steps.showStep(3, 'state')
    return true
  }

  const isTripOver = computed(() => !invite.inviteToken && isStayOver(form))

  return {
    form,
    open,
    steps,
    personal,
    stay,
    scans,
    travelers,
    invite,
    clearStep,
    isPlaceComing,
    isTripOver,
    beginNextTrip,
  }
}

export function provideArrivalForm(): ArrivalForm {
  const arrivalForm = createArrivalForm()
  provide(ARRIVAL_FORM, arrivalForm)
  return arrivalForm
}

export const useArrivalForm = (): ArrivalForm => inject(ARRIVAL_FORM)!
