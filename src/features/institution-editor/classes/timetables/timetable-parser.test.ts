import { expect, test } from 'vitest'
import { cleanTimetableCellText, normalizeOcrScheduleRow, readRecognizedTimetable } from './timetable-parser'

const WEEK = [1, 2, 3, 4, 5]

test.each([
  ['English|english|English|English|English', WEEK, 'English', {}],
  ['Art|Art||Music|', [1, 2], 'Art', { 4: 'Music' }],
  ['Art|PE|PE|Art|Art', [2, 3], 'PE', { 1: 'Art', 4: 'Art', 5: 'Art' }],
  ['Art||Art||', [1, 3], 'Art', {}],
  ['Lunch|Break|||', WEEK, 'Lunch Break', {}],
  ['English|Maths|||', [], '', { 1: 'English', 2: 'Maths' }],
  ['||Art||', [3], 'Art', {}],
  ['Mon-Wed: Phonics||||Art', [1, 2, 3], 'Phonics', { 5: 'Art' }],
  ['||||Mon-Wed: Phonics', [1, 2, 3], 'Phonics', { 5: 'Phonics' }],
  ['||||', WEEK, '', {}],
])('folds the cells %s', (cells, sharedDays, activity, dayActivities) => {
  const read = Object.fromEntries(cells.split('|').map((text, index) => [index + 1, text]))
  expect(normalizeOcrScheduleRow({ dayActivities: read })).toEqual({
    timeStart: '',
    timeEnd: '',
    sharedDays,
    activity,
    dayActivities,
  })
})

test('drops headings and contacts from a cell, and keeps lessons that only look like them', () => {
  const noise = [
    '周一',
    'Class Schedule',
    'Mon Tue Wed Thu Fri',
    'Tel: 12',
    'Telephone',
    'a@b.my',
    '012-3456789',
    '2026年3月',
  ]
  const lessons = ['Phonetics', 'Telling stories', '08:30-09:15 Reading', 'Monthly Wedding Friday']
  expect(cleanTimetableCellText([...noise, ...lessons].join('\n'))).toBe(lessons.join('\n'))
})

test('reads times in any spelling, and skips rows that say nothing', () => {
  const { rows } = readRecognizedTimetable([
    { time: '8：30 至 9.15' },
    { time: '25:70-26:00' },
    { timeStart: '8:30', timeEnd: '9:15' },
    { activity: 'On no day' },
    null,
  ])
  expect(rows.map(row => row.time)).toEqual(['08:30-09:15', '23:59-23:00', '08:30-09:15'])
  expect(readRecognizedTimetable([{ activity: 'On no day' }]).single).toBeUndefined()
})
