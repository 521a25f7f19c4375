/*
 * Drives `openPushLine` with fake timers and a mocked socket, whose recorded events let the test
 * open and lose connections by hand.
 */
import { expect, test, vi } from 'vitest'
import type { SocketEvents } from '../network/socket'
import { openPushLine } from './push-line'

const sockets = vi.hoisted<SocketEvents[]>(() => [])

vi.mock('../network/socket', () => ({
  openSocket(_url: string, events: SocketEvents) {
    sockets.push(events)
    // Closing reports back at once, so `hangUp` has to mark the end before it closes, or another
    // timer would start.
    return { send() {}, close: () => events.onClose?.(1000, '') }
  },
}))

test('a lost line is taken up again after longer and longer pauses, and never after it was hung up', () => {
  vi.useFakeTimers()
  vi.stubGlobal('location', { origin: 'https://tarnwell.example' })
  const hangUp = openPushLine('id', () => {})
  const lose = () => sockets.at(-1)!.onClose?.(1006, '')

  lose()
  vi.advanceTimersByTime(2_000)
  expect(sockets.length).toBe(2)
  lose()
  vi.advanceTimersByTime(2_000)
  expect(sockets.length).toBe(2)
  vi.advanceTimersByTime(2_000)
  expect(sockets.length).toBe(3)

  // Two losses have doubled the pause to 8 seconds; opening sets it back to 2.
  sockets.at(-1)!.onOpen?.()
  lose()
  vi.advanceTimersByTime(2_000)
  expect(sockets.length).toBe(4)

  hangUp()
  vi.advanceTimersByTime(600_000)
  expect(sockets.length).toBe(4)
})
