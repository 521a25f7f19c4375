/**
 * The wish list of each account on this phone, and the orders made from it. Every change is announced by
 * `enrollment_list_changed`. Without an owner, the list is that of the signed-in person.
 */
import { appEventBus } from '@/base/event-bus'
import { isRecord, toList, toRecord, toText } from '@/base/fields'
import { t, type MessageKey } from '@/locale/lookup'
import { MAX_REPLACED_ORDERS, ORDER_PAY_WINDOW_MS } from '@/model/enrollment/order-limits'
import type { ContentType } from '@/model/favorites/calls'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import {
  ENROLLMENT_STATUS,
  enrollmentItemRecordKey,
  enrollmentProductKey,
  isOrderExpired,
  normalizeEnrollmentItem,
  withoutPrice,
  type EnrollmentChanges,
  type EnrollmentDraft,
  type EnrollmentItem,
  type EnrollmentStatus,
} from './enrollment-item'
import { ensureEnrollmentOrderEnabled } from './order-switch'

/** `message` is for the person. */
export interface Refusal {
  ok: false
  message: string
  /** The product is on the wish list already. */
  duplicate?: true
  /** Nothing was paid, since the orders cost something else now. They have their new prices. */
  priceChanged?: true
}

export type Outcome<Result = object> = ({ ok: true } & Result) | Refusal

const { CART, PENDING } = ENROLLMENT_STATUS

/** For the order sync to watch. Changes go through `saveEnrollmentItems`. */
export const enrollmentStore = ownerStore('enrollment_list_v2_', toList)
const refuse = (key: MessageKey): Refusal => ({ ok: false, message: t(key) })

let scheduleOrderSync: (owner: string) => void = () => {}

/** The order sync hands in what is to run after each change. */
export function setEnrollmentOrderSync(schedule: (owner: string) => void): void {
  scheduleOrderSync = schedule
}

/** As stored, lines that can't be read included. */
export function readEnrollmentItemsRaw(owner = getUserOwnerKey()): readonly unknown[] {
  return enrollmentStore.read(owner)
}

/**
 * Without the orders whose time to pay is over. The next sync puts them back on the wish list, for only the server knows
 * whether one was paid by a transfer or on another phone.
 */
export function loadEnrollmentItems(owner = getUserOwnerKey()): EnrollmentItem[] {
  const items = readEnrollmentItemsRaw(owner).map(normalizeEnrollmentItem)
  if (items.some(isOrderExpired)) scheduleOrderSync(owner)
  return items.filter(item => item !== null && !isOrderExpired(item)) as EnrollmentItem[]
}

/** Unpaid orders that have ended stand on the wish list again, unless the same choice was put there meanwhile. */
export function returnToWishList(orderIds: readonly string[], owner = getUserOwnerKey()): boolean {
  const now = Date.now()
  const stored = readEnrollmentItemsRaw(owner)
  const items = stored.map(normalizeEnrollmentItem)
  const isWished = (order: EnrollmentItem) =>
    items.some(item => item?.status === CART && !item.formerOrderId && choiceKeyOf(item) === choiceKeyOf(order))
  const lines = stored.flatMap((line, index) => {
    const item = items[index]
    if (item?.status !== PENDING || !orderIds.includes(item.id)) return [line]
    if (isWished(item)) return []
    const id = `${enrollmentItemRecordKey(item)}:cart:${now + index}`
    const ended = { submittedAt: null, expiresAt: null, replacedIds: undefined, formerOrderId: item.id }
    return [{ ...item, ...ended, id, status: CART, updatedAt: now }]
  })
  return saveEnrollmentItems(lines, owner)
}

/** A school may be wanted for two children, each in a class of their own. */
export const choiceKeyOf = (item: EnrollmentItem) => `${enrollmentItemRecordKey(item)} ${item.classKey}`

/** Tells whether the list could be kept. */
export function saveEnrollmentItems(
  items: readonly unknown[],
  owner = getUserOwnerKey(),
  { skipSync = false, emit = true }: { skipSync?: boolean; emit?: boolean } = {},
): boolean {
  if (!enrollmentStore.write(items.map(withoutPrice), owner)) return false
  if (emit) appEventBus.emit('enrollment_list_changed')
  if (!skipSync) scheduleOrderSync(owner)
  return true
}

/** `total` counts every line, the wish list included. */
export function countEnrollmentByStatus(owner = getUserOwnerKey()): Record<EnrollmentStatus | 'total', number> {
  const items = loadEnrollmentItems(owner)
  const count = (status: EnrollmentStatus) => items.filter(item => item.status === status).length
  return {
    cart: count('cart'),
    pending: count('pending'),
    paid: count('paid'),
    refund: count('refund'),
    total: items.length,
  }
}

export function findCartItemForProduct(
  type: ContentType,
  productId: unknown,
  owner = getUserOwnerKey(),
): EnrollmentItem | null {
  const key = enrollmentProductKey(type, productId)
  const isSame = (item: EnrollmentItem) => item.status === CART && enrollmentItemRecordKey(item) === key
  return loadEnrollmentItems(owner).find(isSame) ?? null
}

export function isProductInEnrollmentCart(type: ContentType, productId: unknown, owner = getUserOwnerKey()): boolean {
  return findCartItemForProduct(type, productId, owner) !== null
}

/** The line for the same service, or the same class of a school. */
export function findListedChoice(draft: EnrollmentDraft, owner = getUserOwnerKey()): EnrollmentItem | null {
  return findSameChoice(draft, CART, owner)
}

