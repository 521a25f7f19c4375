/** Picker wheels. Each rejects with a text that holds "cancel" when it was dismissed. */
import { calendarDateKey, toDateKey } from '@/base/dates'
import { PhoneFailure } from '../failure'
import { phoneLanguage } from '../texts'
import { loadWheelSheet } from './on-demand'
import { openLayer } from './open-layers'
import { columnWheels, dateWheels, nearestDate, numbers, twoDigits, type Columns, type Wheels } from './wheels'

/** One column. Gives the index of the chosen row. */
export async function pickOne(rows: readonly string[], { title = '', index = 0 } = {}): Promise<number> {
  return (await pickColumns([rows], { title, indexes: [index] }))[0]!
}

/**
 * Several columns. Gives the index of the chosen row in each. Where columns depend on each other, hand in a function
 * that gives them for the indexes of the moment: a turn sets the columns after it back to their first row.
 */
export async function pickColumns(
  columns: Columns | ((indexes: readonly number[]) => Columns),
  { title, indexes }: { title?: string; indexes: readonly number[] },
): Promise<readonly number[]> {
  return openWheels(columnWheels(columns), indexes, title)
}

interface DateQuestion {
  title?: string
  /** "2026-09-14"; today when it is empty. */
  value?: string
  min?: string
  max?: string
}

/** Gives a date like "2026-09-14". */
export async function pickDate({
  title,
  value,
  min = '1900-01-01',
  max = '2099-12-31',
}: DateQuestion): Promise<string> {
  const start = toDateKey(value) || calendarDateKey()
  return openWheels(dateWheels(min, max, phoneLanguage()), nearestDate(start, min, max), title)
}

/** Gives a time like "09:05". `value` has the same form. */
export async function pickTime({ title, value = '' }: { title?: string; value?: string }): Promise<string> {
  const columns = [numbers(0, 23).map(twoDigits), numbers(0, 59).map(twoDigits)]
  const parts = value.split(':')
  const start = columns.map((rows, at) => Math.max(0, rows.indexOf(parts[at] ?? '')))
  const chosen = await openWheels(columnWheels(columns), start, title)
  return chosen.map(twoDigits).join(':')
}

async function openWheels<Value>(wheels: Wheels<Value>, start: Value, title?: string): Promise<Value> {
  const { default: WheelSheet } = await loadWheelSheet()
  const value = await openLayer<Value>(WheelSheet, { wheels, start, title })
  if (value === undefined) throw new PhoneFailure('showPicker:fail cancel')
  return value
}
