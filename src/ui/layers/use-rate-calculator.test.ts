/*
 * Types amounts into either currency at a fixed rate, then changes the rate beneath a typed
 * amount.
 */
import { expect, test } from 'vitest'
import { useRateCalculator } from './use-rate-calculator'

test.each([
  ['cny', '100', '153.85'],
  ['myr', '100', '65'],
  ['myr', '1,000', '650'],
  ['cny', '1.95', '3'],
  ['cny', '-5', ''],
  ['myr', 'abc', ''],
] as const)('%s %s is worth "%s"', (currency, text, other) => {
  const { amounts, enter } = useRateCalculator(() => '0.65')
  // Fills both fields first, so that an expected "" proves the old result was cleared.
  enter(currency === 'cny' ? 'myr' : 'cny', '7')
  enter(currency, text)
  expect(amounts[currency === 'cny' ? 'myr' : 'cny']).toBe(other)
})

test('a new rate counts from what was typed, and without one nothing changes', () => {
  let rate: unknown = null
  const { amounts, enter, recalculate } = useRateCalculator(() => rate)
  enter('myr', '10')
  expect(amounts.cny).toBe('')
  rate = 1.7
  recalculate()
  // A rate of 0 converts to "", but 10 is still a valid amount, so the 17 stays.
  rate = 0
  recalculate()
  expect(amounts).toEqual({ cny: '17', myr: '10' })
})