function findSameChoice(draft: EnrollmentDraft, status: EnrollmentStatus, owner: string): EnrollmentItem | null {
  const wanted = normalizeEnrollmentItem(draft)
  const isSame = (item: EnrollmentItem) => item.status === status && choiceKeyOf(item) === choiceKeyOf(wanted!)
  return (wanted && loadEnrollmentItems(owner).find(isSame)) ?? null
}

/** A service stands on the wish list once, a school once for each class, beside any number of orders. */
export function addToEnrollmentCart(
  draft: EnrollmentDraft | null | undefined,
  owner = getUserOwnerKey(),
): Outcome<{ item: EnrollmentItem }> {
  const now = Date.now()
  const item = normalizeEnrollmentItem({ ...draft, id: undefined, status: CART, addedAt: now, updatedAt: now })
  if (!item) return refuse('cart.invalidItem')
  const key = enrollmentItemRecordKey(item)
  if (findListedChoice(item, owner)) return { ...refuse('cart.alreadyInCart'), duplicate: true }
  item.id = `${key}:cart:${now}`
  return saved([item, ...readEnrollmentItemsRaw(owner)], owner, { item })
}

/** Neither the id nor the status changes. */
export function updateEnrollmentItem(id: string, patch: EnrollmentChanges, owner = getUserOwnerKey()): Outcome {
  if (!id) return refuse('cart.invalidItem')
  const stored = readEnrollmentItemsRaw(owner)
  if (!stored.some(line => idOf(line) === id)) return refuse('cart.itemNotFound')
  const update = (line: unknown) => {
    const { status } = toRecord(line)
    return normalizeEnrollmentItem({ ...toRecord(line), ...patch, id, status, updatedAt: Date.now() }) ?? line
  }
  const lines = stored.map(line => (idOf(line) === id ? update(line) : line))
  return saved(lines, owner, {})
}

export function deleteEnrollmentItems(ids: readonly string[], owner = getUserOwnerKey()): Outcome<{ count: number }> {
  const chosen = new Set(ids)
  if (chosen.size === 0) return refuse('cart.selectToDelete')
  const left = readEnrollmentItemsRaw(owner).filter(line => !chosen.has(idOf(line)))
  return saved(left, owner, { count: chosen.size })
}

/** Makes orders of lines of the wish list. */
export async function submitCartItems(
  ids: readonly string[],
  owner = getUserOwnerKey(),
): Promise<Outcome<{ ids: string[]; count: number; expiresAt: number }>> {
  const closed = await ensureEnrollmentOrderEnabled()
  if (closed) return closed
  const chosen = new Set(ids)
  if (chosen.size === 0) return refuse('cart.selectItemsToSubmit')
  const now = Date.now()
  const orderIds: string[] = []
  const lines = readEnrollmentItemsRaw(owner).map(line => {
    const item = normalizeEnrollmentItem(line)
    if (item?.status !== CART || !chosen.has(item.id)) return line
    const order = toOrder(item, now + orderIds.length)
    orderIds.push(order.id)
    return order
  })
  const expiresAt = now + ORDER_PAY_WINDOW_MS
  const count = orderIds.length
  return count ? saved(lines, owner, { ids: orderIds, count, expiresAt }) : refuse('cart.nothingToSubmit')
}

/** The unpaid order for the same service, or the same class of a school. */
export function findUnpaidOrder(draft: EnrollmentDraft, owner = getUserOwnerKey()): EnrollmentItem | null {
  return findSameChoice(draft, PENDING, owner)
}

/**
 * "Enroll now": an order that takes the place of the same choice on the wish list. An unpaid order for it stays, for it may
 * be for another child, unless this one is to replace it.
 */
export async function submitDirectOrder(
  draft: EnrollmentDraft | null,
  owner = getUserOwnerKey(),
  { replaces = false } = {},
): Promise<Outcome<{ id: string }>> {
  const closed = await ensureEnrollmentOrderEnabled()
  if (closed) return closed
  const now = Date.now()
  const item = normalizeEnrollmentItem({ ...draft, id: undefined, addedAt: now })
  if (!item) return refuse('cart.invalidItem')
  const replacedIds: string[] = []
  const wish = findListedChoice(item, owner)
  const rest = readEnrollmentItemsRaw(owner).filter(line => {
    const other = normalizeEnrollmentItem(line)
    if (!other || choiceKeyOf(other) !== choiceKeyOf(item)) return true
    if (other.status !== PENDING || !replaces) return other.id !== wish?.id
    // The replaced one may never have reached the server, so its own list is handed on.
    replacedIds.push(other.id, ...(other.replacedIds ?? []))
    return false
  })
  const order = {
    ...toOrder(item, now),
    replacedIds: replacedIds.slice(0, MAX_REPLACED_ORDERS),
    formerOrderId: wish?.formerOrderId,
  }
  return saved([order, ...rest], owner, { id: order.id })
}

function toOrder(item: EnrollmentItem, now: number): EnrollmentItem {
  const id = `${enrollmentItemRecordKey(item)}:pending:${now}`
  return { ...item, id, status: PENDING, submittedAt: now, expiresAt: now + ORDER_PAY_WINDOW_MS, updatedAt: now }
}

function saved<Result extends object>(lines: readonly unknown[], owner: string, result: Result): Outcome<Result> {
  return saveEnrollmentItems(lines, owner) ? { ok: true, ...result } : refuse('mine.saveFailed')
}

const idOf = (line: unknown) => (isRecord(line) ? toText(line.id) : '')
