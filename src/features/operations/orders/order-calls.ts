import { appendQueryParams } from '@/api/query'
import type {
  ClearOrdersAnswer,
  MarkPaidAnswer,
  MarkRefundAnswer,
  OrderCountsAnswer,
  OrderRowsAnswer,
  OrderStatus,
} from '@/model/enrollment/order-answers'
import { authApiRequest } from '@/session/auth-request'

const ORDERS = '/admin/enrollment-orders'

export function fetchOrderCounts() {
  return authApiRequest<OrderCountsAnswer>({ path: `${ORDERS}/counts` })
}

export function fetchOrderRows(status: OrderStatus, keyword: string) {
  return authApiRequest<OrderRowsAnswer>({ path: appendQueryParams(ORDERS, { status, limit: 50, q: keyword }) })
}

/** `seenPrice`: what staff have confirmed. An unpaid order follows the price of its product. */
export function markOrderPaid(id: number | string, seenPrice: string) {
  return authApiRequest<MarkPaidAnswer>({
    path: `${ORDERS}/${encodeURIComponent(id)}/mark-paid`,
    method: 'POST',
    data: { seenPrice },
  })
}

export function markOrderRefunded(id: number | string) {
  const path = `${ORDERS}/${encodeURIComponent(id)}/mark-refund`
  return authApiRequest<MarkRefundAnswer>({ path, method: 'POST', data: { reason: 'refund' } })
}

export function clearAllOrders(confirmText: string) {
  return authApiRequest<ClearOrdersAnswer>({ path: `${ORDERS}/clear-all`, method: 'POST', data: { confirmText } })
}
