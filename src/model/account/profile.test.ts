import { expect, test } from 'vitest'
import { isProfileIncomplete } from './completeness'
import { clipToDisplayWidth, exceedsNicknameWidth } from './nickname'

test('Chinese characters count twice in a nickname, and none is cut in half', () => {
  const names = ['林'.repeat(16), '林'.repeat(17), 'a'.repeat(33), '🙂'.repeat(32), '𠮷'.repeat(17)]
  expect(names.map(exceedsNicknameWidth)).toEqual([false, true, true, false, true])
  expect(clipToDisplayWidth(`${'林'.repeat(15)}a林b`)).toBe(`${'林'.repeat(15)}a`)
})

test.each([
  ['用户738', 'a.png', true],
  ['User 599982', 'a.png', true],
  ['微信用户', 'a.png', true],
  [' ', 'a.png', true],
  ['用户a', { key: 'avatars/a.png' }, false],
  ['林晓雯', { key: ' ' }, true],
  ['林晓雯', undefined, true],
])('a profile named "%s" with the picture %o is incomplete: %s', (nickName, avatarUrl, expected) => {
  expect(isProfileIncomplete({ nickName, avatarUrl })).toBe(expected)
})
