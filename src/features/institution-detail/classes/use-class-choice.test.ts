/*
 * Checks how the class, the tuition period and the term of a school are chosen, and what may
 * change them later. `school` builds a record with the real normalizers, and `open` puts it in a
 * ref that a test can replace, as a refresh would. Feedback is mocked so that the words of a toast
 * can be checked. The clock stands still because the terms depend on today.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import { normalizeEnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { composeTuitionTable } from '@/model/tuition/tuition-table'
import { showToast } from '@/phone/layers/feedback'
import { useClassChoice } from './use-class-choice'

vi.mock('@/phone/layers/feedback')
// Months count from 0, so this is Wednesday, 18 November 2026. Without fake timers only the date
// is mocked.
beforeEach(() => vi.setSystemTime(new Date(2026, 10, 18)))
afterEach(() => vi.useRealTimers())

/**
 * One place and one student, so there is no room left.
 */
const FULL = { maxCount: 1, students: [{ nameEn: 'Mia' }] }

function school(classes: Record<string, object>, weeks: Record<string, string> = { '1周': '1000', '4周': '3000' }) {
  const classDefs = Object.keys(classes).map(key => ({ key, label: key }))
  return {
    id: 7,
    tuitionTable: composeTuitionTable({ weeks, months: {} }, 'RM'),
    enrollmentConfig: normalizeEnrollmentConfig({ classDefs, classes }),
  }
}

function open(record: InstitutionRecord) {
  const inst = shallowRef(record)
  const choice = useClassChoice(inst, ref(true))
  // A function, so that each call reads the picks of that moment.
  return { inst, choice, picks: () => [choice.activeClassKey.value, choice.selectedTuitionPeriod.value] }
}

test('featured classes come first, full ones are left out and refused', () => {
  // `r` is featured but full, so `s` leads, and `p` and `q` follow in the order of the record.
  const { choice, picks } = open({ ...school({ p: {}, q: {}, r: FULL, s: {} }), homeShowcaseClassKeys: ['r', 's'] })
  expect(choice.bookable.value.map(({ key }) => key)).toEqual(['s', 'p', 'q'])
  choice.pickClass('r')
  expect(showToast).toHaveBeenLastCalledWith('该班已满员')
  expect(picks()).toEqual(['s', '4周'])

  // With every class full the first one is still shown, but a period can't be picked.
  const full = open(school({ p: FULL, q: FULL }))
  full.choice.pickPeriod('1周')
  expect(full.picks()).toEqual(['p', '4周'])
})

test('a picked period outlasts a refresh, another class, month and camp while it has a price', () => {
  const { inst, choice, picks } = open(school({ p: {}, q: {} }))
  choice.pickPeriod('1周')
  for (const change of [() => choice.pickClass('q'), () => choice.term.stepMonth(1), () => choice.term.pickCamp(1)]) {
    // A new object with the same content; `q` is picked in the first round and has to last through
    // the other two.
    inst.value = school({ p: {}, q: {} })
    change()
    expect(picks()).toEqual(['q', '1周'])
  }
  // `1周` has lost its price, so the pick moves to the only period left.
  inst.value = school({ p: {}, q: {} }, { '2周': '1800' })
  expect(picks()).toEqual(['q', '2周'])
})

test('a line of the wish list brings back its class, even a full one', () => {
  const { choice, picks } = open(school({ p: {}, q: FULL }))
  choice.restore({ classKey: 'q', tuitionPeriod: '1周' })
  expect(picks()).toEqual(['q', '1周'])
  expect(choice.classStudioCanProceedPay.value).toBe(false)
})

test('what is on the wish list is proposed while it can be booked, and never replaces a pick', () => {
  const { choice, picks } = open(school({ p: {}, q: {}, r: FULL }))
  // A full class, an unknown one and none at all: each is turned down together with its period,
  // though `1周` has a price.
  for (const classKey of ['r', 'gone', undefined]) choice.propose({ classKey, tuitionPeriod: '1周' })
  expect(picks()).toEqual(['p', '4周'])
  choice.propose({ classKey: 'q', tuitionPeriod: '1周', classTerm: '2026-12' })
  expect([...picks(), choice.term.chosen.value]).toEqual(['q', '1周', '2026-12'])
  // The proposal taken before stands, although `p` could be booked as well.
  choice.propose({ classKey: 'p', tuitionPeriod: '4周' })
  expect(picks()).toEqual(['q', '1周'])
})

test('only a school without any class shows samples', () => {
  expect(open({ id: 7 }).choice.classEnrollment.value.map(each => each.isDemo)).toEqual([true, true, true])
  // A hidden class is still a class, so no samples take its place.
  expect(open(school({ p: { showClass: false } })).choice.classEnrollment.value).toEqual([])
})

test('the month bar goes three months ahead, and a month ends the camp', () => {
  const { term } = open({ id: 7 }).choice
  expect(term.chosen.value).toBe('')
  term.pickCamp(0)
  // Three taps lead from November to February; the fourth is refused with the toast.
  for (let tap = 0; tap < 4; tap++) term.stepMonth(1)
  expect(showToast).toHaveBeenLastCalledWith('最多查看3个月后')
  expect([term.season.value, term.campIndex.value, term.monday.value]).toEqual(['winter', null, new Date(2027, 1, 1)])
  // Leaving the camp again brings back the month chosen before it.
  for (const camp of [0, null]) term.pickCamp(camp)
  expect(term.chosen.value).toBe('2027-02')
  for (let tap = 0; tap < 4; tap++) term.stepMonth(-1)
  expect(showToast).toHaveBeenLastCalledWith('已到当前月')
  // The Monday of this week, the 16th, is over, so the next one counts.
  expect(term.monday.value).toEqual(new Date(2026, 10, 23))
})
