import { computed, ref, watch } from 'vue'
import { t } from '@/locale/lookup'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { describePayment } from '@/records/enrollment/enrollment-texts'
import { payEnrollmentOrders } from '@/records/enrollment/order-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { useSelection } from '@/ui/lists/use-selection'
import { useAction } from '@/ui/use-action'
import { useEnrollmentItems } from '../use-enrollment-items'

export const ORDER_TABS = [
  { key: 'all', labelKey: 'enrollList.tabAll', hintKey: 'enrollList.emptyAllSub' },
  { key: 'pending', labelKey: 'enrollList.tabPending', hintKey: 'enrollList.emptyPendingSub' },
  { key: 'paid', labelKey: 'enrollList.tabPaid', hintKey: 'enrollList.emptyOtherSub' },
  { key: 'refund', labelKey: 'enrollList.tabRefund', hintKey: 'enrollList.emptyOtherSub' },
] as const
const PAID_TAB = ORDER_TABS.findIndex(({ key }) => key === 'paid')

/** The orders under their four tabs, and the payment of the ticked ones. */
export function useOrders() {
  const { items, refresh } = useEnrollmentItems()
  const tabIndex = ref(0)
  const { act } = useAction()

  const pages = computed(() =>
    ORDER_TABS.map(tab => ({
      ...tab,
      orders: items.value.filter(({ status }) => (tab.key === 'all' ? status !== 'cart' : status === tab.key)),
    })),
  )
  const payable = computed(() => {
    const { key, orders } = pages.value[tabIndex.value]!
    return key === 'pending' ? orders : []
  })
  const selection = useSelection(payable, ({ id }) => id)
  watch(getUserOwnerKey, selection.clear)

  /** `seen`: the same orders at the prices that the family knows. */
  async function pay(orders: readonly EnrollmentItem[], seen = orders): Promise<void> {
    const owner = getUserOwnerKey()
    const title = t('enrollList.batchPayTitle')
    if (!(await showDialog(describePayment(title, orders, seen, { pays: true })))) return
    const ids = orders.map(({ id }) => id)
    const outcome = await whileLoading(title, () => payEnrollmentOrders(ids, owner, orders))
    // An order may have run out of time while the page stood.
    refresh()
    if (outcome.ok) {
      // An empty "to pay" would look as if the order were gone.
      if (payable.value.length === 0) tabIndex.value = PAID_TAB
      return showToast(t('enrollList.paySuccess'), { icon: 'success' })
    }
    const current = orders.flatMap(order => items.value.find(({ id }) => id === order.id) ?? [])
    if (outcome.priceChanged && current.length === orders.length) return pay(current, orders)
    showToast(outcome.message, { duration: 3500 })
  }

  function paySelected(): void {
    void act(() => pay(selection.picked.value), { failed: t('enrollList.payFailed') })
  }

  return { tabIndex, pages, payable, selection, paySelected }
}
