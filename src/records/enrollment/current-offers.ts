/** Asks what lines of the wish list cost now. Their prices are those of the day on which they were chosen. */
import { isRecord } from '@/base/fields'
import { getAppLocale, localText } from '@/locale/lookup'
import { classOffer, NO_LONGER_ONLINE, serviceOffer } from '@/model/enrollment/offers'
import { fetchPublicHubItem } from '../hub/hub-calls'
import { fetchPublicInstitution } from '../institutions/institution-calls'
import type { EnrollmentItem } from './enrollment-item'

type Chosen = Pick<EnrollmentItem, 'type' | 'productId' | 'classKey' | 'tuitionPeriod' | 'priceText'>

/** `current` has the fields of the line that differ now. A line that can't be had says why. */
export type LineOffer = { ok: true; current: Partial<EnrollmentItem> | null } | { ok: false; reason: string }

/** Without an answer a line stays as it is: the server looks once more before it takes an order or money. */
export async function currentOfferOf(line: Chosen): Promise<LineOffer> {
  try {
    const offer = await (line.type === 'institution' ? schoolOfferOf(line) : serviceOfferOf(line))
    if (!offer.ok) return { ok: false, reason: localText(offer.reason) }
    return { ok: true, current: offer.fields.priceText === line.priceText ? null : offer.fields }
  } catch (error) {
    const isGone = isRecord(error) && error.statusCode === 404
    return isGone ? { ok: false, reason: localText(NO_LONGER_ONLINE) } : { ok: true, current: null }
  }
}

async function schoolOfferOf(line: Chosen) {
  const { institution } = await fetchPublicInstitution(line.productId, { scope: 'core', cacheBust: true })
  const offer = classOffer(institution ?? {}, line, getAppLocale())
  return offer.ok ? ({ ok: true, fields: offer.selection } as const) : offer
}

async function serviceOfferOf(line: Chosen) {
  const item = await fetchPublicHubItem(line.productId)
  const offer = item ? serviceOffer(item) : ({ ok: false, reason: NO_LONGER_ONLINE } as const)
  return offer.ok ? ({ ok: true, fields: { priceText: offer.priceText } } as const) : offer
}
