/** The life of an order: placed by a sync, then paid and perhaps refunded, or gone after a day. */
import { firstText, toList, toText, type LooseRecord } from '@/base/fields'
import { classTermName } from '@/model/classes/class-terms'
import { localizeTuitionPeriodLabel } from '@/model/tuition/tuition-periods'
import type { CommissionResult } from '@/model/promotion/ledger-answers'
import type { Documents } from '../core/documents'
import type { Locale } from '../core/problem'
import { followFamilyWish } from '../institutions/hidden-pupils'
import { bookCommissions, takeBackCommissions } from '../promotion/commissions'
import { Orders, type Order } from './records'

/** Call it before orders are listed or counted. */
export function dropExpiredOrders(db: Documents): void {
  db.collection(Orders).delete({ status: ['pending', 'replaced'], expiresAt: { lte: Date.now() } })
}

const SETTLED_FROM = { paid: ['pending'], refund: ['pending', 'paid'] }

/**
 * The one place where an order becomes paid or refunded, for families and staff alike. Nothing happens when the order is
 * there already or can't get there. Tells how many commissions a refund has taken back.
 */
export function settleOrder(db: Documents, id: number, status: 'paid' | 'refund'): number {
  const orders = db.collection(Orders)
  if (!SETTLED_FROM[status].includes(orders.get(id)?.status ?? '')) return 0
  return db.transaction(() => {
    orders.update(id, order => {
      order.status = status
      order.updatedAt = Date.now()
      if (status === 'paid') order.paidAt = order.updatedAt
    })
    followFamilyWish(db, orders.get(id)!.uid)
    return status === 'refund' ? takeBackCommissions(db, id) : 0
  })
}

/**
 * For staff who have seen the money. No payment service is asked, so nothing that a payment earns comes before that. By hand
 * they also book what the order has not earned.
 */
export function confirmPayment(db: Documents, id: number, isByHand: boolean): CommissionResult {
  return db.transaction(() => {
    settleOrder(db, id, 'paid')
    const order = db.collection(Orders).update(id, each => (each.isPaymentConfirmed = true))!
    return bookCommissions(db, order, (!isByHand && order.paidAt) || Date.now())
  })
}

/** An account's orders as its phones keep them. They take over every field, so the lines are complete. */
export function orderLinesOf(db: Documents, uid: number, locale: Locale): LooseRecord[] {
  const orders = db.collection(Orders).find({ uid, status: ['pending', 'paid', 'refund'] }, { order: '-updatedAt' })
  return orders.map(({ line, clientId, status, expiresAt, updatedAt }) => {
    const classLabel = classNameOf(line, locale)
    return { ...line, ...(classLabel && { classLabel }), id: clientId, status, expiresAt, updatedAt }
  })
}

/** Orders of earlier versions have it in the language of their day only. */
function classNameOf({ classNames, classLabel }: LooseRecord, locale: Locale): string {
  return toText(toList(classNames)[locale === 'en' ? 1 : 0]) || toText(classLabel)
}

/** Staff pages are in Chinese and take `title` as it is. */
export function titleIn(locale: Locale, { line, title }: Order): string {
  return (locale === 'en' && firstText(line, 'name')) || title
}

/** What was ordered, for staff, whose pages are in Chinese: "少儿班 · 4周 · 2027年1月" */
export function subtitleForStaff({ type, line, subtitle }: Order): string {
  // What the line of a service says of a class is only its phone's word.
  const className = type === 'institution' && classNameOf(line, 'zh-Hans')
  const period = localizeTuitionPeriodLabel(firstText(line, 'tuitionPeriod'), 'zh-Hans')
  const term = classTermName(toText(line.classTerm), 'zh-Hans')
  return className ? [className, period, term].filter(Boolean).join(' · ') : subtitle
}
