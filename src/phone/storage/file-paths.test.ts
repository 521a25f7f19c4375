import { expect, test } from 'vitest'
import { localPathOf } from './file-paths'

test('every spelling of a local path names the same file', () => {
  const spellings = [
    '_doc/a b/1.jpg',
    '/_doc/a b/1.jpg',
    'file://_doc/a b/1.jpg',
    'file://file:///_doc/a%20b/1.jpg?t=1',
  ]
  for (const path of spellings) expect(localPathOf(path)).toBe('_doc/a b/1.jpg')
  expect(localPathOf('_doc/100%.jpg')).toBe('_doc/100%.jpg')
  for (const path of ['', '/user/_doc/a.jpg', 'https://tarnwell.example/_doc/a.jpg', '_documents/a.jpg', '_doc/']) {
    expect(localPathOf(path)).toBe('')
  }
})
