import { expect, test } from 'vitest'
import { useRefillableForm } from './use-refillable-form'

test('edited fields outlast any number of loads that keep edits, and the others follow the server', () => {
  const { form, fill } = useRefillableForm({ name: 'An', days: [1] })
  form.value.days.push(2)
  fill({ name: 'Bo', days: [3] }, true)
  fill({ name: 'Cy', days: [3] }, true)
  expect(form.value).toEqual({ name: 'Cy', days: [1, 2] })
  fill({ name: 'Cy', days: [3] })
  expect(form.value.days).toEqual([3])
})
