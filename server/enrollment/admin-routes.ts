/** The orders of all families, for administrators. */
import type { Sent } from '@/base/calls'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { clearAllOrders, countOrders, listOrders, markOrderPaid, markOrderRefunded } from '@/model/enrollment/calls'
import type { OrderStatus } from '@/model/enrollment/order-answers'
import { CLEAR_ALL_PHRASE } from '@/model/system-settings/settings'
import { searchedNumber } from '../account/phone-numbers'
import { Users } from '../account/records'
import { on } from '../core/calls'
import { flag, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { confirmPayment, dropExpiredOrders, settleOrder, subtitleForStaff } from './orders'
import { Orders, OrdersCleared } from './records'

const routes: Routes = (app, { db }) => {
  const orders = db.collection(Orders)
  const users = db.collection(Users)

  on(app, countOrders, async () => {
    dropExpiredOrders(db)
    const count = (status: OrderStatus) => orders.count({ status })
    return { counts: { pending: count('pending'), paid: count('paid'), refund: count('refund') } }
  })

  function findBuyers(keyword: string): Promise<number[]> {
    const number = searchedNumber(keyword)
    return users.findIdsInBackground(
      {},
      { containing: { nickName: keyword, phone: number }, or: [{ id: Number(number) || 0 }] },
    )
  }

  on(app, listOrders, async ({ query }) => {
    const { status, limit, q } = readInput(query, {
      status: oneOf(['pending', 'paid', 'refund']),
      limit: optional(wholeNumber({ min: 1, max: 200 })),
      q: optional(text()),
    })
    dropExpiredOrders(db)
    const page = { order: '-updatedAt', limit: limit ?? 50 } as const
    const found = q
      ? await orders.findInBackground({ status, uid: await findBuyers(q) }, page)
      : orders.find({ status }, page)
    const list = found.map(order => {
      const { id, clientId, uid, title, priceText, updatedAt, isPaymentConfirmed, line } = order
      const { nickName: userNickName = '', phone: userPhone = '' } = users.get(uid) ?? {}
      return {
        id,
        clientId,
        userUid: uid,
        userNickName,
        userPhone,
        cover: coerceMediaValueOrEmpty(line.cover),
        title,
        subtitle: subtitleForStaff(order),
        priceText,
        status,
        updatedAt,
        isPaymentConfirmed,
      }
    })
    return { list }
  })

  function requireOrder({ params }: { params: Sent<{ id: number | string }> }) {
    dropExpiredOrders(db)
    const order = orders.get(readInput(params, { id: wholeNumber() }).id)
    if (!order || order.status === 'replaced') throw orderGone
    return order
  }

  // Also for an order that the family has paid: this confirms the payment, or books a commission that is still missing.
  on(app, markOrderPaid, async request => {
    const order = requireOrder(request)
    if (order.status === 'refund') throw orderRefunded
    const { seenPrice, isPaymentConfirmed } = readInput(request.body, {
      seenPrice: optional(text({ trim: false })),
      isPaymentConfirmed: optional(flag()),
    })
    if (seenPrice !== null && seenPrice !== order.priceText) throw priceChanged
    return { commission: confirmPayment(db, order.id, isPaymentConfirmed ?? order.isPaymentConfirmed) }
  })

  on(app, markOrderRefunded, async request => {
    return { voided: { affected: settleOrder(db, requireOrder(request).id, 'refund') } }
  })

  on(app, clearAllOrders, async ({ body }) => {
    const { confirmText } = readInput(body, { confirmText: text({ trim: false }) })
    if (confirmText !== CLEAR_ALL_PHRASE) throw wrongPhrase
    const at = Date.now()
    db.transaction(() => {
      orders.delete({})
      db.write(OrdersCleared, { at })
    })
    return { ordersClearedAt: at }
  })
}

const orderGone = new ApiProblem(404, 'NOT_FOUND', ['订单已失效', 'This order is no longer there'])
const orderRefunded = new ApiProblem(409, 'ORDER_REFUNDED', [
  '订单已退款，无法标为已支付',
  'A refunded order can’t be marked as paid',
])
const priceChanged = new ApiProblem(409, 'PRICE_CHANGED', ['价格有变，请核对', 'The price has changed'])
const wrongPhrase = new ApiProblem(400, 'WRONG_CONFIRM_TEXT', ['确认文字不正确', 'The confirmation text is not right'])

export default routes
