import { expect, test } from 'vitest'
import { isSameValue, layChangesOver } from './changes'

const teachers = [
  { id: 1, name: 'Amy', years: 3 },
  { id: 2, name: 'Ben' },
]
const ann = { name: 'Ann', phone: '1', from: 'MYS', photo: 'a' }
const ben = { name: 'Ben', phone: '1', from: 'CHN', photo: 'b' }

test.each([
  ['nothing', { a: 1 }, { a: 2, b: 3 }, { a: 1 }, { a: 2, b: 3 }],
  ['different fields', { a: 1, b: 1 }, { a: 2, b: 1 }, { a: 1, b: 5 }, { a: 2, b: 5 }],
  ['the same field', { a: 1 }, { a: 2 }, { a: 3 }, { a: 3 }],
  [
    'a field inside of a record',
    { c: { x: 1, y: 1 } },
    { c: { x: 2, y: 1 } },
    { c: { x: 1, y: 2 } },
    { c: { x: 2, y: 2 } },
  ],
  ['a removed field', { a: 1, b: 1 }, { a: 1, b: 1, c: 1 }, { a: 1 }, { a: 1, c: 1 }],
  ['texts of a list', ['a', 'b'], ['a', 'b', 'c'], ['b', 'd'], ['b', 'c', 'd']],
  ['places of a gallery', ['x', '', ''], ['y', '', ''], ['x', '', 'z'], ['y', '', 'z']],
  ['a list without a version before it', undefined, [{ id: 1 }], [{ id: 2 }], [{ id: 1 }, { id: 2 }]],
  [
    'things of a list',
    teachers,
    [{ id: 1, name: 'Amy Tan', years: 3 }, { id: 2, name: 'Ben' }, { id: 3 }],
    [{ id: 1, name: 'Amy', years: 4 }, { id: 4 }],
    [{ id: 1, name: 'Amy Tan', years: 4 }, { id: 3 }, { id: 4 }],
  ],
  [
    'the order of a list',
    teachers,
    [teachers[0], { id: 2, name: 'Ben Ong' }],
    [teachers[1], teachers[0]],
    [{ id: 2, name: 'Ben Ong' }, teachers[0]],
  ],
  [
    'things without an id',
    [ann, ben],
    [{ ...ann, phone: '2' }, ben, { name: 'Dan' }],
    [{ name: 'Cho' }, { ...ann, name: 'Anne' }, { ...ben, age: 9 }],
    [{ name: 'Cho' }, { ...ann, name: 'Anne', phone: '2' }, { ...ben, age: 9 }, { name: 'Dan' }],
  ],
  [
    'a thing beside a new one that is built like it',
    [{ name: 'Ann', slot: 1, isShown: true, tags: [] }],
    [
      { name: 'Bob', slot: 1, isShown: true, tags: [] },
      { name: 'Ann', slot: 1, isShown: true, tags: [] },
    ],
    [{ name: 'Ann', slot: 2, isShown: true, tags: [] }],
    [
      { name: 'Bob', slot: 1, isShown: true, tags: [] },
      { name: 'Ann', slot: 2, isShown: true, tags: [] },
    ],
  ],
  ['a thing that is gone', [ann, ben], [], [{ ...ann, phone: '2' }, ben], [{ ...ann, phone: '2' }]],
])('who has changed %s loses nobody else’s work', (_, before, newer, own, merged) => {
  expect(layChangesOver<unknown>(newer, before, own)).toEqual(merged)
})

test('equal is what is stored alike', () => {
  expect(isSameValue({ a: 1, b: undefined, c: [{}] }, { c: [{}], a: 1 })).toBe(true)
  expect([isSameValue({ a: 1 }, { a: '1' }), isSameValue([1], [1, 2]), isSameValue({}, [])]).toEqual([
    false,
    false,
    false,
  ])
})
