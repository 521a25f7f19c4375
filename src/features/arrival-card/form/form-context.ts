/** What the parts of the form page share. It lives as long as the page. */
import { inject, provide, watch, type InjectionKey } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import { MDAC_STEP_FIELDS, withoutFields } from '@/model/arrival-card/form'
import { showToast } from '@/phone/layers/feedback'
import { bi } from './field-texts'
import { useInvite } from './use-invite'
import { useOpenForm } from './use-open-form'
import { usePersonalInputs } from './use-personal-inputs'
import { useScans } from './use-scans'
import { useStay } from './use-stay'
import { useSteps, type Step } from './use-steps'
import { useTravelers } from './use-travelers'

type ArrivalForm = ReturnType<typeof createArrivalForm>

const ARRIVAL_FORM: InjectionKey<ArrivalForm> = Symbol('arrival form')

function createArrivalForm() {
  const open = useOpenForm()
  const { form } = open
  const steps = useSteps(form)
  const personal = usePersonalInputs(open)
  const stay = useStay(open)
  const scans = useScans(open, steps, stay)
  const travelers = useTravelers(open, steps, () => scans.running.size > 0)
  const invite = useInvite(open, travelers)
  watch(getAppLocale, () => (steps.openTip.value = ''))

  function clearStep(step: Step): void {
    const companions = step === 1 ? (['nameZh', 'nameEn', 'confirmEmail'] as const) : []
    if (step === 3) stay.reset()
    open.edit(withoutFields(form, [...MDAC_STEP_FIELDS[step], ...companions]))
    showToast(bi('已清空', 'Cleared'), { duration: 1200 })
  }

  return { form, open, steps, personal, stay, scans, travelers, invite, clearStep }
}

export function provideArrivalForm(): ArrivalForm {
  const arrivalForm = createArrivalForm()
  provide(ARRIVAL_FORM, arrivalForm)
  return arrivalForm
}

export const useArrivalForm = (): ArrivalForm => inject(ARRIVAL_FORM)!
