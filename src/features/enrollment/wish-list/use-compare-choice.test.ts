import { expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { normalizeEnrollmentItem, type EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { useCompareChoice } from './use-compare-choice'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))

test('a school with two classes on the list is compared by the one that was ticked', () => {
  const line = (productId: number, classKey: string) =>
    normalizeEnrollmentItem({ id: `${productId} ${classKey}`, type: 'institution', productId, classKey })!
  const [teens, kids, other] = [line(101, 'teens'), line(101, 'kids'), line(102, 'kids')]
  const lines = shallowRef<EnrollmentItem[]>([teens, kids, other])
  const choice = useCompareChoice(lines)
  const compared = () => choice.picked.value.map(({ id, classKey }) => `${id} ${classKey}`)

  choice.toggle(kids)
  choice.toggle(other)
  expect(compared()).toEqual(['101 kids', '102 kids'])
  expect(lines.value.filter(choice.isSelected)).toEqual([kids, other])

  // Coming back from the comparison to add to it.
  choice.begin(choice.picked.value)
  expect(compared()).toEqual(['101 kids', '102 kids'])
  choice.toggle(teens)
  expect(compared()).toEqual(['101 teens', '102 kids'])
})
