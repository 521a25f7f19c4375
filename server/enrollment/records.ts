import type { LooseRecord } from '@/base/fields'
import type { OrderStatus } from '@/model/enrollment/order-answers'
import type { ContentType } from '@/model/favorites/calls'
import { readMoney, toHalfWidth, toMoney, type Money } from '@/model/money'
import { defineCollection, defineSetting } from '../core/documents'

/** Its status changes to "paid" or "refund" only through `settleOrder`. */
export interface Order {
  uid: number
  /** The id of its line on the family's phones. */
  clientId: string
  /** A replaced order is kept until its time is over, so that another phone can't bring it back. No list shows it. */
  status: OrderStatus | 'replaced'
  type: ContentType
  productId: string
  /** "english", "stay", "sport", "travel" or "life" */
  category: string
  title: string
  subtitle: string
  /** "RM:2950", or what a service says of its price. */
  priceText: string
  /** What it was placed for. Orders of earlier versions have only the text. */
  sum?: Money | null
  /** All fields as the phone first sent them. Later syncs change nothing of an order. */
  line: LooseRecord
  /** Milliseconds. */
  expiresAt: number
  updatedAt: number
  paidAt: number | null
  /** Staff have seen the money. Until then a payment is only the family's word. */
  isPaymentConfirmed: boolean
}

/** Earlier versions charged the first sum in a text, also where it names several. */
export function sumOfOrder({ sum, priceText }: Pick<Order, 'sum' | 'priceText'>): Money | null {
  const plainly = sum ?? readMoney(priceText)
  if (plainly) return plainly
  const text = toHalfWidth(priceText).replaceAll(',', '')
  const first = /(?:RM|USD)[ :]*(\d+(?:\.\d+)?)/i.exec(text) ?? /(\d+(?:\.\d+)?)/.exec(text)
  return first && toMoney(Number(first[1]), /USD/i.test(text) ? 'USD' : 'RM')
}

export const Orders = defineCollection<Order>('enrollment-orders', [
  ['uid', 'status', 'type', 'paidAt', 'productId'],
  ['status', 'updatedAt'],
  ['status', 'expiresAt'],
])

/** When staff last cleared all orders. What is older comes back from phones, and counts no more. */
export const OrdersCleared = defineSetting('enrollment-orders-cleared', { at: 0 })
