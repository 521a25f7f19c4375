import { expect, test, vi } from 'vitest'
import { Allowance } from './allowance'
import { Background } from './background'

const hashing = new Background<typeof import('../account/passwords')>(
  new URL('../account/passwords.ts', import.meta.url),
)

test('whoever asks for much waits, and nobody else', async () => {
  const done: string[] = []
  const hash = (...caller: [address: string, account: string]) =>
    hashing.run(caller, 'hashPassword', 'x').then(() => void done.push(caller.join('/')))
  const greedy = Array.from({ length: 11 }, () => hash('school', 'greedy'))
  expect(() => hash('school', 'greedy')).toThrow('Too many requests')
  await Promise.all([...greedy, hash('school', 'parent'), hash('home', 'parent')])
  expect(done.slice(0, 4)).toEqual(['school/greedy', 'school/greedy', 'home/parent', 'school/parent'])
})

test('a fault ends the piece of work alone', async () => {
  await expect(hashing.run([''], 'isPassword', 'x', 'no hash')).rejects.toThrow()
  expect(await hashing.run([''], 'isPassword', 'x', await hashing.run([''], 'hashPassword', 'x'))).toBe(true)
})

test('work that never ends is given up, and the next begins', async () => {
  type Loops = { loop(): void; add(a: number, b: number): number }
  const loops = 'export const loop = () => { for (;;); }; export const add = (a, b) => a + b'
  const background = new Background<Loops>(new URL(`data:text/javascript,${encodeURIComponent(loops)}`))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const [endless, sum] = [background.run([''], 'loop'), background.run([''], 'add', 1, 2)]
  vi.advanceTimersByTime(60_000)
  await expect(endless).rejects.toMatchObject({ status: 400, code: 'TOOK_TOO_LONG' })
  expect(await sum).toBe(3)
  vi.useRealTimers()
})

test('an allowance is for each caller, and fills up again', () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const allowance = new Allowance(100, 1000)
  expect([allowance.take('a', 90), allowance.take('b', 90)]).toEqual([0, 0])
  expect(allowance.take('a', 90)).toBeCloseTo(800)
  vi.advanceTimersByTime(801)
  expect(allowance.take('a', 90)).toBe(0)
  vi.useRealTimers()
})
