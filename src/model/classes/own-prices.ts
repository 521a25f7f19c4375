/** The prices of a school's classes as its editor keeps them, and what is asked of them before families see them. */
import type { MessagePair } from '@/locale/family'
import type { AppLocale } from '@/locale/lookup'
import { canBePaid } from '../enrollment/order-limits'
import { areFeesPlain } from '../tuition/tuition-fees'
import { buildAllTuitionPeriodRows } from '../tuition/tuition-table'
import {
  awaitsPrices,
  buildInstitutionTuitionData,
  filterPricedPeriodRows,
  type ClassPriceFields,
} from './class-prices'
import { classEnrollmentLabel, type ClassDef } from './class-list'
import { normalizeEnrollmentConfig, type ClassConfig, type EnrollmentConfig } from './classes'

type Institution =
  (Omit<ClassPriceFields, 'enrollmentConfig'> & { enrollmentConfig?: EnrollmentConfig }) | null | undefined

/**
 * The classes, each with what families pay for it as its own prices: one without a table gets the school's. An empty table
 * stays empty, since nobody has set a price for that class yet.
 */
export function withOwnPrices(institution: Institution): EnrollmentConfig {
  const config = institution?.enrollmentConfig ?? normalizeEnrollmentConfig(null)
  const { mode, periodRows } = buildInstitutionTuitionData(institution)
  const ofSchool = {
    tuitionTable: Object.fromEntries(filterPricedPeriodRows(periodRows).map(row => [row.storageKey, row.price])),
    tuitionPriceDisplayMode: mode,
  }
  const priced = Object.entries(config.classes).map(([key, each]) => {
    const isSet = awaitsPrices(each.tuitionTable) || ownRowsOf(each).length > 0
    return [key, isSet ? each : { ...each, ...ofSchool }]
  })
  return { ...config, classes: Object.fromEntries(priced) }
}

const ownRowsOf = ({ tuitionTable }: Pick<ClassConfig, 'tuitionTable'>) =>
  filterPricedPeriodRows(buildAllTuitionPeriodRows(tuitionTable, 'week', 'RM').periodRows)

function shownClasses(institution: Institution): readonly (readonly [ClassDef, ClassConfig])[] {
  const { showSection, classDefs, classes } = withOwnPrices(institution)
  const all = classDefs.map(def => [def, classes[def.key]!] as const)
  return showSection ? all.filter(([, { showClass }]) => showClass) : []
}

/** What families see without a price, and can't buy. */
export const unpricedClasses = (institution: Institution): ClassDef[] =>
  shownClasses(institution).flatMap(([def, each]) => (ownRowsOf(each).length === 0 ? def : []))

/** Why families could not pay what the school asks for. */
interface PriceFault {
  /** None when it lies in the fees. */
  classKeys: string[]
  reason: MessagePair
}

/** Asked before a school is submitted or published; null when every price that families see can be charged. */
export function findPriceFault(institution: Institution): PriceFault | null {
  const shown = shownClasses(institution)
  const misspelt = shown.flatMap(([def, each]) =>
    ownRowsOf(each).some(({ money, isPlain }) => !isPlain || !canBePaid(money)) ? def : [],
  )
  if (misspelt.length > 0) {
    const names = (locale: AppLocale) => misspelt.map(def => classEnrollmentLabel(def, locale))
    const reason = [
      `班级学费有误，请重新填写：${names('zh-Hans').join('、')}`,
      `Enter the tuition again, it is not a valid amount: ${names('en').join(', ')}`,
    ] as const
    return { classKeys: misspelt.map(({ key }) => key), reason }
  }
  return shown.length === 0 || areFeesPlain(institution)
    ? null
    : {
        classKeys: [],
        reason: ['附加费用有误，请重新填写', 'Enter the extra fees again, one is not a valid amount'],
      }
}
