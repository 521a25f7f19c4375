import { expect, test } from 'vitest'
import { editsBetween, readFormEdits, withEdits } from './form-edits'

const day = (id: string, text: string) => ({ id, text })
const trip = {
  title: '萤火虫',
  region: '雪兰莪',
  content: { intro: '', phone: '' },
  days: [day('a', 'A'), day('b', 'B')],
}

test('unsaved edits come back over what others have saved meanwhile, and nothing else does', () => {
  const edited = {
    ...trip,
    title: '夜游',
    content: { intro: '看萤火虫', phone: '' },
    days: [day('b', 'B'), day('a', 'mine')],
  }
  const edits = editsBetween(trip, edited)!
  const savedMeanwhile = {
    title: 'theirs',
    region: '瓜雪',
    content: { intro: '', phone: '+60' },
    days: [day('a', 'A'), day('b', 'theirs'), day('c', 'new')],
  }
  expect(withEdits(savedMeanwhile, readFormEdits(structuredClone(edits))!)).toEqual({
    title: '夜游',
    region: '瓜雪',
    content: { intro: '看萤火虫', phone: '+60' },
    days: [day('b', 'theirs'), day('a', 'mine'), day('c', 'new')],
  })
  expect(editsBetween(trip, structuredClone(trip))).toBeNull()
})

test('the fields that earlier versions of the app have kept still come back', () => {
  expect(withEdits(trip, readFormEdits<typeof trip>({ region: '瓜雪' })!)).toEqual({ ...trip, region: '瓜雪' })
})
