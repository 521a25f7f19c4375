/** What the server answers about a family's orders. */
import type { LooseRecord } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import type { CommissionResult } from '../promotion/ledger-answers'

export interface OrderSyncAnswer {
  /** Every order of the account, as complete lines under the ids that the phone gave them. */
  items: LooseRecord[]
  /** When staff last cleared all orders (ms); 0 for never. */
  ordersClearedAt: number
  /** How many of the sent lines are older than that, or past their time to pay. */
  droppedStale: number
  /** Sent lines that can't be paid any more, since a newer order has taken their place. */
  endedIds?: string[]
  /** Sent lines that became no order, and why: the class is full, the school offline. */
  refused?: { id: string; message: string }[]
}

export type OrderPayAnswer =
  | { ok: true; items?: LooseRecord[]; paidCount?: number }
  | {
      ok: false
      message?: string
      /** The orders cost something else than the family was shown. They come along at their new prices, and nothing was paid. */
      code?: 'PRICE_CHANGED'
      items?: LooseRecord[]
    }

// --- for administrators ------------------------------------------------------------------------------------------------

export type OrderStatus = 'pending' | 'paid' | 'refund'

export interface EnrollmentOrderRow {
  id?: number | string
  /** The id of its line on the family's phones. */
  clientId: string
  userUid: number | string
  userNickName: string
  userPhone: string
  cover: MediaValue
  title: string
  subtitle: string
  priceText: string
  status: OrderStatus
  updatedAt: number
  /** Staff have seen the money. */
  isPaymentConfirmed?: boolean
}

export interface OrderRowsAnswer {
  list?: EnrollmentOrderRow[]
}

export interface OrderCountsAnswer {
  counts?: Partial<Record<OrderStatus, number>>
}

export interface MarkPaidAnswer {
  commission?: CommissionResult
}

export interface MarkRefundAnswer {
  /** How many commissions were taken back. */
  voided?: { affected: number }
}

export interface ClearOrdersAnswer {
  ordersClearedAt?: number
}
