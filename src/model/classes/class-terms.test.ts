import { expect, test } from 'vitest'
import { classTermName, isTermOver, offeredTermOf, offeredTerms } from './class-terms'

const camp = '2026-12-29~2027-01-23'

test('a class can begin in this month and three more, or with a camp that is not over', () => {
  const months = ['2026-12', '2027-01', '2027-02', '2027-03']
  expect(offeredTerms(new Date(2026, 11, 31))).toEqual([...months, camp, '2027-01-26~2027-02-20'])
  expect(offeredTerms(new Date(2027, 0, 24)).slice(4)).toEqual(['2027-01-26~2027-02-20'])
  expect([isTermOver('2026-12', new Date(2027, 0, 1)), isTermOver('', new Date())]).toEqual([true, false])
})

test.each([
  ['2027-01', '2027-01'],
  ['2026-11', ''],
  ['2026-12-28~2027-01-22', camp],
  ['2026-07-05~2026-07-30', ''],
])('who had chosen %s finds "%s" chosen', (chosen, offered) => {
  expect(offeredTermOf(chosen, new Date(2026, 11, 31))).toBe(offered)
})

test.each([
  ['2027-01', '2027年1月', 'Jan 2027'],
  [camp, '冬令营 12月29日 - 1月23日', 'Winter camp Dec 29 - Jan 23'],
  ['2027-07-05~2027-07-30', '夏令营 7月5日 - 7月30日', 'Summer camp Jul 5 - Jul 30'],
  ['2027-13', '', ''],
  ['free', '', ''],
])('%s is "%s"', (term, zh, en) => {
  expect([classTermName(term, 'zh-Hans'), classTermName(term, 'en')]).toEqual([zh, en])
})
