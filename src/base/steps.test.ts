/*
 * Checks that lists survive writing and stepwise reading unchanged, and that long work lets timers
 * run in between.
 */
import { expect, test } from 'vitest'
import { mapInSteps, parseInSteps, writeInLines } from './steps'

const read = (text: string) => parseInSteps(new Blob([text]))

test('a long list in lines is plain JSON, and is read in steps as it is in one go', async () => {
  // The note holds text that looks like the framing around the items, but JSON escapes its line
  // break, so no raw one occurs inside an item. The empty list is the other edge.
  for (const list of [[{ note: 'a\n,"list":[\n]}' }, '校'.repeat(200_000)], ['x,'], []]) {
    const text = writeInLines(
      { revision: 'r' },
      list.map(item => JSON.stringify(item)),
    ).join('')
    expect(JSON.parse(text)).toEqual({ revision: 'r', list })
    expect(await read(text)).toEqual({ revision: 'r', list })
  }
  const value = { list: [{ id: 1 }], next: null }
  for (const space of [0, 2]) expect(await read(JSON.stringify(value, null, space))).toEqual(value)
  await expect(read('{"list":[\n{\n]}')).rejects.toThrow()
})

test('other work gets its turn during a long one', async () => {
  let turns = 0
  const timer = setInterval(() => turns++)
  const busyFor = (ms: number) => {
    // Blocks the thread on purpose: the timer can fire only if `mapInSteps` gives way during these
    // 120 ms.
    for (const end = performance.now() + ms; performance.now() < end;);
    return ms
  }
  expect(await mapInSteps(Array(60).fill(2), busyFor)).toHaveLength(60)
  clearInterval(timer)
  expect(turns).toBeGreaterThan(0)
})
