/*
 * Maps the coercing readers over lists of mixed values, then checks how a field is picked from a
 * record. An input and its expected value are tied only by position, so a new case goes at the
 * same place in both lists.
 */
import { describe, expect, it } from 'vitest'
import { firstPresent, firstText, isRecord, toFlag, toNumber, toText } from './fields'

describe('fields', () => {
  it('reads texts and numbers out of either form, and nothing out of objects', () => {
    expect([' a ', 12, 0, null, undefined, NaN, {}, [1], true].map(toText)).toEqual([
      'a',
      '12',
      '0',
      '',
      '',
      '',
      '',
      '',
      '',
    ])
    // `Number(' ')` would give 0, so blank text must be turned away before the conversion to come
    // out as null.
    expect([' 3.5 ', -2, '', ' ', '3人', null, Infinity, [7], true].map(toNumber)).toEqual([
      3.5,
      -2,
      null,
      null,
      null,
      null,
      null,
      null,
      null,
    ])
    expect([1, '1', true, 0, '0', false, 'yes', null].map(toFlag)).toEqual([
      true,
      true,
      true,
      false,
      false,
      false,
      null,
      null,
    ])
  })

  it('takes the first field that is there', () => {
    const item = { cover_image: null, coverImage: '', title: '  ', name: 'Kuala' }
    // An empty string counts as present and ends the search before `name`, whereas `firstText`
    // passes over blank text.
    expect(firstPresent(item, 'cover_image', 'coverImage', 'name')).toBe('')
    expect(firstText(item, 'title', 'name')).toBe('Kuala')
    expect(firstPresent('text', 'length')).toBeUndefined()
    expect(isRecord([]) || isRecord(null)).toBe(false)
  })
})
