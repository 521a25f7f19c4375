/** Makes rows of a timetable out of what the server has read in a photo: noise is dropped, equal days are folded. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { joinScheduleTimeRange, normalizeClockTime } from '@/model/calendar/clock-time'
import {
  cleanScheduleActivityText,
  normalizeScheduleRow,
  normalizeScheduleWeekdays,
  normalizeTextForCompare,
  parseLeadingWeekdayRange,
  type ScheduleRow,
  type ScheduleWeekday,
} from '@/model/classes/schedule-rows'
import { isSocialPostNoiseLine } from '@/model/text/pasted-text'

type Lessons = Pick<ScheduleRow, 'sharedDays' | 'activity' | 'dayActivities'>

interface Times {
  timeStart: string
  timeEnd: string
}

type RecognizedRow = Times & Lessons

/** A weekday of a row that has a text. */
interface Cell {
  day: ScheduleWeekday
  text: string
  /** The days that the text began with: "Mon-Wed: Phonics". */
  range: ScheduleWeekday[]
}

const wholeWeek = () => normalizeScheduleWeekdays(undefined)

const WEEKDAY_PATTERNS = [
  /周一|星期一|\bmon\.?(day)?\b/i,
  /周二|星期二|\btue\.?(s|sday)?\b/i,
  /周三|星期三|\bwed\.?(nesday)?\b/i,
  /周四|星期四|\bthu\.?(r|rs|rsday)?\b/i,
  /周五|星期五|\bfri\.?(day)?\b/i,
]
const TIME_RANGE = /(\d{1,2})[:：.](\d{2})\s*[-–—~至到]+\s*(\d{1,2})[:：.](\d{2})/
/** Whole words only: "Phonetics" and "Telling stories" are lessons. */
const CONTACT_START = /^((telephone|tel|phone|fax|email)(?![a-z])|www\.|http)/i
const EMAIL_ADDRESS = /@[a-z\d.-]+\.[a-z]{2,}/i
const PHONE_NUMBER = /\b\d{3,4}[-\s]?\d{7,}\b/
const DATE_START = /^\d{4}[年/-]\d{1,2}[月/-]/
const SMALL_PRINT = /学校|校区|地址|电话|邮编|版权|扫码|公众号|注意事项|备注说明/
const HEADING = /^(timetable|时间段?|课程表?|内容|星期|time|(class\s*)?schedule|周[一二三四五])$/i
const BREAK = /lunch|break|recess|午休|午餐|time\s*\(/i

const countWeekdays = (line: string) => WEEKDAY_PATTERNS.filter(pattern => pattern.test(line)).length

function parseTimeRangeInText(text: string): Times {
  const [, ...parts] = TIME_RANGE.exec(text) ?? []
  const timeAt = (index: number) => normalizeClockTime(`${parts[index]}:${parts[index + 1]}`)
  return { timeStart: timeAt(0), timeEnd: timeAt(2) }
}

function isTimetableNoiseLine(line: string): boolean {
  const hasTimes = TIME_RANGE.test(line)
  return (
    isSocialPostNoiseLine(line) ||
    (line.length > 120 && countWeekdays(line) === 0 && !hasTimes) ||
    [CONTACT_START, EMAIL_ADDRESS, DATE_START].some(pattern => pattern.test(line)) ||
    (PHONE_NUMBER.test(line) && !hasTimes) ||
    (line.length > 18 && SMALL_PRINT.test(line))
  )
}

export function cleanTimetableCellText(text: unknown): string {
  return cleanScheduleActivityText(toText(text))
    .split('\n')
    .filter(line => !isTimetableNoiseLine(line) && !HEADING.test(line) && countWeekdays(line) < 3)
    .join('\n')
}

function cellsOf(row: LooseRecord): Cell[] {
  const sharedDays = normalizeScheduleWeekdays(toList(row.sharedDays))
  return wholeWeek().flatMap(day => {
    const read = sharedDays.includes(day) ? row.activity : toRecord(row.dayActivities)[day]
    const { activity, sharedDays: range } = parseLeadingWeekdayRange(cleanTimetableCellText(read))
    return activity ? { day, text: activity, range: range ?? [] } : []
  })
}

const sayTheSame = (a: Cell, b: Cell) => normalizeTextForCompare(a.text) === normalizeTextForCompare(b.text)
const daysOf = (cells: readonly Cell[]) => cells.map(cell => cell.day)

/** The earliest of those that are equally long. */
function longest<T>(list: readonly T[], lengthOf: (each: T) => number): T {
  return list.reduce((best, each) => (lengthOf(each) > lengthOf(best) ? each : best))
}

/** Neighbouring days with the same text. */
function runsOf(cells: readonly Cell[]): Cell[][] {
  const runs: Cell[][] = []
  for (const cell of cells) {
    const last = runs.at(-1)?.at(-1)
    if (last && last.day + 1 === cell.day && sayTheSame(last, cell)) runs.at(-1)!.push(cell)
    else runs.push([cell])
  }
  return runs
}

function lessons(sharedDays: ScheduleWeekday[], activity: string, others: readonly Cell[] = []): Lessons {
  return { sharedDays, activity, dayActivities: Object.fromEntries(others.map(cell => [cell.day, cell.text])) }
}

function foldCells(cells: readonly Cell[]): Lessons {
  const [first, second] = cells
  if (!first) return lessons(wholeWeek(), '')

  const ranged = longest(cells, cell => cell.range.length)
  if (ranged.range.length > 1) {
    const others = cells.filter(cell => !(ranged.range.includes(cell.day) && sayTheSame(cell, ranged)))
    return lessons(ranged.range, ranged.text, others)
  }
  if (cells.every(cell => sayTheSame(cell, first))) return lessons(daysOf(cells), first.text)

  // A pause stands in a cell across the whole week, which is often read as two. Two lessons are two.
  const joined = cells.length === 2 && second?.day === first.day + 1 ? `${first.text} ${second.text}` : ''
  if (BREAK.test(joined)) return lessons(wholeWeek(), joined)

  const run = longest(runsOf(cells), each => each.length)
  if (run.length < 2) return lessons([], '', cells)
  const others = cells.filter(cell => !run.includes(cell))
  return lessons(daysOf(run), run[0]!.text, others)
}

export function normalizeOcrScheduleRow(read: unknown): RecognizedRow {
  const row = toRecord(read)
  const given = { timeStart: toText(row.timeStart), timeEnd: toText(row.timeEnd) }
  const times = given.timeStart && given.timeEnd ? given : parseTimeRangeInText(toText(row.time))
  return { ...times, ...foldCells(cellsOf(row)) }
}

export function ocrScheduleRowHasContent({ activity, dayActivities }: RecognizedRow): boolean {
  return [activity, ...Object.values(dayActivities)].some(Boolean)
}

/** `rows` are ready to be stored. `single` is for the form when there is just one, and missing when there is none. */
export function readRecognizedTimetable(answered: unknown): { rows: ScheduleRow[]; single?: RecognizedRow } {
  const read = toList(answered).filter(isRecord).map(normalizeOcrScheduleRow)
  // A second pass folds what the ranges of the first one have spread out.
  const usable = read.map(normalizeOcrScheduleRow).filter(row => row.timeStart || ocrScheduleRowHasContent(row))
  const rows = usable.map(row =>
    normalizeScheduleRow({ ...row, time: joinScheduleTimeRange(row.timeStart, row.timeEnd) }),
  )
  const withContent = read.filter(ocrScheduleRowHasContent)
  return { rows, single: usable[0] && (withContent.find(row => row.timeStart) ?? withContent[0] ?? usable[0]) }
}
