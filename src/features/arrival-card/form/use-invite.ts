/** Filling in for somebody who has sent an invitation: each form goes into their list. No account is needed. */
import { computed, ref, shallowRef } from 'vue'
import { ApiError } from '@/api/api-error'
import type { InviteAnswer, InviteSubmitAnswer } from '@/model/arrival-card/answers'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { onPageLoad, usePage } from '@/phone/pages'
import { refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { authApiRequest } from '@/session/auth-request'
import { useAction, wordsOf } from '@/ui/use-action'
import { bi } from './field-texts'
import { inviteBannerText, inviteRefusalText } from './invite-texts'
import type { OpenForm } from './use-open-form'
import type { Travelers } from './use-travelers'

export function useInvite(open: OpenForm, travelers: Travelers) {
  const { query, look } = usePage()
  const { inviteToken = '' } = query
  const path = `/user/mdac/invite/${encodeURIComponent(inviteToken)}`
  /** Empty until the server has described the invitation. */
  const inviteMeta = shallowRef<Partial<InviteAnswer>>({})
  const inviteFilledCount = computed(() => inviteMeta.value.filledCount ?? 0)
  const isUnknown = ref(false)
  /** Nothing can be saved through it, or not any more. */
  const isInviteOver = computed(() => isUnknown.value || inviteMeta.value.canSubmit === false)
  const inviteDoneVisible = ref(false)
  const { act, busy: inviteSubmitting } = useAction()

  async function askForInvite(): Promise<InviteAnswer> {
    const invite = await authApiRequest<InviteAnswer>({ path })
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
      showToast(wordsOf(error) || bi('邀请无效', 'Invalid invite'))
    }
  }

  onPageLoad(() => {
    if (inviteToken) void loadInviteMeta()
    else if (query.inviteFrom) showToast('请填写您的入境卡资料', { duration: 2800 })
  })

  async function saveForInviter(): Promise<void> {
    const form = { ...open.form }
    const owner = open.owner.value
    const data = { form, label: form.nameZh || form.nameEn || form.name }
    const answer = await authApiRequest<InviteSubmitAnswer>({ path: `${path}/submit`, method: 'POST', data })
    const filledCount = answer.filledCount ?? inviteFilledCount.value + 1
    inviteMeta.value = { ...inviteMeta.value, filledCount, canSubmit: true, status: 'open' }
    if (owner !== 'anonymous') void refreshMdacTravelers(owner)
  }

  async function submitInviteForm(): Promise<void> {
    if (inviteMeta.value.canSubmit === false) return showToast(bi('邀请已失效，请让好友重新分享', 'Invite expired'))
    const continueWithNext = open.whileSameTraveler(continueInviteNextTraveler)
    const failure = { failed: bi('提交失败，请重试', 'Submit failed'), toast: { duration: 3000 } }
    if (!(await act(saveForInviter, failure))) return void askForInvite().catch(() => {})
    if (look.leaving) return
    const count = inviteFilledCount.value
    const wantsAnother = await showDialog({
      title: bi('已保存给邀请人', 'Saved for inviter'),
      text: bi(
        `已保存 ${count} 位。不会登录对方账号。是否继续添加下一位出行人？（将清空个人信息，保留行程与住宿）`,
        `Saved ${count}. You are NOT logged into their account. Add another traveler? (Clears personal info; keeps trip & stay)`,
      ),
      confirmText: bi('继续添加', 'Add another'),
      cancelText: bi('完成', 'Done'),
    })
    if (wantsAnother) continueWithNext()
    else inviteDoneVisible.value = true
  }

  function continueInviteNextTraveler(): void {
    travelers.beginNextPerson({ asTraveler: open.owner.value !== 'anonymous' })
    showToast(bi('请填写下一位个人信息', 'Fill next traveler’s personal info'), { duration: 2200 })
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

export type Invite = ReturnType<typeof useInvite>
