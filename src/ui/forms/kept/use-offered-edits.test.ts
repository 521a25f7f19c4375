/*
 * Loads the same record repeatedly around one unsaved edit, then saves it and switches to another
 * record.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { useOfferedEdits } from './use-offered-edits'

test('what was edited outlasts any number of loads, and the rest follows the server', () => {
  const form = ref({ name: '', days: [0] })
  const { fill, markSaved } = useOfferedEdits(form)
  fill('agent', { name: 'An', days: [1] })
  form.value.days.push(2)
  fill('agent', { name: 'Bo', days: [3] })
  fill('agent', { name: 'Cy', days: [3] })
  // The edit is the added 2, not the whole list: [1] became [1, 2], so the server's [3] becomes
  // [3, 2].
  expect(form.value).toEqual({ name: 'Cy', days: [3, 2] })
  markSaved({ name: 'Cy', days: [3, 2] })
  fill('agent', { name: 'Cy', days: [2, 1] })
  expect(form.value.days).toEqual([2, 1])
  form.value.name = 'Di'
  fill('another agent', { name: 'Ed', days: [] })
  expect(form.value.name).toBe('Ed')
})
