/** Which classes and periods a school's page offers, and which of them it proposes. */
import { startOfWeekMonday } from '@/base/dates'
import type { AppLocale } from '@/locale/lookup'
import { localizeTuitionPeriodLabel } from '../tuition/tuition-periods'
import { filterPricedPeriodRows, type ClassPeriodRow, type ClassTuitionView } from './class-prices'
import { buildEnrollmentDisplay, hasOwnClasses, type ClassFields, type EnrollmentClass } from './class-views'
import { buildDemoEnrollmentClasses } from './demo-classes'

/** A priced period with its label in the person's language: "4周", "4 Weeks". */
export type OfferedPeriod = ClassPeriodRow & { displayLabel: string }

export function isClassFull({ enrolled, maxCount }: Pick<EnrollmentClass, 'enrolled' | 'maxCount'>): boolean {
  return enrolled >= maxCount
}

/**
 * The visible classes of a school. Sample classes for the week of `monday` when it has entered none at all, unless it has
 * hidden the whole section.
 */
export function offeredClasses(
  institution: ClassFields | null | undefined,
  monday: Date,
): { showSection: boolean; classes: EnrollmentClass[] } {
  const isHidden = institution?.enrollmentConfig?.showSection === false
  if (isHidden || hasOwnClasses(institution)) return buildEnrollmentDisplay(institution)
  return { showSection: true, classes: buildDemoEnrollmentClasses(institution, monday) }
}

/** The same for the present week. */
export function resolveEnrollmentClasses(
  institution: ClassFields | null | undefined,
  now: Date = new Date(),
): EnrollmentClass[] {
  return offeredClasses(institution, startOfWeekMonday(now)).classes
}

/** The classes with a free seat, the featured ones first. */
export function bookableClasses(classes: readonly EnrollmentClass[], featuredKeys: readonly string[]) {
  const featured = featuredKeys.flatMap(key => classes.filter(each => each.key === key))
  return [...new Set([...featured, ...classes])].filter(each => !isClassFull(each))
}

export function offeredPeriods(view: ClassTuitionView, locale: AppLocale): OfferedPeriod[] {
  return filterPricedPeriodRows(view.periodRows).map(row => ({
    ...row,
    displayLabel: localizeTuitionPeriodLabel(row.label, locale, { full: true }),
  }))
}

/** The label of the best value, else of the first period; "" without one. */
export function defaultPeriodLabel(periods: readonly ClassPeriodRow[]): string {
  return (periods.find(period => period.bestValue) ?? periods[0])?.label ?? ''
}

/** The first Monday of a month that is still to come, today included; else its very first. */
export function upcomingMondayOf(firstOfMonth: Date, now: Date): Date {
  const mondayFrom = (date: Date) =>
    startOfWeekMonday(new Date(date.getFullYear(), date.getMonth(), date.getDate() + 6))
  const upcoming = mondayFrom(now > firstOfMonth ? now : firstOfMonth)
  return upcoming.getMonth() === firstOfMonth.getMonth() ? upcoming : mondayFrom(firstOfMonth)
}
