import { computed, ref, watch } from 'vue'
import { confirmLabel, type EnrollSheetMode } from '@/features/enrollment/options/confirm-label'
import { getAppLocale, t } from '@/locale/lookup'
import { buildEnrollmentSelection, validateEnrollmentSelection } from '@/model/classes/class-selection'
import { showActionSheet, showDialog, showToast } from '@/phone/layers/feedback'
import { useIsOnTop, usePage, usePageTimers } from '@/phone/pages'
import { currentOfferOf } from '@/records/enrollment/current-offers'
import { institutionToEnrollmentItem, withChanges, type EnrollmentItem } from '@/records/enrollment/enrollment-item'
import {
  addToEnrollmentCart,
  findListedChoice,
  findUnpaidOrder,
  submitDirectOrder,
  updateEnrollmentItem,
} from '@/records/enrollment/enrollment-list'
import { describePayment } from '@/records/enrollment/enrollment-texts'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { openEnrollmentList } from '@/shell/links/record-pages'
import { useAction } from '@/ui/use-action'
import { useInstitutionDetail } from '../detail-context'
import { useWindow } from '../use-window'

const PERIOD_HINTS = {
  week: 'instDetail.pickWeekFirst',
  month: 'instDetail.pickMonthFirst',
  mixed: 'instDetail.pickPeriod',
} as const

/** The sheet in which the chosen class is ordered, put on the wish list, or saved into its line there. */
export function useEnrollSheet(onAdded: () => void) {
  const { inst, isActive, choice, reload, requireAccount } = useInstitutionDetail()
  const { school, activeClass, selectedTuitionPeriodRow: period, tuitionPeriodMode } = choice
  const page = usePage()
  const isOnTop = useIsOnTop()
  const { later } = usePageTimers()
  const { act, busy } = useAction()
  const isOpen = useWindow()
  const mode = ref<EnrollSheetMode>('pay')
  let editedId = ''
  watch(getUserOwnerKey, () => (isOpen.value = false))

  const selection = computed(() =>
    buildEnrollmentSelection(school.value, activeClass.value, period.value, getAppLocale(), choice.term.chosen.value),
  )
  const label = computed(() => {
    const { priceText } = selection.value
    if (mode.value === 'pay' && priceText) return `${t('instDetail.payNowBtn')} ${priceText}`
    return confirmLabel(mode.value, priceText, PERIOD_HINTS[tuitionPeriodMode.value])
  })

  function open(as: EnrollSheetMode): void {
    mode.value = as
    isOpen.value = true
  }

  function confirm(): void {
    // The sheet closes with the page. Whoever comes back finds it again, with the class and its price.
    if (!requireAccount('instDetail.loginRequired', () => open(mode.value))) return
    // Paying has no words of its own for periods of both kinds.
    const kind = mode.value === 'pay' && tuitionPeriodMode.value === 'mixed' ? 'week' : tuitionPeriodMode.value
    const check = validateEnrollmentSelection(activeClass.value, period.value, kind)
    if (!check.ok) return showToast(check.message)
    const draft = institutionToEnrollmentItem(inst.value, selection.value)
    if (!draft) return showToast(t('cart.invalidItem'))
    if (mode.value === 'pay') order(draft)
    else if (mode.value === 'cart') add(draft)
    else saveLine()
  }

  function add(draft: EnrollmentItem): void {
    const outcome = addToEnrollmentCart(draft)
    if (outcome.ok) {
      isOpen.value = false
      return onAdded()
    }
    const listed = outcome.duplicate && findListedChoice(draft)
    if (!listed) return showToast(outcome.message)
    editedId = listed.id
    choice.restore(listed)
    open('edit')
  }

  function saveLine(): void {
    const outcome = updateEnrollmentItem(editedId, selection.value)
    if (!outcome.ok) return showToast(outcome.message)
    isOpen.value = false
    showToast(t('instDetail.optionsUpdated'), { icon: 'success' })
  }

  /** For another page or school. Whoever only looks at another app must find their order when they come back. */
  const hasLeft = () => !isOnTop() || (page.look.front && !isActive.value)

  function order(draft: EnrollmentItem): void {
    // The order stays with the account that was asked, whatever changes until the answer.
    const owner = getUserOwnerKey()
    const submit = async () => {
      // The page may have been open for long, or come from the cache.
      const offer = await currentOfferOf(draft)
      if (!isSignedInAs(owner) || hasLeft()) return
      if (!offer.ok || offer.current) void reload()
      if (!offer.ok) return showToast(offer.reason, { duration: 3500 })
      const current = withChanges(draft, offer.current)
      const replaces = findUnpaidOrder(current, owner) !== null && (await asksToReplace())
      const title = t('instDetail.confirmEnrollPay')
      if (!(await showDialog(describePayment(title, [current], [draft])))) return

      const outcome = await submitDirectOrder(current, owner, { replaces })
      if (!isSignedInAs(owner)) return
      if (!outcome.ok) return showToast(outcome.message)
      isOpen.value = false
      showToast(t('instDetail.submitPay24h'), { duration: 2200 })
      later(() => hasLeft() || openEnrollmentList('pending', 'all', [outcome.id]), 800)
    }
    void act(submit, { failed: t('instDetail.submitFail') })
  }

  return { isOpen, label, busy, open, confirm }
}

/** There is an unpaid order for the same class already. To close the question is to give up ordering. */
async function asksToReplace(): Promise<boolean> {
  const answers = [t('instDetail.anotherChild'), t('instDetail.replaceOrder')]
  return (await showActionSheet(answers, t('instDetail.anotherOrReplace'))) === 1
}
