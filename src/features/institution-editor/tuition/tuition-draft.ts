/** The prices of a class while its form is open. */
import type { ClassConfig } from '@/model/classes/classes'
import type { Currency } from '@/model/money'
import { formatAmountText, readTypedAmount } from '@/model/tuition/price'
import {
  formatMonthPeriodKey,
  formatWeekPeriodKey,
  tuitionPeriodSortWeight,
  type TuitionPeriodKind,
} from '@/model/tuition/tuition-periods'
import { amountsByKind, composeTuitionTable, type TuitionTable } from '@/model/tuition/tuition-table'

export interface TuitionDraftItem {
  /** "4周", "2月", "1月2周" */
  key: string
  kind: TuitionPeriodKind
  /** As it was typed, without currency. */
  amount: string
}

export type ClassTuition = Pick<ClassConfig, 'tuitionTable' | 'tuitionPriceDisplayMode'>

/** What a run of periods is worked out from. */
export interface TuitionGenerator {
  calcMode: 'fixed' | 'percent'
  /** The price of the first period and the fixed step, as they are typed. */
  basePrice: string
  step: string
  /** The step as a percentage of the first price. */
  percent: number
  /** The run goes from one week or month up to this many. */
  count: number
}

const weightOf = ({ kind, key }: TuitionDraftItem) => tuitionPeriodSortWeight(kind, key)
const sorted = (items: TuitionDraftItem[]) => items.sort((a, b) => weightOf(a) - weightOf(b))

export function draftItemsOf(table: TuitionTable | null | undefined): TuitionDraftItem[] {
  const { weeks, months, mixed } = amountsByKind(table)
  const itemsOf = (kind: TuitionPeriodKind, amounts: Record<string, string>) =>
    Object.entries(amounts).map(([key, amount]) => ({ key, kind, amount }))
  return sorted([...itemsOf('week', weeks), ...itemsOf('month', months), ...itemsOf('mixed', mixed)])
}

/** A priced period replaces the one with its key; one without an amount, or with 0, removes it. */
export function withPrices(
  items: readonly TuitionDraftItem[],
  priced: readonly TuitionDraftItem[],
): TuitionDraftItem[] {
  const byKey = new Map([...items, ...priced].map(item => [item.key, item]))
  return sorted([...byKey.values()].filter(item => Number(item.amount) !== 0))
}

/** A text that is no amount. It is marked while it is typed, and refused by whoever would store it. */
export const isMisspelt = (typed: string) => readTypedAmount(typed) === null

/** The amount of the n-th period; "" while the first price or the step is no number. */
export function generatedAmount({ calcMode, basePrice, step, percent }: TuitionGenerator, period: number): string {
  const base = Number(readTypedAmount(basePrice) ?? NaN)
  const rise = calcMode === 'percent' ? (base * percent) / 100 : Number(readTypedAmount(step) ?? NaN)
  const amount = base + (period - 1) * rise
  return base > 0 && Number.isFinite(amount) ? formatAmountText(amount) : ''
}

export function generateRun(generator: TuitionGenerator, kind: 'week' | 'month'): TuitionDraftItem[] {
  const keyOf = kind === 'month' ? formatMonthPeriodKey : formatWeekPeriodKey
  return Array.from({ length: generator.count }, (_, index) => ({
    key: keyOf(index + 1),
    kind,
    amount: generatedAmount(generator, index + 1),
  })).filter(item => item.key && item.amount)
}

/** `mode` is the kind that the form stands at. It decides only where both weeks and months are priced. */
export function tuitionOfDraft(
  items: readonly TuitionDraftItem[],
  mode: TuitionPeriodKind,
  currency: Currency,
): ClassTuition {
  const has = (kind: TuitionPeriodKind) => items.some(item => item.kind === kind)
  const amounts = amountsByKind(Object.fromEntries(items.map(item => [item.key, item.amount])))
  const withMonths = has('week') ? mode : 'month'
  return {
    // Empty, and not null: the class would get the school's prices then, which are copied from another class.
    tuitionTable: composeTuitionTable(amounts, currency),
    tuitionPriceDisplayMode: has('mixed') ? 'mixed' : has('month') ? withMonths : 'week',
  }
}
