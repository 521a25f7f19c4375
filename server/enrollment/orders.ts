/** The life of an order: placed by a sync, then paid and perhaps refunded, or gone after a day. */
import type { LooseRecord } from '@/base/fields'
import type { MarkPaidAnswer, MarkRefundAnswer } from '@/model/enrollment/order-answers'
import type { Documents, Stored } from '../core/documents'
import { bookCommissions, takeBackCommissions } from '../promotion/commissions'
import { Orders, type Order } from './records'

/** Call it before orders are listed or counted. */
export function dropExpiredOrders(db: Documents): void {
  db.collection(Orders).delete({ status: ['pending', 'replaced'], expiresAt: { lte: Date.now() } })
}

const SETTLED_FROM = { paid: ['pending'], refund: ['pending', 'paid'] }

/** What a payment has booked for promoters, or a refund has taken back. */
type Settlement = MarkPaidAnswer & MarkRefundAnswer

/**
 * The one place where an order becomes paid or refunded, for families and staff alike. Null, and nothing happens, when
 * the order is there already or can't get there: so what follows from a payment follows once.
 */
export function settleOrder(db: Documents, id: number, status: 'paid' | 'refund'): Settlement | null {
  const orders = db.collection(Orders)
  if (!SETTLED_FROM[status].includes(orders.get(id)?.status ?? '')) return null
  return db.transaction(() => {
    const settled = orders.update(id, order => {
      order.status = status
      order.updatedAt = Date.now()
      if (status === 'paid') order.paidAt = order.updatedAt
    })!
    if (status === 'paid') return { commission: bookCommissions(db, settled) }
    return { voided: { affected: takeBackCommissions(db, id) } }
  })
}

/** An account's orders as its phones keep them. They take over every field, so the lines are complete. */
export function orderLinesOf(db: Documents, uid: number): LooseRecord[] {
  const orders = db.collection(Orders).find({ uid, status: ['pending', 'paid', 'refund'] }, { order: '-updatedAt' })
  return orders.map(lineOf)
}

function lineOf({ line, clientId, status, expiresAt, updatedAt }: Stored<Order>): LooseRecord {
  return { ...line, id: clientId, status, expiresAt, updatedAt }
}
