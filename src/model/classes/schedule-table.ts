/** The week table that pages draw of a timetable. */
import type { AppLocale } from '@/locale/lookup'
import { scheduleTimeDisplay } from '../calendar/clock-time'
import {
  activityOnDay,
  filledScheduleRows,
  formatWeekdaySetLabel,
  weekdayOptionsForLocale,
  type ScheduleRow,
  type ScheduleWeekday,
} from './schedule-rows'

interface ScheduleWeekCell {
  key: ScheduleWeekday
  /** "周一" */
  label: string
  /** "—" when nothing happens */
  text: string
}

export interface ScheduleWeekRow {
  time: string
  /** "09.00-10.30" */
  timeLabel: string
  /** Monday to Friday */
  cells: ScheduleWeekCell[]
}

/** Neighbouring days with the same text, drawn as one cell. */
interface ScheduleDisplayGroup {
  keys: ScheduleWeekday[]
  label: string
  text: string
  /**
   * How many weekdays the cell covers; the spans of a row add up to its number of cells.
   */
  span: number
  merged: boolean
  /** The column style of its first day. */
  colClass: string
}

const NOTHING = '—'

/**
 * Rows without content are dropped first, so the result can be shorter than `rows` and indexes
 * need not match.
 */
export function buildScheduleWeekRows(rows: readonly ScheduleRow[], locale: AppLocale): ScheduleWeekRow[] {
  const days = weekdayOptionsForLocale(locale)
  return filledScheduleRows(rows).map(row => ({
    time: row.time,
    timeLabel: scheduleTimeDisplay(row.time),
    cells: days.map(day => ({ ...day, text: activityOnDay(row, day.key, locale) || NOTHING })),
  }))
}

/**
 * Goes through the cells once and compares each with the run before it, so they must come in
 * weekday order. Reading, Reading, Art, Reading, — gives the spans 2, 1, 1, 1: the later Reading
 * has no equal neighbour and stays alone.
 */
export function mergeScheduleWeekCells(cells: readonly ScheduleWeekCell[], locale: AppLocale): ScheduleDisplayGroup[] {
  const runs: ScheduleWeekCell[][] = []
  for (const cell of cells) {
    const text = cell.text.trim()
    const run = runs.at(-1)
    // Days with nothing on are kept apart: neither an empty text nor the dash joins a run, so two
    // free days remain two cells.
    if (run && text && text !== NOTHING && text === run[0]!.text.trim()) run.push(cell)
    else runs.push([cell])
  }
  // A run starts with a cell in it, so `run[0]!` holds.
  return runs.map(run => {
    const { key, label, text } = run[0]!
    const keys = run.map(cell => cell.key)
    const merged = run.length > 1
    return {
      keys,
      label: merged ? formatWeekdaySetLabel(keys, locale) : label,
      text,
      span: run.length,
      merged,
      colClass: `schedule-week-column--d${key}`,
    }
  })
}

export function buildScheduleWeekTable(
  rows: readonly ScheduleRow[],
  locale: AppLocale,
): (ScheduleWeekRow & { displayGroups: ScheduleDisplayGroup[] })[] {
  return buildScheduleWeekRows(rows, locale).map(row => ({
    ...row,
    displayGroups: mergeScheduleWeekCells(row.cells, locale),
  }))
}
