/*
 * Takes one draft through a newer record, a failed save and a successful one, to show which side
 * wins for each field.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useDraft } from './use-draft'

test('typed fields outlive a newer record and a failed save, and follow the record again once they are saved', async () => {
  const stored = ref({ name: 'Ming', city: '', note: '' })
  const { draft, save } = useDraft(() => stored.value)
  draft.name = ' Mia '
  stored.value = { name: 'Ming', city: '苏州市', note: '' }
  await nextTick()
  await expect(save(() => Promise.reject(new Error('offline')))).rejects.toThrow()
  expect(draft).toEqual({ name: ' Mia ', city: '苏州市', note: '' })

  // The note differs from what was sent and so stays, while the name still equals it and takes the
  // trimmed "Mia".
  await save(async sent => {
    draft.note = 'typed meanwhile'
    stored.value = { ...sent, name: sent.name.trim() }
  })
  expect(draft).toEqual({ name: 'Mia', city: '苏州市', note: 'typed meanwhile' })
})
