/*
 * Takes one server through a bad answer, a good one and another bad one. Each step builds on the
 * rate and the waiting time that the step before has left.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { openTestServer } from '../core/test-server'
import { yuanPerRinggit } from './exchange-rate'

const SOURCE = 'https://rates.example.com/latest?base=MYR'

const answer = (body: unknown) => vi.fn(async () => Response.json(body))

afterEach(() => void vi.unstubAllGlobals())

test('the rate and its day are those of the source, also while that has no answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { api, services } = await openTestServer({ rateSource: SOURCE })
  const ask = async () => (await api.inject({ url: '/exchange-rate/myr-cny' })).json()
  // Only Date is faked, so real timers go on running.
  vi.useFakeTimers({ toFake: ['Date'] })
  const wait = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000)

  // "today" is no date, so the answer is refused and the next try is a minute away.
  vi.stubGlobal('fetch', answer({ date: 'today', rates: { CNY: 1.6 } }))
  expect(await ask()).toMatchObject({ error: 'NO_RATE' })

  wait(2)
  const source = answer({ date: '2026-12-24', rates: { CNY: 1.61234 } })
  vi.stubGlobal('fetch', source)
  // The second request falls within the hour and asks nobody.
  expect([await ask(), await ask()]).toMatchObject(Array(2).fill({ rate: '1.6123', date: '2026-12-24' }))
  expect(source.mock.calls.map(([url]: unknown[]) => url)).toEqual([SOURCE])
  expect(yuanPerRinggit(services.db)).toBe(1.61234)

  // Past the hour the source is asked again, and a missing CNY counts as 0, which is refused.
  wait(61)
  vi.stubGlobal('fetch', answer({ date: '2026-12-25', rates: {} }))
  expect(await ask()).toMatchObject({ date: '2026-12-24' })
  vi.useRealTimers()
})
