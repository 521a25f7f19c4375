/** Keeps the orders on this phone in step with the server, and pays them. The wish list never leaves the phone. */
import { atLeastZero, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { payOrders, syncOrders } from '@/model/enrollment/calls'
import type { OrderPayAnswer, OrderStatus, OrderSyncAnswer } from '@/model/enrollment/order-answers'
import { showToast } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'
import { send } from '@/session/auth-request'
import { isSignedInAs, ownerSync } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { recordDisplayTitle } from '../favorites/record-categories'
import {
  enrollmentItemTouchedAt,
  isOrderExpired,
  normalizeEnrollmentItem,
  withoutPrice,
  type EnrollmentItem,
} from './enrollment-item'
import { enrollmentPriceText } from './enrollment-texts'
import {
  choiceKeyOf,
  enrollmentStore,
  readEnrollmentItemsRaw,
  returnToWishList,
  saveEnrollmentItems,
  setEnrollmentOrderSync,
  type Outcome,
} from './enrollment-list'

const CLEARED_AT_KEY = 'enrollment_orders_cleared_at_ms'
const UNFORCED_PAUSE_MS = 45_000

/** When each owner's last sync was answered. No entry while a sync is under way, or after one has failed. */
const answeredAt = new Map<string, number>()

const sync = ownerSync({
  name: 'enrollment-orders',
  delayMs: 600,
  stores: [enrollmentStore],
  send(owner): Promise<Partial<OrderSyncAnswer>> {
    answeredAt.delete(owner)
    const orders = readOrders(readEnrollmentItemsRaw(owner))
    return send(syncOrders, { items: orders.map(withoutPrice), now: Date.now() })
  },
  apply({ items, ordersClearedAt, droppedStale, endedIds, refused }, owner) {
    answeredAt.set(owner, Date.now())
    const clearedAt = atLeastZero(ordersClearedAt) || (atLeastZero(droppedStale) && readOrdersClearedAt())
    purgeOrdersClearedBefore(clearedAt, owner)
    if (Array.isArray(endedIds)) dropOrders(({ id, status }) => status === 'pending' && endedIds.includes(id), owner)
    const before = readOrders(readEnrollmentItemsRaw(owner))
    if (Array.isArray(items)) mergeServerEnrollmentOrders(items, owner)
    returnExpiredOrders(owner)
    tellNewPrice(before, owner)
    returnRefusedOrders(toList(refused), owner)
  },
})

/** An order that was made without network, or from an old page, costs what the server has found. */
function tellNewPrice(before: readonly EnrollmentItem[], owner: string): void {
  const hasChanged = ({ id, status, priceText }: EnrollmentItem) =>
    status === 'pending' && before.some(order => order.id === id && order.priceText !== priceText)
  const order = readOrders(readEnrollmentItemsRaw(owner)).find(hasChanged)
  if (!order) return
  const values = { title: recordDisplayTitle(order), price: enrollmentPriceText(order) }
  showToast(t('cart.priceIsNow', values), { duration: 3500 })
}

function returnExpiredOrders(owner: string): void {
  const expired = readOrders(readEnrollmentItemsRaw(owner)).filter(isOrderExpired)
  const ids = expired.map(({ id }) => id)
  if (ids.length > 0) returnToWishList(ids, owner)
}

/** What became no order stands on the wish list again, with the reason said. */
function returnRefusedOrders(refused: readonly { id: string; message: string }[], owner: string): void {
  const orders = readOrders(readEnrollmentItemsRaw(owner)).filter(({ status }) => status === 'pending')
  const [first] = refused.filter(({ id }) => orders.some(order => order.id === id))
  if (!first) return
  returnToWishList(
    refused.map(({ id }) => id),
    owner,
  )
  showToast(refusalText(first), { duration: 3500 })
}

const refusalText = ({ message }: { message: string }) => t('cart.itIsBack', { message })

function scheduleEnrollmentOrderSync(owner = getUserOwnerKey()): void {
  if (isSignedInAs(owner)) sync.schedule(owner)
}
setEnrollmentOrderSync(scheduleEnrollmentOrderSync)

/** Whether this phone has heard of the owner's orders in this run: without that, an empty list tells nothing. */
export const areOrdersKnown = (owner = getUserOwnerKey()): boolean => answeredAt.has(owner)

/** Gives the server's answer; null when the sync was skipped or has failed. */
export async function syncEnrollmentOrders(owner = getUserOwnerKey(), { force = false } = {}) {
  const isFresh = Date.now() - (answeredAt.get(owner) ?? -Infinity) < UNFORCED_PAUSE_MS
  return isFresh && !force ? null : sync.run(owner)
}

/** For the start, a sign-in and the network's return: an unpaid order may not have reached the server yet. */
export function sendPendingOrders(): void {
  if (readOrders(readEnrollmentItemsRaw()).some(({ status }) => status === 'pending')) void sync.run()
}

type Order = EnrollmentItem & { status: OrderStatus }

function readOrders(lines: readonly unknown[]): Order[] {
  return lines.map(normalizeEnrollmentItem).filter(item => isOrder(item))
}

function isOrder(item: EnrollmentItem | null): item is Order {
  return item !== null && item.status !== 'cart'
}

function dropOrders(isGone: (order: EnrollmentItem) => boolean, owner: string): boolean {
  const stored = readEnrollmentItemsRaw(owner)
  const left = stored.filter(line => !readOrders([line]).some(isGone))
  if (left.length < stored.length) saveEnrollmentItems(left, owner, { skipSync: true })
  return left.length < stored.length
}

/** When staff last cleared all orders, as far as this phone has heard (ms). */
function readOrdersClearedAt(): number {
  return atLeastZero(storage.get(CLEARED_AT_KEY))
}

/** True when orders were dropped. */
export function purgeOrdersClearedBefore(clearedAt: unknown, owner = getUserOwnerKey()): boolean {
  if (!atLeastZero(clearedAt)) return false
  const cut = Math.max(atLeastZero(clearedAt), readOrdersClearedAt())
  storage.set(CLEARED_AT_KEY, cut)
  return dropOrders(order => enrollmentItemTouchedAt(order) < cut, owner)
}

/** What a server doesn't keep of an order stays as this phone has it. */
function withLocalFields(line: unknown, orders: ReadonlyMap<string, EnrollmentItem>): LooseRecord {
  const answered = toRecord(line)
  const { classTerm, feesText, priceText, replacedIds } = orders.get(toText(answered.id)) ?? {}
  return { classTerm, replacedIds, ...(priceText === answered.priceText && { feesText }), ...answered }
}

/** The server's word counts, except that no order goes back to pending. True when the list was written. */
export function mergeServerEnrollmentOrders(serverItems: readonly unknown[], owner = getUserOwnerKey()): boolean {
  const stored = readEnrollmentItemsRaw(owner)
  const before = readOrders(stored)
  const byId = new Map<string, EnrollmentItem>()
  for (const order of before) {
    const twin = byId.get(order.id)
    if (!twin || enrollmentItemTouchedAt(twin) <= enrollmentItemTouchedAt(order)) byId.set(order.id, order)
  }

  const isStepBack = ({ id, status }: EnrollmentItem) =>
    status === 'pending' && (byId.get(id)?.status ?? 'pending') !== 'pending'
  // A server may not know that one order has taken the place of another.
  const replaced = new Set(before.flatMap(({ replacedIds = [] }) => replacedIds))
  const isReplaced = ({ id, status }: EnrollmentItem) => status === 'pending' && replaced.has(id)
  const lines = serverItems.map(line => withLocalFields(line, byId))
  const news = readOrders(lines).filter(order => !isStepBack(order) && !isReplaced(order) && !isOrderExpired(order))
  for (const order of news) byId.set(order.id, order)

  const orders = [...byId.values()].sort((a, b) => enrollmentItemTouchedAt(b) - enrollmentItemTouchedAt(a))
  const isAsStored = orders.length === before.length && orders.every((order, index) => order === before[index])
  if (news.length === 0 && isAsStored) return false
  const others = stored.filter(line => {
    const item = normalizeEnrollmentItem(line)
    return !isOrder(item) && !(item && isOrderedAgain(item, orders))
  })
  return saveEnrollmentItems([...others, ...orders], owner, { skipSync: true })
}

/** A line that has come back to the wish list was paid late, or ordered once more on another phone. */
function isOrderedAgain(line: EnrollmentItem, orders: readonly EnrollmentItem[]): boolean {
  const former = line.formerOrderId
  const isSame = (order: EnrollmentItem) => order.id === former || order.formerOrderId === former
  return former !== undefined && orders.some(order => isSame(order) && choiceKeyOf(order) === choiceKeyOf(line))
}

/** Never rejects. `seen`: the orders as the family was asked about them, by default as they are stored. */
export async function payEnrollmentOrders(
  ids: readonly string[],
  owner = getUserOwnerKey(),
  seen?: readonly Pick<EnrollmentItem, 'id' | 'priceText'>[],
): Promise<Outcome<{ count: number }>> {
  const refuse = (message: unknown) => ({ ok: false, message: toText(message) || t('enrollList.payFailed') }) as const
  const chosen = readOrders(readEnrollmentItemsRaw(owner)).filter(
    ({ id, status }) => status === 'pending' && ids.includes(id),
  )
  if (chosen.length === 0) return refuse(t('cart.selectToPay'))
  const clientIds = [...new Set(chosen.map(({ id }) => id))]
  // A sync may bring others at any moment.
  const prices = Object.fromEntries((seen ?? chosen).map(({ id, priceText }) => [id, priceText]))

  // The server must know every order first.
  const synced = await sync.runFresh(owner)
  if (!isSignedInAs(owner)) return refuse('')
  const refused = toList(synced?.refused).find(({ id }) => clientIds.includes(id))
  if (refused) return refuse(refusalText(refused))
  const answer = await send(payOrders, { clientIds, prices, now: Date.now() }).catch((error): OrderPayAnswer => ({
    ok: false,
    message: toText(toRecord(error).message),
  }))
  if (answer.ok !== true) {
    if (Array.isArray(answer.items)) mergeServerEnrollmentOrders(answer.items, owner)
    if (answer.code === 'PRICE_CHANGED') return { ...refuse(answer.message), priceChanged: true }
    // It may have been paid all the same, with only the answer lost.
    await sync.runFresh(owner)
    const paid = readOrders(readEnrollmentItemsRaw(owner)).filter(({ status }) => status === 'paid')
    const isPaid = clientIds.every(id => paid.some(order => order.id === id))
    return isPaid ? { ok: true, count: clientIds.length } : refuse(answer.message)
  }

  const markedPaid = () => chosen.map(order => ({ ...order, status: 'paid', updatedAt: Date.now() }))
  if (isSignedInAs(owner)) mergeServerEnrollmentOrders(Array.isArray(answer.items) ? answer.items : markedPaid(), owner)
  return { ok: true, count: toNumber(answer.paidCount) ?? clientIds.length }
}
