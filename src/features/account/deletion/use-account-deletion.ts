/*
 * Holds the state of the page on which a person asks for the account to be deleted. Showing the
 * page loads the status; from it follow the condition for submitting, the last question and the
 * fields of the request. A refusal is written back into the same status, while an accepted request
 * ends in a notice, a sign-out and the forgetting of local data, at once or at the due date.
 */
import { computed, reactive, ref } from 'vue'
import { errorCodeOf, type ApiError } from '@/api/api-error'
import { toText } from '@/base/fields'
import { localText, t } from '@/locale/lookup'
import { requestDeletion } from '@/model/account/calls'
import type { DialogOptions } from '@/phone/layers/feedback'
import { onPageShow, replacePage } from '@/phone/pages'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { loadEnrollmentItems } from '@/records/enrollment/enrollment-list'
import { enrollmentSelectionClassName, totalPriceText } from '@/records/enrollment/enrollment-texts'
import { syncEnrollmentOrders } from '@/records/enrollment/order-sync'
import { recordDisplayTitle } from '@/records/favorites/record-categories'
import { forgetDataOfAccount, forgetDataOfAccountAt } from '@/session/accounts/account-traces'
import { send } from '@/session/auth-request'
import { ensureLogin } from '@/session/login-redirect'
import { signOutAfterDeletionRequest } from '@/session/logout'
import { getCurrentUser } from '@/session/session-store'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { useRefusedField } from '../security/use-refused-field'
import { showNotice } from '../show-notice'
import { codeDigits, useTextCode } from '../use-text-code'
import { dueDateOf, fetchAccountDeletionStatus, toBlockers, toDeletionStatus } from './deletion-calls'

function describePaidOrders(): string {
  const paid = loadEnrollmentItems().filter(({ status }) => status === 'paid')
  const nameOf = (order: EnrollmentItem) =>
    [recordDisplayTitle(order), enrollmentSelectionClassName(order)].filter(Boolean).join(' · ')
  // The Set drops repeated names, but the price is reckoned from all paid orders: two for the same
  // class give one name and the total of both.
  const names = [...new Set(paid.map(nameOf))].join(localText(['、', ', ']))
  // With no paid orders `names` is "", which is returned as it is and hides the text.
  return names && t('accountDeletion.effectPaid', { names, price: totalPriceText(paid) })
}

