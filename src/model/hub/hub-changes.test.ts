/*
 * Checks which entries hubChanges makes for a fitness item with changes waiting, in what order,
 * and that without has_pending there are none.
 */
import { expect, test } from 'vitest'
import { hubChanges } from './hub-changes'
import { createBlankHubItem, type HubItem } from './hub-items'

test('a moderator reads what is asked for: first whether it goes offline, then each field once', () => {
  const course: HubItem = { ...createBlankHubItem('sport', 'fitness'), title: '拳击', status: 'online', tags: ['室内'] }
  const content = { ...course.content, coach: '阿明', intro: '', classMinCount: '4' }
  // Stored and asked count differ by a trailing space, and no entry is expected for that.
  course.content = { ...course.content, classMinCount: '4 ' }
  const changed = { tags: ['室内', '夜间'], images: ['a.jpg'] }
  const pending_content: Partial<HubItem> = { status: 'offline', ...changed, content }
  expect(hubChanges({ ...course, has_pending: true, pending_content }, 'zh-Hans')).toEqual([
    { label: '申请下线', before: '', after: '' },
    { label: '相册', before: '', after: '' },
    { label: '标签', before: '室内', after: '室内、夜间' },
    { label: '教练', before: '', after: '阿明' },
  ])
  // A new item waits by its status, not by has_pending.
  expect(hubChanges({ ...course, status: 'pending' }, 'en')).toEqual([])
})
