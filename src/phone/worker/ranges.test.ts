import { expect, test } from 'vitest'
import { answerWith } from './ranges'

test('a player gets the part that it asks for', async () => {
  const data = new Blob(['0123456789'], { type: 'audio/wav' })
  const cases: [string | null, number, string, string | null][] = [
    [null, 200, '0123456789', null],
    ['bytes=0-', 206, '0123456789', 'bytes 0-9/10'],
    ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
    ['bytes=8-99', 206, '89', 'bytes 8-9/10'],
    ['bytes=-3', 206, '789', 'bytes 7-9/10'],
    ['bytes=10-', 416, '', 'bytes */10'],
    ['bytes=0-1,4-5', 200, '0123456789', null],
  ]
  for (const [range, status, body, part] of cases) {
    const answer = answerWith(data, range)
    expect([answer.status, await answer.text(), answer.headers.get('content-range')]).toEqual([status, body, part])
  }
})
