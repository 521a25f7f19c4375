/** What families ask about their orders, and administrators about those of everybody. */
import { call, type NoFields } from '@/base/calls'
import type { ContentType } from '../favorites/calls'
import type {
  ClearOrdersAnswer,
  MarkPaidAnswer,
  MarkRefundAnswer,
  OrderCountsAnswer,
  OrderPayAnswer,
  OrderRowsAnswer,
  OrderStatus,
  OrderSyncAnswer,
} from './order-answers'

/** The server keeps the whole line of the phone, its card included, and reads no more of it than this. Times are in ms. */
export interface SentOrder {
  /** The phone's own. */
  id: string
  status: OrderStatus
  type: ContentType
  productId: number | string
  category: string
  sub: string
  title: string
  subtitle: string
  /** What the family has been shown. The price of the order comes from its product. */
  priceText: string
  classKey: string
  classLabel: string
  tuitionPeriod: string
  classTerm: string
  addedAt: number
  updatedAt: number
  submittedAt: number | null
  expiresAt: number | null
  /** The unpaid orders whose place this one has taken. */
  replacedIds?: string[]
}

/** The phone's time tells by how much its clock is wrong. */
interface Clock {
  now?: number
}

/** All orders of the phone. */
export const syncOrders = call<{ items: SentOrder[] } & Clock, OrderSyncAnswer>('POST', '/user/enrollment-orders/sync')
/** `prices` are the price texts that the family has agreed to, by the id of their order. */
export const payOrders = call<{ clientIds: string[]; prices?: Record<string, string> } & Clock, OrderPayAnswer>(
  'POST',
  '/user/enrollment-orders/pay',
)

interface Order {
  id: number | string
}

export const countOrders = call<NoFields, OrderCountsAnswer>('GET', '/admin/enrollment-orders/counts')
/** `q` is part of a nickname or of a phone number, or a uid. */
export const listOrders = call<{ status: OrderStatus; limit?: number; q?: string }, OrderRowsAnswer>(
  'GET',
  '/admin/enrollment-orders',
)
/**
 * `seenPrice` is the price text that staff have confirmed, since an unpaid order follows the price of its product. What they
 * have seen as confirmed (`isPaymentConfirmed`) gets a commission by hand.
 */
export const markOrderPaid = call<Order & { seenPrice?: string; isPaymentConfirmed?: boolean }, MarkPaidAnswer>(
  'POST',
  '/admin/enrollment-orders/:id/mark-paid',
)
export const markOrderRefunded = call<Order & { reason?: string }, MarkRefundAnswer>(
  'POST',
  '/admin/enrollment-orders/:id/mark-refund',
)
export const clearAllOrders = call<{ confirmText: string }, ClearOrdersAnswer>(
  'POST',
  '/admin/enrollment-orders/clear-all',
)
