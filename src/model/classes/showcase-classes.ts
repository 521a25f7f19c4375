/** The two classes that the home card of an institution shows with their prices. */
import { isRecord, toList, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { discountTagLabel } from '../tuition/discount-tags'
import { formatDiscountDateRange, resolveActiveTuitionDiscount } from '../tuition/discounts'
import { classPeriodReader, writeTuitionPeriods, type ClassPriceFields, type ClassTuitionPeriod } from './class-prices'
import { classSizeLabel, formatShowcaseClassSize } from './class-size'
import { classEnrollmentLabel, normalizeClassDefs, readClassBasics } from './classes'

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
  enrollmentConfigList?: unknown
  homeShowcaseClassKeys?: unknown
  tuitionDiscountTagLibrary?: unknown
}

type KeyList = ReadonlySet<string> | readonly string[]

export const MAX_SHOWCASE_CLASSES = 2

/** The classes section, which some answers of the server have under another name. */
function recordEnrollmentConfig(record: ShowcaseFields | null | undefined): unknown {
  return record?.enrollmentConfig ?? record?.enrollmentConfigList ?? null
}

/** The first two of these keys that are allowed; without a list of allowed ones, all are. */
export function pickShowcaseClassKeys(keys: unknown, allowed: KeyList | null = null): string[] {
  const known = new Set(allowed)
  const chosen = toList(keys)
    .map(toText)
    .filter(key => key && (!known.size || known.has(key)))
  return [...new Set(chosen)].slice(0, MAX_SHOWCASE_CLASSES)
}

/** The chosen classes, else the first two that there are. */
export function resolveShowcaseClassKeys(keys: unknown, allowed: KeyList): string[] {
  const chosen = pickShowcaseClassKeys(keys, allowed)
  return chosen.length ? chosen : pickShowcaseClassKeys([...allowed])
}

export function buildHomeShowcaseClasses(
  record: ShowcaseFields | null | undefined,
  locale: AppLocale = 'zh-Hans',
  now: Date | number = new Date(),
): ShowcaseClass[] {
  if (!isRecord(record)) return []
  const enrollmentConfig = recordEnrollmentConfig(record)
  const institution = record.enrollmentConfig ? record : { ...record, enrollmentConfig }
  const { classDefs, classes } = toRecord(enrollmentConfig)
  const defs = normalizeClassDefs(classDefs)
  const keys = resolveShowcaseClassKeys(
    record.homeShowcaseClassKeys,
    defs.map(def => def.key),
  )
  const periodsOf = classPeriodReader(institution, locale, now)
  return keys.flatMap(key => {
    const def = defs.find(({ key: defined }) => defined === key)
    if (!def) return []
    const basics = readClassBasics(toRecord(classes)[key], def)
    if (!basics.showClass) return []
    const tuitionPeriods = periodsOf(key)
    const isDiscounted = tuitionPeriods.some(period => period.discounted)
    const discount = isDiscounted ? resolveActiveTuitionDiscount(institution, key, now) : null
    return {
      key,
      name: classEnrollmentLabel(basics, locale),
      sizeText: classSizeLabel(basics.minCount, basics.maxCount, locale),
      sizeDisplay: formatShowcaseClassSize(basics.minCount, basics.maxCount, locale),
      tuitionText: writeTuitionPeriods(tuitionPeriods),
      tuitionPeriods,
      discountTag: discount ? discountTagLabel(discount.tagId, locale, record.tuitionDiscountTagLibrary) : '',
      discountValidRange: formatDiscountDateRange(discount, locale),
    }
  })
}
