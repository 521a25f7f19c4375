/** Asks what lines of the wish list cost now. Their prices are those of the day on which they were chosen. */
import { malaysiaToday } from '@/base/dates'
import { isRecord } from '@/base/fields'
import { getAppLocale, localText } from '@/locale/lookup'
import { resolveEnrollmentClasses } from '@/model/classes/class-choice'
import { classLineLabel } from '@/model/classes/class-selection'
import { isTermOver } from '@/model/classes/class-terms'
import { classOffer, NO_LONGER_ONLINE, serviceOffer } from '@/model/enrollment/offers'
import { fetchPublicHubItem } from '../hub/hub-calls'
import { fetchPublicInstitution } from '../institutions/institution-calls'
import type { EnrollmentChanges, EnrollmentItem } from './enrollment-item'

type Chosen = Pick<
  EnrollmentItem,
  'type' | 'productId' | 'classKey' | 'tuitionPeriod' | 'classTerm' | 'priceText' | 'feesText'
>

/** `current` has the fields of the line that differ now. */
export type LineOffer = { current: EnrollmentChanges | null } & (
  | { ok: true }
  | {
      ok: false
      reason: string
      /** The school has other classes or periods to choose from. */
      hasOthers: boolean
    }
)

const refuse = (reason: Parameters<typeof localText>[0], hasOthers = false) =>
  ({ ok: false, reason: localText(reason), hasOthers, current: null }) as const

const UNKNOWN = { ok: true, current: null } as const

/** Without an answer a line stays as it is: the server looks once more before it takes an order or money. */
export async function currentOfferOf(line: Chosen): Promise<LineOffer> {
  try {
    return await (line.type === 'institution' ? schoolOfferOf(line) : serviceOfferOf(line))
  } catch (error) {
    const isGone = isRecord(error) && error.statusCode === 404
    return isGone ? refuse(NO_LONGER_ONLINE) : UNKNOWN
  }
}

async function schoolOfferOf(line: Chosen): Promise<LineOffer> {
  const { institution } = await fetchPublicInstitution(line.productId, { scope: 'core', cacheBust: true })
  if (!institution) return UNKNOWN
  const offer = classOffer(institution, line, getAppLocale())
  if (offer.ok && isTermOver(line.classTerm, malaysiaToday())) {
    return refuse(['所选开课时间已过，请重新选择', 'The chosen start is over. Please choose again'], true)
  }
  if (offer.ok) {
    // Lines of earlier versions don't say what of their price are fees.
    const { priceText, feesText } = offer.selection
    const isAsListed = priceText === line.priceText && feesText === line.feesText
    return { ok: true, current: isAsListed ? null : offer.selection }
  }
  const classes = resolveEnrollmentClasses(institution)
  const sample = classes.find(({ key, isDemo }) => isDemo && key === line.classKey)
  return {
    ...refuse(
      offer.reason,
      classes.some(({ isDemo }) => !isDemo),
    ),
    // Lines of earlier versions don't say that their class is only a sample.
    current: sample ? { classLabel: classLineLabel(sample, getAppLocale()) } : null,
  }
}

async function serviceOfferOf(line: Chosen): Promise<LineOffer> {
  const item = await fetchPublicHubItem(line.productId)
  if (!item) return UNKNOWN
  const offer = serviceOffer(item)
  if (!offer.ok) return refuse(offer.reason)
  const { priceText, feesText } = offer
  const isAsListed = priceText === line.priceText && feesText === line.feesText
  return { ok: true, current: isAsListed ? null : { priceText, feesText } }
}
