/** The two classes that the home card of an institution shows with their prices. */
import type { AppLocale } from '@/locale/lookup'
import { discountTagLabel, type DiscountTag } from '../tuition/discount-tags'
import { formatDiscountDateRange, resolveActiveTuitionDiscount } from '../tuition/discounts'
import { classPeriodReader, writeTuitionPeriods, type ClassPriceFields, type ClassTuitionPeriod } from './class-prices'
import { formatClassSizeText, formatShowcaseClassSize } from './class-size'
import { classEnrollmentLabel } from './class-list'

export interface ShowcaseClass {
  key: string
  name: string
  /** "4–8人", and the same for a narrow column */
  sizeText: string
  sizeDisplay: string
  /** "1周 RM 800  4周 RM 3000" */
  tuitionText: string
  tuitionPeriods: ClassTuitionPeriod[]
  /** Season and dates of the discount on these prices, else "". */
  discountTag: string
  discountValidRange: string
}

/** The fields of an institution that its showcase classes are read from. */
interface ShowcaseFields extends ClassPriceFields {
  homeShowcaseClassKeys?: readonly string[]
  tuitionDiscountTagLibrary?: readonly DiscountTag[]
}

type KeyList = ReadonlySet<string> | readonly string[]

export const MAX_SHOWCASE_CLASSES = 2

/** The first two of these keys that are allowed; without a list of allowed ones, all are. */
export function pickShowcaseClassKeys(keys: readonly string[], allowed: KeyList | null = null): string[] {
  const known = new Set(allowed)
  const chosen = keys.filter(key => !known.size || known.has(key))
  return [...new Set(chosen)].slice(0, MAX_SHOWCASE_CLASSES)
}

/** The chosen classes, else the first two that there are. */
export function resolveShowcaseClassKeys(keys: readonly string[] | undefined, allowed: KeyList): string[] {
  const chosen = pickShowcaseClassKeys(keys ?? [], allowed)
  return chosen.length ? chosen : pickShowcaseClassKeys([...allowed])
}

export function buildHomeShowcaseClasses(
  institution: ShowcaseFields,
  locale: AppLocale,
  now: Date | number = new Date(),
): ShowcaseClass[] {
  const { classDefs = [], classes = {} } = institution.enrollmentConfig ?? {}
  const keys = resolveShowcaseClassKeys(
    institution.homeShowcaseClassKeys,
    classDefs.map(def => def.key),
  )
  const periodsOf = classPeriodReader(institution, locale, now)
  return keys.flatMap(key => {
    const basics = classes[key]
    if (!basics?.showClass) return []
    const tuitionPeriods = periodsOf(key)
    const isDiscounted = tuitionPeriods.some(period => period.discounted)
    const discount = isDiscounted ? resolveActiveTuitionDiscount(institution, key, now) : null
    return {
      key,
      name: classEnrollmentLabel(basics, locale),
      sizeText: formatClassSizeText(basics.minCount, basics.maxCount, locale),
      sizeDisplay: formatShowcaseClassSize(basics.minCount, basics.maxCount, locale),
      tuitionText: writeTuitionPeriods(tuitionPeriods),
      tuitionPeriods,
      discountTag: discount ? discountTagLabel(discount.tagId, locale, institution.tuitionDiscountTagLibrary) : '',
      discountValidRange: formatDiscountDateRange(discount, locale),
    }
  })
}
