/*
 * Gives the demo parent a history of six orders in different states. `school` and `stay` describe
 * a product from the demo catalogue, and `demoOrder` sends that description through `readSentLine`
 * and `newOrder` before it sets the payment fields. The three are exported, so other code can
 * build the same products and orders without running `fill`.
 */
import type { LooseRecord } from '@/base/fields'
import { filterPricedPeriodRows, normalizeTuitionByClass, pickClassTuitionView } from '@/model/classes/class-prices'
import { buildEnrollmentSelection, classLineLabel } from '@/model/classes/class-selection'
import { resolveEnrollmentClasses } from '@/model/classes/class-choice'
import type { OrderStatus } from '@/model/enrollment/order-answers'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import { HUB_SUB_MODULES } from '@/model/hub/hub-tables'
import { readInstitution } from '@/model/institution/read-institution'
import { DAY_MS, HOUR_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import type { OfferedFields } from '../enrollment/offers'
import { Orders, type Order } from '../enrollment/records'
import { newOrder, readSentLine } from '../enrollment/sent-line'
import { demoAccounts } from './accounts'
import { englishAndStay } from './hub/english-and-stay'
import { kualaLumpur } from './schools/kuala-lumpur'
import { scene } from './schools/pictures'

/** The first class of a school, for the second of its periods. */
export function school(productId: number): LooseRecord {
  const institution = readInstitution(kualaLumpur[productId])
  const [chosen] = resolveEnrollmentClasses(institution)
  // `chosen!` assumes that the school has at least one class to enrol in; with none, reading its
  // key throws.
  const { periodRows } = pickClassTuitionView(normalizeTuitionByClass(institution, 'zh-Hans'), chosen!.key)
  // Rows without a price go first, so the period used below is the second priced one, or the first
  // if there is only one.
  const periods = filterPricedPeriodRows(periodRows)
  const { coverRef, rawImg } = resolveInstitutionCover(readInstitution(institution))
  // Later spreads win where field names meet, so the fields of the selection go over the title and
  // cover above it. `classNames` holds Chinese first, then English.
  return {
    ...{ type: 'institution', productId, category: 'english', sub: 'institution' },
    ...{ title: institution.nameZh, nameZh: institution.nameZh, name: institution.name, cover: coverRef ?? rawImg },
    ...buildEnrollmentSelection(institution, chosen, periods[1] ?? periods[0], 'zh-Hans'),
    classNames: [classLineLabel(chosen!, 'zh-Hans'), classLineLabel(chosen!, 'en')],
  }
}

export function stay(sub: 'share-room' | 'whole-rent', productId: number): LooseRecord {
  // An id that is not in the catalogue for this `sub` fails right here, as there is nothing to
  // destructure.
  const { title, subtitle, region, price, pictures } = englishAndStay[sub]![productId]!
  return {
    ...{ type: 'hub', productId, category: HUB_SUB_MODULES[sub]!.module, sub },
    ...{ title: title[0], name: title[1], subtitle: subtitle ?? region, region },
    ...{ priceText: price, cover: scene(pictures[0]!) },
  }
}

export function demoOrder(uid: number, product: LooseRecord, status: OrderStatus, ageMs: number): Order {
  const at = Date.now() - ageMs
  // The id says 'pending' whatever the status, as in 'institution:101:pending:' followed by the
  // time. `id` and `status` come last in the spread below, so the product cannot override them.
  const id = `${product.type}:${product.productId}:pending:${at}`
  const times = { addedAt: at, updatedAt: at, submittedAt: at, expiresAt: at + DAY_MS }
  const placed = newOrder(uid, readSentLine({ ...product, ...times, id, status }), product as unknown as OfferedFields)
  // A refunded order counts as paid too, so it keeps its `paidAt`; only a pending one has null
  // there.
  const isPaid = status !== 'pending'
  return { ...placed, status, paidAt: isPaid ? at : null, isPaymentConfirmed: isPaid }
}

const fill: DemoContent = ({ db }) => {
  function order(product: LooseRecord, status: OrderStatus, ageMs: number): void {
    db.collection(Orders).insert(demoOrder(demoAccounts.parent.id, product, status, ageMs))
  }

  order(school(103), 'refund', 70 * DAY_MS)
  order(school(101), 'paid', 45 * DAY_MS)
  order(stay('share-room', 511), 'paid', 44 * DAY_MS)
  order(school(104), 'paid', 12 * DAY_MS)
  // The two pending orders are an hour and half an hour old. With a day until `expiresAt`, they
  // have 23 and 23.5 hours left when the demo is filled; the older orders are past theirs.
  order(stay('whole-rent', 523), 'pending', HOUR_MS)
  order(school(105), 'pending', HOUR_MS / 2)
}

export default fill
