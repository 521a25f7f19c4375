import { expect, test } from 'vitest'
import { editsBetween, withEdits } from './form-edits'

test('unsaved edits come back over what others have saved meanwhile', () => {
  const trip = { title: '萤火虫', region: '雪兰莪', content: { intro: '', phone: '' } }
  const edits = editsBetween(trip, { ...trip, title: '夜游', content: { intro: '看萤火虫', phone: '' } }, 'content')
  const savedMeanwhile = { ...trip, region: '瓜雪', content: { intro: '', phone: '+60' } }
  expect(withEdits(savedMeanwhile, edits, 'content')).toEqual({
    title: '夜游',
    region: '瓜雪',
    content: { intro: '看萤火虫', phone: '+60' },
  })
  expect(editsBetween(trip, structuredClone(trip), 'content')).toEqual({})
})
