/*
 * Holds each `send` open until the test answers it, so that joining, waiting and an account change
 * can be checked under fake timers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ownerSync } from './owner-sync'

const signedIn = vi.hoisted(() => ({ as: 'u1' }))
vi.mock('../session-store', () => ({ getUserOwnerKey: () => signedIn.as, getCurrentUser: () => ({}) }))

const answers: ((answer: string) => void)[] = []
const send = vi.fn(() => new Promise<string>(resolve => answers.push(resolve)))
const apply = vi.fn()
const sync = ownerSync({ name: 'test', delayMs: 600, send, apply })

async function answer(text: string) {
  answers.shift()!(text)
  // Runs the pending promise callbacks, so a follow-up sync has sent its request before the next
  // `answer` shifts a resolver.
  await vi.advanceTimersByTimeAsync(0)
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  signedIn.as = 'u1'
})

test('`run` joins a running sync; `runFresh` and a scheduled one wait for it and share the next', async () => {
  const results = Promise.all([sync.run(), sync.run(), sync.runFresh()])
  sync.schedule()
  await vi.advanceTimersByTimeAsync(600)
  expect(send).toHaveBeenCalledTimes(1)
  await answer('first')
  await answer('second')
  expect([await results, send.mock.calls.length]).toEqual([['first', 'first', 'second'], 2])
})

test('after an account change nothing running, waiting or scheduled is sent or applied', async () => {
  const results = Promise.all([sync.run(), sync.runFresh()])
  sync.schedule()
  // The switch comes while u1's request is open: its answer is dropped, and both the waiting
  // `runFresh` and the timer end in `run('u1')`, which gives null.
  signedIn.as = 'u2'
  await answer('of u1')
  await vi.advanceTimersByTimeAsync(600)
  expect([await results, send.mock.calls.length, apply.mock.calls]).toEqual([[null, null], 1, []])
})
