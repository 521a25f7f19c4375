/** Filling in for somebody who has sent an invitation: each form goes into their list. No account is needed. */
import { t } from '@/locale/lookup'
import { computed, ref, shallowRef } from 'vue'
import { ApiError } from '@/api/api-error'
import type { InviteAnswer } from '@/model/arrival-card/answers'
import { readInvite, submitInvite } from '@/model/arrival-card/calls'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { onPageLoad, usePage } from '@/phone/pages'
import { refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { loadMdacProfilesStore, saveMdacProfilesStore } from '@/records/arrival-card/profile-store'
import { send } from '@/session/auth-request'
import { getUserOwnerKey } from '@/session/session-store'
import { useAction, wordsOf } from '@/ui/use-action'
import { inviteBannerText, inviteRefusalText } from './invite-texts'
import type { OpenForm } from './use-open-form'
import type { Travelers } from './use-travelers'

export function useInvite(open: OpenForm, travelers: Travelers) {
  const { query, look } = usePage()
  const { inviteToken = '' } = query
  /** Empty until the server has described the invitation. */
  const inviteMeta = shallowRef<Partial<InviteAnswer>>({})
  const inviteFilledCount = computed(() => inviteMeta.value.filledCount ?? 0)
  const isUnknown = ref(false)
  /** Nothing can be saved through it, or not any more. */
  const isInviteOver = computed(() => isUnknown.value || inviteMeta.value.canSubmit === false)
  const inviteDoneVisible = ref(false)
  const { act, busy: inviteSubmitting } = useAction()

  async function askForInvite(): Promise<InviteAnswer> {
    const invite = await send(readInvite, { token: inviteToken })
    inviteMeta.value = invite
    return invite
  }

  async function loadInviteMeta(): Promise<void> {
    try {
      const invite = await askForInvite()
      if (invite.canSubmit) showToast(inviteBannerText(invite), { duration: 2800 })
      else showToast(inviteRefusalText(invite), { duration: 3200 })
    } catch (error) {
      isUnknown.value = error instanceof ApiError && error.statusCode === 404
      showToast(wordsOf(error) || t('arrivalForm.invalidInvite'))
    }
  }

  onPageLoad(() => {
    if (inviteToken) void loadInviteMeta()
    else if (query.inviteFrom) showToast(t('arrivalForm.fillInYourCard'), { duration: 2800 })
  })

  async function saveForInviter(): Promise<void> {
    const form = { ...open.form }
    const label = form.nameZh || form.nameEn || form.name
    const answer = await send(submitInvite, { token: inviteToken, form, label })
    const filledCount = answer.filledCount ?? inviteFilledCount.value + 1
    inviteMeta.value = { ...inviteMeta.value, filledCount, canSubmit: true, status: 'open' }
    // The next visit begins with a blank card, and a restart with the next person. Another entry on this one brings it back.
    const store = loadMdacProfilesStore(open.invitation)
    saveMdacProfilesStore({ ...store, activeId: null, blank: travelers.nextPerson() }, open.invitation)
    void refreshMdacTravelers(getUserOwnerKey())
  }

  async function submitInviteForm(): Promise<void> {
    if (inviteMeta.value.canSubmit === false) return showToast(t('arrivalForm.inviteOver'))
    const continueWithNext = open.whileSameTraveler(continueInviteNextTraveler)
    const failure = { failed: t('arrivalForm.submitFailed'), toast: { duration: 3000 } }
    if (!(await act(saveForInviter, failure))) return void askForInvite().catch(() => {})
    if (look.leaving) return
    const count = inviteFilledCount.value
    const wantsAnother = await showDialog({
      title: t('arrivalForm.savedForInviter'),
      text: t('arrivalForm.addAnotherQuestion', { count }),
      confirmText: t('arrivalForm.addAnother'),
      cancelText: t('arrivalForm.done'),
    })
    if (wantsAnother) continueWithNext()
    else inviteDoneVisible.value = true
  }

  function continueInviteNextTraveler(): void {
    travelers.beginNextPerson()
    showToast(t('arrivalForm.fillNextTraveler'), { duration: 2200 })
  }

  return {
    inviteToken,
    inviteMeta,
    inviteFilledCount,
    isInviteOver,
    inviteDoneVisible,
    inviteSubmitting,
    submitInviteForm,
  }
}
