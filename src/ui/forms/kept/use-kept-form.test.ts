/*
 * Drives the composables through a plain ref, with no component mounted, and checks which typed
 * text a later `start` brings back. Typing reaches the store through a deep watcher, so each test
 * awaits a tick before it reopens, discards or ends the session. Text is kept under a key and an
 * owner, and returns only when subject and initial values match.
 */
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { ownerStore } from '@/session/owner/owner-store'
import { setSession } from '@/session/session-store'
import { useKeptForm } from './use-kept-form'
import { useKeptSheet } from './use-kept-sheet'

test('what was typed comes back for the same thing alone, until it is discarded', async () => {
  const form = ref({ name: '' })
  const { start } = useKeptForm('learner', form)
  start({ name: 'Ming' }, 'child 1')
  form.value.name = 'Mia'
  await nextTick()

  const reopened = useKeptForm('learner', form)
  // Both starts run without a tick between them. After one, the first form's watcher would see
  // "Ming", its own starting value, and remove what "child 1" had kept.
  expect([reopened.start({ name: 'Ming' }, 'child 2'), form.value.name]).toEqual([false, 'Ming'])
  expect([reopened.start({ name: 'Ming' }, 'child 1'), form.value.name]).toEqual([true, 'Mia'])
  reopened.discard()
  expect(reopened.start({ name: 'Ming' }, 'child 1')).toBe(false)
})

test.each([
  { by: 'a tap beside it', comesBack: true },
  { by: 'its cancel button', comesBack: false },
  { by: 'the page, once it is saved', comesBack: false },
])('what was typed in a sheet that is closed by $by comes back: $comesBack', async ({ by, comesBack }) => {
  const form = ref({ name: '' })
  const { sheet, start, close } = useKeptSheet('category', form)
  start({ name: '' })
  sheet.open = true
  form.value.name = 'Mia'
  await nextTick()
  // Saving may have changed the form just before.
  form.value.name = 'Mia W'
  if (by === 'a tap beside it') sheet['onUpdate:open'](false)
  else if (by === 'its cancel button') sheet.onCancel()
  else close()
  // The last edit's watcher is still pending when the sheet closes. After a discard it must not
  // write "Mia W" back.
  await nextTick()
  expect([sheet.open, start({ name: '' })]).toEqual([false, comesBack])
})

test('chat settings come back as earlier versions of the app have kept them', () => {
  const [savedText, formText] = ['{"name":"Ming"}', '{"name":"Mia"}']
  // There is no `startText` here, so `savedText` is compared with the initial values instead.
  ownerStore('settings_', () => ({})).write({ savedText, formText })
  const form = ref({ name: '' })
  useKeptForm('settings', form).start({ name: 'Ming' })
  expect(form.value.name).toBe('Mia')
})

test('what was typed when the session ended waits for the same account', async () => {
  setSession({ user: { uid: 1 } })
  const form = ref({ name: '' })
  const kept = useKeptForm('reply', form)
  kept.start({ name: '' })
  form.value.name = 'Mia'
  await nextTick()
  setSession(null)
  // An emptied form equals what it began with, which would remove the entry if the owner were
  // still here.
  form.value.name = ''
  await nextTick()
  kept.discard()
  setSession({ user: { uid: 1 } })
  expect([useKeptForm('reply', form).start({ name: '' }), form.value.name]).toEqual([true, 'Mia'])
})
