import { expect, test } from 'vitest'
import { columnWheels, dateWheels } from './wheels'

test('a column that depends on another one starts anew when that one is turned', () => {
  const regions = columnWheels(([state]) => [['Selangor', 'Johor'], state === 0 ? ['Klang'] : ['Muar', 'Kluang']])
  expect(regions.turn([0, 0], 0, 1)).toEqual([1, 0])
  expect(regions.turn([1, 1], 0, 0)).toEqual([0, 0])
  expect(regions.show([1, 1]).columns[1]).toEqual(['Muar', 'Kluang'])
  const free = columnWheels([
    ['a', 'b'],
    ['c', 'd'],
  ])
  expect(free.turn([0, 1], 0, 1)).toEqual([1, 1])
})

test.each([
  ['a shorter month', '2026-01-31', 1, 1, '2026-02-28'],
  ['a leap day in a common year', '2024-02-29', 0, 3, '2025-02-28'],
  ['the first year, before its first day', '2023-03-02', 0, 0, '2022-09-14'],
  ['a month of the first year, whose wheel starts in September', '2022-09-20', 1, 2, '2022-11-20'],
  ['a day of the last month', '2027-02-01', 2, 9, '2027-02-10'],
])('the date wheels keep what they can on %s', (_, date, column, index, expected) => {
  expect(dateWheels('2022-09-14', '2027-02-10', 'en').turn(date, column, index)).toBe(expected)
})

test('the date wheels offer nothing outside their bounds', () => {
  const { columns, indexes } = dateWheels('2022-09-14', '2027-02-10', 'zh-Hans').show('2022-09-20')
  expect(columns.map(rows => [rows[0], rows.at(-1)])).toEqual([
    ['2022年', '2027年'],
    ['9月', '12月'],
    ['14日', '30日'],
  ])
  expect(indexes).toEqual([0, 0, 6])
})
