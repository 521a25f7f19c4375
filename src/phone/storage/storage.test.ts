import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { storage } from './storage'
import { isPlain } from './value-table'

test('what is stored and what is read never change each other', () => {
  const draft = reactive({ names: ['Mei'], at: new Date(5), bytes: new Uint8Array([1, 2]), note: undefined, save() {} })
  expect(storage.set('draft', draft)).toBe(true)
  draft.names.push('Ann')
  storage.get<{ names: string[] }>('draft')!.names.push('Bo')
  const stored = storage.get<object>('draft')!
  expect(stored).toEqual({ names: ['Mei'], at: new Date(5), bytes: new Uint8Array([1, 2]) })
  expect(Object.keys(stored)).toEqual(['names', 'at', 'bytes'])
})

test('a value that contains itself is refused, and the old one stays', () => {
  const list: unknown[] = []
  list.push(list)
  storage.set('list', [1])
  expect(storage.set('list', list)).toBe(false)
  expect(storage.get('list')).toEqual([1])
})

test('only values that text can hold rest as text', () => {
  expect(isPlain({ a: ['x', 1, null, { b: false }] })).toBe(true)
  for (const value of [new Date(), [NaN], { a: new Uint8Array(1) }, [undefined], 5n]) expect(isPlain(value)).toBe(false)
})
