/** A line of the wish list, and the order that it becomes: a school with a class and a period, or a service. */
import { firstPresent, firstText, isRecord, toList, toNumber, toRecord, toText } from '@/base/fields'
import { serviceFeesText, servicePriceText } from '@/model/enrollment/offers'
import type { ContentType } from '@/model/favorites/calls'
import type { HubItem } from '@/model/hub/hub-items'
import { getHubSubMeta, HUB_SUB_MODULES, type HubModule } from '@/model/hub/hub-tables'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readMoney, type Money } from '@/model/money'
import {
  contentRecordKey,
  hubItemToContentRecord,
  institutionToContentRecord,
  normalizeContentRecord,
  readKeptCardFields,
  type ContentId,
  type ContentRecord,
  type KeptCardFields,
} from '../favorites/content-record'

export const ENROLLMENT_STATUS = { CART: 'cart', PENDING: 'pending', PAID: 'paid', REFUND: 'refund' } as const
export type EnrollmentStatus = (typeof ENROLLMENT_STATUS)[keyof typeof ENROLLMENT_STATUS]

/** Stored and sent, so the names of its fields are fixed. Of a school, the class size is that of the chosen class. */
export interface EnrollmentItem extends KeptCardFields {
  /** The server keeps orders under it. */
  id: string
  type: ContentType
  productId: ContentId
  category: string
  /** "institution" for schools, the kind of a service. */
  sub: string
  title: string
  subtitle: string
  /** What is to pay: "RM:2950", or what a service says of its price. */
  priceText: string
  /** The same as a sum; null for a price in words. It is read from the text, and neither stored nor sent. */
  price: Money | null
  status: EnrollmentStatus
  /** What was chosen of a school, "" until then. */
  classKey: string
  classLabel: string
  tuitionPeriod: string
  /** The month or camp with which the class begins, as `classTermName` reads it. */
  classTerm: string
  /** What of the price of a school are fees: "RM 240". Those of a service come on top of its price. */
  feesText: string
  /** Milliseconds. */
  addedAt: number
  updatedAt: number
  submittedAt: number | null
  /** Until then an order can be paid. */
  expiresAt: number | null
  /** The unpaid orders whose place this one has taken. The server ends them. */
  replacedIds?: string[]
  /** The unpaid order that this line has been. An order made of it carries it on, so that other phones drop their copies. */
  formerOrderId?: string
}

/** Its price goes by the text. */
export type EnrollmentChanges = Partial<Omit<EnrollmentItem, 'price'>>

/** Any part of a line, with the product that it is about. */
export type EnrollmentDraft = EnrollmentChanges & Pick<EnrollmentItem, 'type' | 'productId'>

/** How a product stands in lists of records and in comparisons. */
export interface RecordCardItem extends ContentRecord {
  sub_category: string
  priceText: string
  classKey: string
  classLabel: string
  tuitionPeriod: string
}

export function enrollmentProductKey(type: string, productId: unknown): string {
  return contentRecordKey(type, productId)
}

export function enrollmentItemRecordKey({ type, productId }: Pick<EnrollmentItem, 'type' | 'productId'>): string {
  return contentRecordKey(type, productId)
}

/** The section of a kind; schools and what is unknown belong to English. */
export function enrollmentCategoryForSub(sub: unknown): HubModule {
  return HUB_SUB_MODULES[toText(sub)]?.module ?? 'english'
}

/** Null for what names no product. */
export function normalizeEnrollmentItem(input: unknown): EnrollmentItem | null {
  const record = toRecord(input)
  const productId = firstPresent(record, 'productId', 'id') as ContentId
  if (!toText(productId)) return null
  const now = Date.now()
  const type = record.type === 'hub' ? 'hub' : 'institution'
  const addedAt = toNumber(record.addedAt) ?? now
  const replacedIds = toList(record.replacedIds).map(toText).filter(Boolean)
  const formerOrderId = toText(record.formerOrderId)
  const priceText = firstText(record, 'priceText', 'price_text')
  return {
    ...readKeptCardFields(record),
    id: toText(record.id) || `${enrollmentProductKey(type, productId)}:${addedAt}`,
    type,
    productId,
    category: toText(record.category) || 'english',
    sub: toText(record.sub),
    title: toText(record.title) || '报名项目',
    subtitle: toText(record.subtitle),
    priceText,
    price: readMoney(priceText),
    status: Object.values(ENROLLMENT_STATUS).find(status => status === record.status) ?? ENROLLMENT_STATUS.CART,
    classKey: toText(record.classKey),
    classLabel: toText(record.classLabel),
    tuitionPeriod: toText(record.tuitionPeriod),
    classTerm: toText(record.classTerm),
    feesText: toText(record.feesText),
    addedAt,
    updatedAt: toNumber(record.updatedAt) ?? now,
    submittedAt: toNumber(record.submittedAt) || null,
    expiresAt: toNumber(record.expiresAt) || null,
    ...(replacedIds.length > 0 && { replacedIds }),
    ...(formerOrderId && { formerOrderId }),
  }
}

/** As it is stored and sent. */
export const withoutPrice = <Line>(line: Line) =>
  (isRecord(line) && 'price' in line ? { ...line, price: undefined } : line) as Omit<Line, 'price'>

export function withChanges(item: EnrollmentItem, changes: EnrollmentChanges | null): EnrollmentItem {
  const changed = { ...item, ...changes }
  return { ...changed, price: readMoney(changed.priceText) }
}

export function enrollmentItemTouchedAt({ addedAt, updatedAt }: EnrollmentItem): number {
  return Math.max(addedAt, updatedAt)
}

/** Its time to pay is over. */
export function isOrderExpired(item: EnrollmentItem | null): boolean {
  return item?.status === 'pending' && item.expiresAt !== null && item.expiresAt <= Date.now()
}

/** `overrides`: the chosen class and period, with what they cost. */
export function institutionToEnrollmentItem(
  institution: InstitutionRecord | null | undefined,
  overrides: EnrollmentChanges = {},
): EnrollmentItem | null {
  const record = institutionToContentRecord(institution)
  return (
    record && normalizeEnrollmentItem({ ...record, id: '', productId: record.id, category: 'english', ...overrides })
  )
}

export function hubItemToEnrollmentItem(item: HubItem): EnrollmentDraft | null {
  const record = hubItemToContentRecord(item)
  if (!record) return null
  const { id, sub, name, subtitle, cover } = record
  const region = toText(item.region)
  return {
    type: 'hub',
    productId: id,
    category: enrollmentCategoryForSub(sub),
    sub,
    title: toText(item.title) || getHubSubMeta(sub).label,
    name,
    subtitle,
    cover,
    coverRef: cover,
    priceText: servicePriceText(item),
    feesText: serviceFeesText(item),
    region,
    regionDisplay: region,
  }
}

export function enrollmentItemToCompareRecord(item: EnrollmentItem): RecordCardItem | null {
  const { productId, category, sub, priceLine, priceText, classKey, classLabel, tuitionPeriod } = item
  const record = normalizeContentRecord({ ...item, id: productId, module: category })
  return (
    record && {
      ...record,
      sub_category: sub,
      priceLine: priceLine || priceText,
      priceText: priceText || priceLine,
      classKey,
      classLabel,
      tuitionPeriod,
    }
  )
}

export function enrollmentItemsToCompareRecords(items: readonly EnrollmentItem[]): RecordCardItem[] {
  return items.map(enrollmentItemToCompareRecord).filter(record => record !== null)
}
