/** The main button: it leads to the first gap, or hands the form to the official site or to the inviter. */
import { computed, ref } from 'vue'
import { validateMdacForm, validateMdacMobile } from '@/model/arrival-card/form-checks'
import { hasHanCharacter } from '@/model/text/han'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, pageUrl, pushPage, switchTab } from '@/phone/pages'
import { loadMdacPendingSubmit, saveMdacPendingSubmit } from '@/records/arrival-card/drafts'
import { useMdacConsent } from '../consent/use-mdac-consent'
import { bi } from './field-texts'
import { finishName, passportRule } from './input-rules'
import type { Invite } from './use-invite'
import type { OpenForm } from './use-open-form'
import type { Steps } from './use-steps'

const COMPLAINT = { duration: 2400 }

export function useSubmission(open: OpenForm, steps: Steps, invite: Invite) {
  const { form } = open
  const { consentSheet, promptMdacConsent } = useMdacConsent(() => switchTab('/pages/index/index'))
  const submitting = ref(false)
  const isBusy = computed(() => submitting.value || invite.inviteSubmitting.value)

  onPageShow(() => {
    // Back from the service notice, the question that led there still stands.
    if (!consentSheet.visible) void promptMdacConsent(invite.inviteToken ? 'inviteFill' : 'module')
  })

  const primaryActionText = computed(() => {
    if (invite.inviteToken) return isBusy.value ? bi('保存中…', 'Saving…') : bi('保存', 'Save')
    if (isBusy.value) return bi('提交中…', 'Submitting…')
    return steps.allRequiredFilled.value
      ? bi('提交并跳转官网', 'Submit & open official site')
      : bi('入境信息校验', 'Validate entry info')
  })

  /** Says what is wrong, and leads there. */
  function passesChecks(): boolean {
    const mobileFault = validateMdacMobile(form)
    const formFault = validateMdacForm(form, passportRule())
    const fault = mobileFault || formFault || open.clashText.value
    if (!fault) return true
    showToast(fault, COMPLAINT)
    if (mobileFault) steps.showStep(1, 'mobile')
    else if (formFault) steps.jumpToFirstUnfilled()
    else steps.showStep(1, 'passportNo')
    return false
  }

  async function onPrimaryAction(): Promise<void> {
    if (isBusy.value) return
    // On some phones a tap on a button leaves the focus in the input.
    if (hasHanCharacter(form.name)) open.edit(finishName(form))
    open.stopTyping()
    if (passesChecks()) await (invite.inviteToken ? invite.submitInviteForm() : submit())
  }

  async function submit(): Promise<void> {
    const openSite = open.whileSameTraveler(openOfficialSite)
    if (keepForOfficialSite() && (await promptMdacConsent('webview'))) await openSite()
  }

  function keepForOfficialSite(): boolean {
    saveMdacPendingSubmit({ ...form }, open.owner.value)
    const isKept = loadMdacPendingSubmit(open.owner.value) !== null
    if (!isKept) showToast(bi('无法载入表单', 'Could not load the form'))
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

  return { consentSheet, isBusy, primaryActionText, onPrimaryAction }
}