/** The server decides the periods, what stands in the way and whether a code is needed. */
export function useAccountDeletion() {
  /** What the family loses that it has paid for; "" for nothing. */
  const paidText = ref('')
  async function fetchStatus() {
    // Comes first, because the paid orders are read from the local list right after it. If it
    // rejects, the load fails before the status is asked for.
    await syncEnrollmentOrders()
    paidText.value = describePaidOrders()
    return fetchAccountDeletionStatus()
  }
  const { data, state, load } = useLoader(fetchStatus, {
    // A deletion that is already under way has its own page, which replaces this one so that going
    // back doesn't return here.
    onLoaded({ pendingDeletion }) {
      if (pendingDeletion) void replacePage('/subPkg/account-deletion-pending/account-deletion-pending')
    },
  })
  // Runs at every showing of the page, and loads nothing while `ensureLogin` gives false.
  onPageShow(() => ensureLogin() && load())

  // Defaults stand in until the first answer. They can't be submitted, since `canSubmit` also asks
  // for the state "ready".
  const status = computed(() => data.value ?? toDeletionStatus())
  const form = reactive({ code: '' })
  const isAcknowledged = ref(false)
  const { refused, markRefused } = useRefusedField(form)
  const { act, busy } = useAction()
  const textCode = useTextCode('security')
  const ownPhone = () => toText(getCurrentUser()?.phone)

  const canSubmit = computed(() => {
    const { canDeleteImmediately, requiresSms } = status.value
    // The code matters only where the server requires one: ticked, with `requiresSms` and an empty
    // field, this is false. An immediate deletion needs neither tick nor code here.
    const isConfirmed = isAcknowledged.value && (!requiresSms || codeDigits(form.code) !== '')
    return state.value === 'ready' && !busy.value && (canDeleteImmediately || isConfirmed)
  })

  function lastQuestion(): DialogOptions {
    const { canDeleteImmediately, coolingDays: days } = status.value
    const [title, text, confirm] = canDeleteImmediately
      ? ([
          'accountDeletion.submitConfirmTitleImmediate',
          'accountDeletion.submitConfirmBodyImmediate',
          'accountDeletion.submitImmediate',
        ] as const)
      : (['accountDeletion.submitConfirmTitle', 'accountDeletion.submitConfirmBody', 'accountDeletion.submit'] as const)
    // The paid orders follow the question as a paragraph of their own; when there are none,
    // `filter` drops the empty text and its blank line.
    return {
      title: t(title),
      text: [t(text, { days }), paidText.value].filter(Boolean).join('\n\n'),
      confirmText: t(confirm),
      cancelText: t('common.cancel'),
      isHarmful: true,
    }
  }

  // Passes the refusal on by way of `markRefused` and never returns normally, so the code after
  // `catch(showRefusal)` runs with a real answer. The blockers must be set before that call.
  function showRefusal(error: ApiError): never {
    const listed = toBlockers(error.body?.blockers)
    // A list from the server is shown as it is. DELETION_BLOCKED without a list turns the error's
    // own message into the single blocker; other refusals leave the status alone.
    if (listed.length > 0 || errorCodeOf(error) === 'DELETION_BLOCKED')
      data.value = { ...status.value, blockers: listed.length > 0 ? listed : [{ message: error.message }] }
    return markRefused(error)
  }

  async function request(): Promise<void> {
    const { requiresSms, canDeleteImmediately, coolingDays: days } = status.value
    // A poll may end the session while the last dialog is open.
    const [phone, uid] = [ownPhone(), getCurrentUser()?.uid]
    // A false condition spreads to nothing, so `code` and `immediate` are left out of the request
    // instead of being sent as false.
    const answer = await send(requestDeletion, {
      ...(requiresSms && { code: codeDigits(form.code) }),
      ...(canDeleteImmediately && { immediate: true }),
    }).catch(showRefusal)

    // The answer decides, not the status that was loaded earlier: either flag means that the
    // account is gone already.
    if (answer.immediate || answer.accountDeleted) {
      // The notice is awaited before the sign-out, so the person has read it before the session
      // ends. Forgetting the data afterwards relies on the `uid` kept from the start.
      await showNotice(t('accountDeletion.deletedTitle'), t('accountDeletion.deletedBody'))
      signOutAfterDeletionRequest({ deletedAccount: phone })
      return forgetDataOfAccount(uid)
    }
    // Without a due date in the answer `date` is "", and the wording that speaks of days is
    // chosen.
    const date = dueDateOf(answer)
    const body = date ? 'accountDeletion.requestedBodyDated' : 'accountDeletion.requestedBody'
    await showNotice(t('accountDeletion.requestedTitle'), t(body, { date, days }))
    signOutAfterDeletionRequest()
    // The account lives on until the due time, so its data on this phone is given that time
    // instead of being forgotten now.
    forgetDataOfAccountAt(uid, Date.parse(toText(answer.deletionDueAt)), phone)
  }

  function submit(): void {
    // Checked here as well as on the button, so a call from elsewhere can't start a request while
    // one is busy or the form is incomplete.
    if (!canSubmit.value) return
    const failed = t('accountDeletion.submitFail')
    // The question is put together at this moment, from the status then in force; `request` reads
    // the status again once it runs.
    void act(request, { confirm: lastQuestion(), failed, toast: { duration: 3500 } })
  }

  // With no phone number in the session nothing is sent.
  const sendCode = () => ownPhone() && textCode.send({ phone: ownPhone() })

  return { status, paidText, state, load, form, refused, isAcknowledged, textCode, busy, canSubmit, sendCode, submit }
}
