/** What the server answers about a family's orders. */
import type { LooseRecord } from '@/base/fields'

export interface OrderSyncAnswer {
  /** Every order of the account, as complete lines under the ids that the phone gave them. */
  items: LooseRecord[]
  /** When staff last cleared all orders (ms); 0 for never. */
  ordersClearedAt: number
  /** How many of the sent lines are older than that, or past their time to pay. */
  droppedStale: number
  /** Sent lines that can't be paid any more: their time is over, or a newer order has taken their place. */
  endedIds?: string[]
}

export type OrderPayAnswer = { ok: true; items?: LooseRecord[]; paidCount?: number } | { ok: false; message?: string }
