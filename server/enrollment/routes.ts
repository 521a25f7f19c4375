import type { FastifyRequest } from 'fastify'
import { firstText } from '@/base/fields'
import { payOrders, syncOrders } from '@/model/enrollment/calls'
import { NO_FIXED_PRICE } from '@/model/enrollment/offers'
import type { OrderPayAnswer } from '@/model/enrollment/order-answers'
import { canBePaid } from '@/model/enrollment/order-limits'
import { readMoney } from '@/model/money'
import { AppConfig } from '../app/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { list, optional, problemOr, readInput, record } from '../core/input'
import { ApiProblem, localeOf, textFor, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { dropExpiredOrders, orderLinesOf, settleOrder, titleIn } from './orders'
import { currentOffer } from './offers'
import { Orders, OrdersCleared, type Order } from './records'
import { lineId, newOrder, readClockLag, readSentLine, shiftTimes, type PhoneClock, type SentLine } from './sent-line'

const MAX_ORDERS_OF_ACCOUNT = 200

const REFUSALS = {
  closed: ['订单功能暂未开放，请稍后再试', 'Orders are not open yet. Please try again later.'],
  tooMany: ['订单数量已达上限，请联系客服', 'This account has too many orders. Please contact support.'],
  gone: ['订单已失效，请重新提交', 'An order is no longer open. Please submit it again.'],
  priceChanged: ['价格已更新，请确认后再付款', 'The price has changed. Please check it before you pay'],
  late: ['付款时间已过', 'The time to pay is over'],
  paidBefore: ['原订单已付款，本次未下单', 'The earlier order is paid already, so this one was not placed'],
  refunded: ['订单已退款，无法支付', 'An order was refunded and can’t be paid.'],
} satisfies Record<string, Texts>

const routes: Routes = (app, { db, deletion }) => {
  const orders = db.collection(Orders)
  // What was paid stays in the books, without a name.
  deletion.cleanUpBy(uid => orders.delete({ uid, paidAt: null }))

  const ordersByClientId = (uid: number) => new Map(orders.find({ uid }).map(order => [order.clientId, order]))

  /** Why no order is taken now. Its line stays on the phone, which sends it again with each sync. */
  function obstacleFor(uid: number): Texts | null {
    if (!db.read(AppConfig).enrollmentOrderEnabled) return REFUSALS.closed
    return orders.count({ uid }) >= MAX_ORDERS_OF_ACCOUNT ? REFUSALS.tooMany : null
  }

  /**
   * Only pending lines become orders: a phone can't declare an order paid or refunded. Gives the lines whose product can't
   * be had, which the phone puts back on the wish list.
   */
  function placeOrders(request: FastifyRequest, lines: readonly SentLine[]) {
    const { id: uid } = requireUser(request)
    const known = ordersByClientId(uid)
    const pending = lines.filter(({ status }) => status === 'pending')
    const refused: { id: string; message: string }[] = []
    for (const line of pending) {
      // The rest stays on the phone for its next sync.
      if (refused.length >= MAX_ORDERS_OF_ACCOUNT) break
      if (known.has(line.id) || obstacleFor(uid)) continue
      const offer = currentOffer(db, { ...line, line }, localeOf(request))
      // Paid on another phone, or with the answer lost. The family would pay twice.
      const isPaid = line.replacedIds?.some(id => known.get(id)?.status === 'paid')
      if (offer.ok && !isPaid) known.set(line.id, orders.insert(newOrder(uid, line, offer.fields)))
      else refused.push({ id: line.id, message: textFor(request, offer.ok ? REFUSALS.paidBefore : offer.reason) })
    }
    for (const id of pending.flatMap(line => (known.has(line.id) && line.replacedIds) || [])) {
      const order = known.get(id)
      if (order?.status === 'pending') orders.update(order.id, each => (each.status = 'replaced'))
    }
    return refused
  }

  /** With the times as the phone's clock tells them: by a fast one, an order would have ended already. */
  function linesFor(request: FastifyRequest<{ Body: PhoneClock }>) {
    const lag = readClockLag(request.body)
    return orderLinesOf(db, requireUser(request).id, localeOf(request)).map(line => shiftTimes(line, -lag))
  }

  /** Why an unpaid order can't be had any more, or null. It keeps its price, also when there is none any more. */
  function whyGone(request: FastifyRequest, order: Stored<Order>): string | null {
    const offer = currentOffer(db, order, localeOf(request))
    const isPriced = canBePaid(readMoney(order.priceText))
    if (isPriced && (offer.ok || offer.lacksPrice)) return null
    const reason = isPriced && !offer.ok ? offer.reason : NO_FIXED_PRICE
    return `「${titleIn(localeOf(request), order)}」${textFor(request, reason)}`
  }

  on(app, syncOrders, async request => {
    const { id: uid } = requireUser(request)
    const { items: sent } = readInput(request.body, { items: list(record(), { max: 1000 }) })
    const lag = readClockLag(request.body)
    const read = sent.map(line => problemOr(() => readSentLine(shiftTimes(line, lag))))
    const lines = read.filter(line => !(line instanceof ApiProblem))
    const malformed = read.flatMap((line, index) =>
      line instanceof ApiProblem ? { id: firstText(sent[index], 'id'), message: textFor(request, line.texts) } : [],
    )
    const ordersClearedAt = db.read(OrdersCleared).at
    const isExpired = (line: SentLine) => line.status === 'pending' && line.expiresAt <= Date.now()
    const current = lines.filter(line => line.touchedAt >= ordersClearedAt && !isExpired(line))
    const refused = db.transaction(() => {
      dropExpiredOrders(db)
      return placeOrders(request, current)
    })
    const items = linesFor(request)
    return {
      items,
      ordersClearedAt: ordersClearedAt && ordersClearedAt - lag,
      droppedStale: lines.length - current.length,
      endedIds: orders.find({ uid, status: 'replaced' }).map(({ clientId }) => clientId),
      refused: [
        // An order that is placed or paid already is in no danger.
        ...[
          ...malformed,
          ...lines.filter(isExpired).map(({ id }) => ({ id, message: textFor(request, REFUSALS.late) })),
        ].filter(line => !items.some(({ id }) => id === line.id)),
        ...refused,
      ],
    }
  })

  /**
   * All or nothing, and only at the prices that the family has been shown (`prices`, by line). An order that is paid
   * already counts as paid, so a payment whose answer was lost can be repeated.
   */
  on(app, payOrders, async (request): Promise<OrderPayAnswer> => {
    const { id: uid } = requireUser(request)
    const { clientIds, prices } = readInput(request.body, {
      clientIds: list(lineId, { min: 1, max: 1000 }),
      prices: optional(record({ maxBytes: 100_000 })),
    })
    const refuse = (texts: Texts) => ({ ok: false as const, message: textFor(request, texts) })
    dropExpiredOrders(db)
    const known = ordersByClientId(uid)
    const chosen = [...new Set(clientIds)].map(id => known.get(id))
    if (!chosen.every(order => order !== undefined)) return refuse(obstacleFor(uid) ?? REFUSALS.gone)
    if (chosen.some(({ status }) => status === 'replaced')) return refuse(REFUSALS.gone)
    if (chosen.some(({ status }) => status === 'refund')) return refuse(REFUSALS.refunded)

    const unpaid = chosen.filter(({ status }) => status === 'pending')
    const gone = unpaid.map(order => whyGone(request, order)).find(reason => reason !== null)
    if (gone) return { ok: false, message: gone, items: linesFor(request) }
    const isAsShown = ({ clientId, priceText }: Stored<Order>) =>
      priceText === (firstText(prices, clientId) || priceText)
    if (!unpaid.every(isAsShown)) {
      const message = textFor(request, REFUSALS.priceChanged)
      return { ok: false, code: 'PRICE_CHANGED', message, items: linesFor(request) }
    }
    db.transaction(() => chosen.forEach(({ id }) => settleOrder(db, id, 'paid')))
    return { ok: true, items: linesFor(request), paidCount: chosen.length }
  })
}

export default routes
