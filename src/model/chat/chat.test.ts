import { expect, test } from 'vitest'
import { formatChatListTime, messagePreviewText, readMessageCard } from './chat-messages'
import { normalizeCsConfig, normalizeQuickReplyBundle } from './cs-config'

test('previews, times and cards that are none', () => {
  expect(messagePreviewText({ type: 'text', content: '好'.repeat(81) }, 'en')).toBe(`${'好'.repeat(80)}…`)
  expect(messagePreviewText({ type: 'audio', content: '3' }, 'zh-Hans')).toBe('[语音]')
  const times = ['2026-09-11T09:05', '2026-09-10T09:05', 'soon']
  expect(times.map(time => formatChatListTime(time, new Date(2026, 8, 11)))).toEqual(['09:05', '09-10 09:05', ''])
  expect(readMessageCard({ content: 'hello', imageUrl: '' }, 'en')).toEqual({
    title: 'hello',
    record: null,
    display: null,
  })
})

test('quick replies without words are dropped, and keep their place in the count', () => {
  const { categories, usage } = normalizeQuickReplyBundle({
    categories: [
      { title: ' ', replies: [{ content: 'a' }] },
      { title: 'b', replies: [{ content: ' ' }, { contentEn: 'c' }] },
    ],
    usage: { x: { count: -3 } },
  })
  expect(categories).toMatchObject([
    { title: 'b', sortOrder: 2, replies: [{ content: '', contentEn: 'c', sortOrder: 2 }] },
  ])
  expect(usage).toEqual({ x: { count: 0, lastUsedAt: null } })
})

test.each([
  [null, { agentUid: 12, days: { fri: { mode: 'online' }, sat: { mode: 'rest' } } }],
  [
    { enabled: 'false', agentUid: '' },
    { enabled: true, agentUid: 12, days: { fri: { mode: 'rest' } } },
  ],
  [
    { agentUid: 'x', displayAvatarUrl: ' ' },
    { agentUid: null, displayAvatarUrl: null },
  ],
  [
    { mon: { mode: 'online', startTime: '7:5', endTime: '25:00' } },
    { days: { mon: { startTime: '09:00', endTime: '23:00' } } },
  ],
])('settings of %j', (stored, expected) => {
  expect(normalizeCsConfig(stored, 12)).toMatchObject(expected)
})
