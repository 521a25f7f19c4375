import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { defineCollection, defineSetting, Documents, type Where } from './documents'

interface Review {
  author: string
  rating: number
  open: boolean
  reply: string | null
}

const Reviews = defineCollection<Review>('reviews', ['author', 'rating'])
const Options = defineSetting('options', { size: 1, names: ['a'] })

const folder = mkdtempSync(join(tmpdir(), 'tarnwell-'))
const file = join(folder, 'test.db')
let db = new Documents(file)
afterAll(async () => {
  await db.close()
  rmSync(folder, { recursive: true })
})

test('documents are found by their fields, in order and by the page', async () => {
  const reviews = db.collection(Reviews)
  for (const [author, rating] of [
    ['Lin', 5],
    ['Zhou', 3],
    ['Lin', 4],
    ["O'Neil", 5],
    ['Lin', 1],
  ] as const) {
    reviews.insert({ author, rating, open: rating > 3, reply: author === 'Zhou' ? 'Thanks' : null })
  }
  const idsOf = (...args: Parameters<typeof reviews.find>) => reviews.find(...args).map(({ id }) => id)

  expect(idsOf({ author: 'Lin' }, { order: '-rating' })).toEqual([1, 3, 5])
  expect(idsOf({}, { order: '-rating', limit: 2, offset: 1 })).toEqual([1, 3])
  expect(idsOf({ open: true, author: ['Lin', "O'Neil"] })).toEqual([1, 3, 4])
  expect(idsOf({ reply: null, id: { gt: 1, lte: 4 } })).toEqual([3, 4])
  expect(reviews.count({ rating: { gte: 4 } })).toBe(3)
  const typed = { containing: { author: 'lIn', reply: 'THANK' }, or: [{ rating: 5 }] }
  expect(idsOf({}, { ...typed, order: '-id', limit: 4 })).toEqual([5, 4, 3, 2])
  const pages = [0, 2, 4].map(offset =>
    reviews.findPageInBackground({ rating: { lt: 5 } }, { ...typed, offset, limit: 2 }),
  )
  expect((await Promise.all(pages)).map(({ found, count }) => [found.length, count])).toEqual([
    [2, 3],
    [1, 3],
    [0, 3],
  ])
  expect(reviews.countBy(['author', 'open'], { rating: 5 })).toEqual([
    { author: 'Lin', open: 1, count: 1 },
    { author: "O'Neil", open: 1, count: 1 },
  ])
  expect(reviews.first({ author: "' OR 1=1 --" })).toBeUndefined()
  expect(() => reviews.find({ author: undefined })).toThrow('author')
  expect(() => reviews.find({ "x') OR 1=1 --": 1 } as Where<Review>)).toThrow('Not a name')
})

test('changes last, and those of a failed transaction leave no trace', async () => {
  const reviews = db.collection(Reviews)
  db.read(Options).names.push('b')
  expect(reviews.update(2, review => (review.rating = 2))).toMatchObject({ id: 2, author: 'Zhou', rating: 2 })
  expect(reviews.update(99, () => {})).toBeUndefined()
  expect(() =>
    db.transaction(() => {
      reviews.delete({})
      db.write(Options, { size: 7, names: [] })
      throw new Error('stop')
    }),
  ).toThrow('stop')
  reviews.delete({ id: 5 })

  await db.close()
  db = new Documents(file)
  const reopened = db.collection(Reviews)
  expect(reopened.find().map(({ rating }) => rating)).toEqual([5, 2, 4, 5])
  expect(reopened.insert({ author: 'Wu', rating: 5, open: true, reply: null }).id).toBe(6)
  expect(db.read(Options)).toEqual({ size: 1, names: ['a'] })
})

test('what was deleted can be read neither in the file nor in its log', () => {
  const notes = db.collection(defineCollection<{ text: string }>('notes'))
  const kept = notes.insert({ text: 'a'.repeat(5000) + 'passport E77' })
  const removed = notes.insert({ text: 'passport E88' })
  const isReadable = () => [file, `${file}-wal`].some(each => /passport E\d\d/.test(readFileSync(each, 'latin1')))
  expect(isReadable()).toBe(true)
  notes.update(kept.id, note => (note.text = 'none'))
  notes.delete({ id: removed.id })
  db.emptyLog()
  expect(isReadable()).toBe(false)
})
