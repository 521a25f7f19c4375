import { daysOfMonth, MONTHS } from '@/base/dates'

/** What a set of picker wheels shows for a value, and which value it has after one of them was turned. */
export interface Wheels<Value> {
  show(value: Value): { columns: Columns; indexes: readonly number[] }
  turn(value: Value, column: number, index: number): Value
}

export type Columns = readonly (readonly string[])[]

/** The value: the index of the chosen row in each column. Columns that depend on it start anew after a turn before them. */
export function columnWheels(columns: Columns | ((indexes: readonly number[]) => Columns)): Wheels<readonly number[]> {
  const dependent = typeof columns === 'function'
  return {
    show: indexes => ({ columns: dependent ? columns(indexes) : columns, indexes }),
    turn: (indexes, column, index) =>
      indexes.map((old, at) => (at === column ? index : dependent && at > column ? 0 : old)),
  }
}

/** The value: a date such as "2026-09-14" from `min` to `max`. A turn keeps the other parts as far as they exist. */
export function dateWheels(min: string, max: string, language: string): Wheels<string> {
  /** For each wheel the beginnings of dates that it offers: "2026", "2026-09", "2026-09-14". */
  const choices = (date: string): string[][] => {
    const [year, month] = [date.slice(0, 4), date.slice(0, 7)]
    const within = (start: string) => start >= min.slice(0, start.length) && start <= max.slice(0, start.length)
    return [
      numbers(Number(min.slice(0, 4)), Number(max.slice(0, 4))).map(String),
      numbers(1, 12)
        .map(number => `${year}-${twoDigits(number)}`)
        .filter(within),
      numbers(1, daysOf(month))
        .map(number => `${month}-${twoDigits(number)}`)
        .filter(within),
    ]
  }
  return {
    show(date) {
      const columns = choices(date)
      return {
        columns: columns.map((starts, part) => starts.map(start => wordFor(start, part, language))),
        indexes: columns.map(starts => starts.findIndex(start => date.startsWith(start))),
      }
    },
    turn(date, column, index) {
      const start = choices(date)[column]![index]!
      return nearestDate(start + date.slice(start.length), min, max)
    },
  }
}

/** `date` itself when it exists and lies between `min` and `max`. */
export function nearestDate(date: string, min: string, max: string): string {
  const month = date.slice(0, 7)
  const existing = `${month}-${twoDigits(Math.min(Number(date.slice(8)), daysOf(month)))}`
  return existing < min ? min : existing > max ? max : existing
}

function wordFor(start: string, part: number, language: string): string {
  const number = Number(start.slice(-2))
  if (language === 'en') return part === 1 ? MONTHS[number - 1]! : part === 0 ? start : String(number)
  return part === 0 ? `${start}年` : `${number}${part === 1 ? '月' : '日'}`
}

function daysOf(month: string): number {
  return daysOfMonth(Number(month.slice(0, 4)), Number(month.slice(5))).length
}

export function numbers(from: number, to: number): number[] {
  return Array.from({ length: to - from + 1 }, (_, index) => from + index)
}

export function twoDigits(number: number): string {
  return String(number).padStart(2, '0')
}
