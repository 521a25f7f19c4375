/** A line of a phone's list, as a sync brings it, and the phone's clock, which may be days off. */
import type { Sent } from '@/base/calls'
import type { LooseRecord } from '@/base/fields'
import type { SentOrder } from '@/model/enrollment/calls'
import { MAX_REPLACED_ORDERS, ORDER_PAY_WINDOW_MS } from '@/model/enrollment/order-limits'
import { readMoney } from '@/model/money'
import { list, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { jsonBytes } from '../core/storage-bounds'
import type { OfferedFields } from './offers'
import type { Order } from './records'

const MAX_LINE_BYTES = 16_000

export const lineId = text({ min: 1, max: 120 })

const lineInput = {
  id: lineId,
  status: oneOf(['pending', 'paid', 'refund']),
  type: oneOf(['institution', 'hub']),
  productId: text({ min: 1, max: 60 }),
  category: optional(text({ max: 40 })),
  sub: optional(text({ max: 60 })),
  title: text({ min: 1, max: 1000 }),
  subtitle: optional(text({ max: 2000 })),
  priceText: optional(text()),
  classKey: optional(text()),
  classLabel: optional(text()),
  tuitionPeriod: optional(text()),
  classTerm: optional(text()),
  addedAt: optional(wholeNumber()),
  updatedAt: optional(wholeNumber()),
  submittedAt: optional(wholeNumber()),
  expiresAt: optional(wholeNumber()),
  replacedIds: optional(list(lineId, { max: MAX_REPLACED_ORDERS })),
}

const TIMES = ['addedAt', 'updatedAt', 'submittedAt', 'expiresAt'] satisfies (keyof SentOrder)[]
const CLOCK_STEP_MS = 300_000

export type PhoneClock = Sent<{ now?: number }>

/**
 * By how much the phone's clock is slow (ms), and 0 for a phone that doesn't tell its time. It counts in steps, so that the
 * time which a request takes moves nothing.
 */
export function readClockLag(body: PhoneClock): number {
  const { now } = readInput(body, { now: optional(wholeNumber()) })
  return now === null ? 0 : Math.round((Date.now() - now) / CLOCK_STEP_MS) * CLOCK_STEP_MS
}

export function shiftTimes(line: LooseRecord, ms: number): LooseRecord {
  const times = TIMES.flatMap(name => (ms && Number(line[name]) > 0 ? [[name, Number(line[name]) + ms]] : []))
  return { ...line, ...Object.fromEntries(times) }
}

export type SentLine = ReturnType<typeof readSentLine>

/** Throws for a malformed line. */
export function readSentLine(sent: LooseRecord) {
  const fields = readInput(sent as LooseRecord & Sent<SentOrder>, lineInput)
  const now = Date.now()
  return {
    ...fields,
    touchedAt: Math.max(fields.addedAt ?? 0, fields.updatedAt ?? 0) || now,
    // A clock that runs ahead gives nobody more time.
    expiresAt: Math.min(fields.expiresAt || Infinity, now + ORDER_PAY_WINDOW_MS),
    // The rest is the product's card. One that is too large is left out: it must not cost a family its order.
    kept: jsonBytes(sent) <= MAX_LINE_BYTES ? sent : fields,
  }
}

/** `offered`: what the product itself says, its price above all. It takes the place of what the phone has sent. */
export function newOrder(uid: number, line: SentLine, offered: OfferedFields): Order {
  const { id, type, productId, kept, expiresAt, touchedAt } = line
  const { title, category, subtitle, priceText } = offered
  return {
    uid,
    clientId: id,
    status: 'pending',
    type,
    productId,
    category,
    title,
    subtitle,
    priceText,
    sum: readMoney(priceText),
    line: { ...kept, ...offered },
    expiresAt,
    updatedAt: Math.min(touchedAt, Date.now()),
    paidAt: null,
    isPaymentConfirmed: false,
  }
}
