/** The main button: it leads to the first gap, or hands the form to the official site or to the inviter. */
import { computed, ref } from 'vue'
import { localText, t } from '@/locale/lookup'
import { isMdacArrivalPast } from '@/model/arrival-card/form'
import { validateMdacArrivalDay, validateMdacForm, validateMdacMobile } from '@/model/arrival-card/form-checks'
import { canScriptWebPage } from '@/phone/device/web-view'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, pageUrl, pushPage, switchTab } from '@/phone/pages'
import { loadMdacPendingSubmit, saveMdacPendingSubmit } from '@/records/arrival-card/drafts'
import { useMdacConsent } from '../consent/use-mdac-consent'
import { MDAC_OFFICIAL_REGISTER_URL } from '../official-site'
import type { ArrivalForm } from './form-context'
import { passportRule } from './input-rules'
import { useAssistance } from './use-assistance'

const COMPLAINT = { duration: 2400 }

export function useSubmission({ open, steps, invite, personal, isPlaceComing }: ArrivalForm) {
  const { form } = open
  const { consentSheet, promptMdacConsent } = useMdacConsent(() => switchTab('/pages/index/index'))
  const submitting = ref(false)
  const { platformSubmitting, onPlatformFill } = useAssistance(open, promptMdacConsent)
  const isSubmitting = computed(() => submitting.value || invite.inviteSubmitting.value)
  const isBusy = computed(() => isSubmitting.value || platformSubmitting.value)

  onPageShow(() => {
    // Back from the service notice, the question that led there still stands.
    if (!consentSheet.visible) void promptMdacConsent(invite.inviteToken ? 'inviteFill' : 'module')
  })

  const primaryActionText = computed(() => {
    if (invite.inviteToken) return isSubmitting.value ? t('common.saving') : t('common.save')
    if (isSubmitting.value) return t('common.submitting')
    return steps.allRequiredFilled.value ? t('arrivalForm.submitOnOfficialSite') : t('arrivalForm.validateEntryInfo')
  })

  /** Says what is wrong, and leads there. */
  function passesChecks(): boolean {
    const mobileFault = validateMdacMobile(form)
    const formFault = validateMdacForm(form, passportRule(form))
    const dateFault = invite.inviteToken && !isMdacArrivalPast(form) ? null : validateMdacArrivalDay(form)
    const fault = mobileFault ?? formFault ?? dateFault
    const text = fault ? localText(fault) : open.clashText.value
    if (!text) return true
    showToast(text, COMPLAINT)
    if (mobileFault) steps.showStep(1, 'mobile')
    else if (formFault) steps.jumpToFirstUnfilled()
    else if (dateFault) steps.showStep(2, 'arrivalDate')
    else steps.showStep(1, 'passportNo')
    return false
  }

  async function onPrimaryAction(): Promise<void> {
    if (await isReady()) await (invite.inviteToken ? invite.submitInviteForm() : submit())
  }

  async function onAssistance(): Promise<void> {
    if (await isReady()) await onPlatformFill()
  }

  async function isReady(): Promise<boolean> {
    if (isBusy.value) return false
    // On some phones a tap on a button leaves the focus in the input.
    await personal.spellName()
    open.stopTyping()
    return passesChecks() && !isPlaceComing()
  }

  async function submit(): Promise<void> {
    const openSite = open.whileSameTraveler(openOfficialSite)
    if (keepForOfficialSite() && (await promptMdacConsent('webview'))) await openSite()
  }

  function keepForOfficialSite(): boolean {
    saveMdacPendingSubmit({ ...form }, open.owner.value)
    const isKept = loadMdacPendingSubmit(open.owner.value) !== null
    if (!isKept) showToast(t('arrivalForm.couldNotLoadTheForm'))
    return isKept
  }

  async function openOfficialSite(): Promise<void> {
    submitting.value = true
    try {
      await pushPage(pageUrl('/subPkg/mdac-webview/mdac-webview', { autofill: 1 }))
    } finally {
      submitting.value = false
    }
  }

  const byOneself = computed(() => ({ text: primaryActionText.value, run: onPrimaryAction }))
  const byStaff = computed(() =>
    !invite.inviteToken && steps.allRequiredFilled.value
      ? { text: t('arrivalForm.letOurStaffFill'), run: onAssistance }
      : undefined,
  )
  /** Where nothing can be filled in for people on the official site, help comes first. */
  const staffFirst = !canScriptWebPage(MDAC_OFFICIAL_REGISTER_URL)
  const mainAction = computed(() => (staffFirst && byStaff.value) || byOneself.value)
  const otherAction = computed(() => (staffFirst && byStaff.value ? byOneself.value : byStaff.value))

  return { consentSheet, isBusy, mainAction, otherAction }
}
