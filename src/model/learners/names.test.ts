/*
 * Pins down how a learner's name is shown, checked and asked for. The first table runs each
 * profile through both display functions, so masking, revealing and the choice of script are
 * compared on the same input. The other tests follow the form: what counts as a valid Chinese
 * name, when an English one is enough, and which field gets marked as required.
 */
import { expect, test } from 'vitest'
import { chineseNameToPinyin } from '../text/pinyin'
import { learnerProfileDisplayName } from './display-name'
import { learnerProfilePlainName, requiredName, validateChineseName, validateLearnerName } from './names'

// The last three columns are the masked, the revealed and the plain name. One star stands for each
// character of the surname, so 欧阳 gives two. In an English locale 吕小明 turns into pinyin for
// display, while the plain name stays in Chinese characters.
test.each([
  ['陈思齐', '', 'zh-Hans', '*思齐', '陈思齐', '*思齐'],
  ['欧阳娜娜', 'Nana', 'zh-Hans', '**娜娜', '欧阳娜娜', '**娜娜'],
  ['吕小明', '', 'en', '* · XIAOMING', 'LYU · XIAOMING', '*小明'],
  ['陈思齐', 'Siqi', 'en', 'Siqi', 'Siqi', 'Siqi'],
  ['Anna', '', 'en', 'ANNA', 'ANNA', 'Anna'],
  ['', 'Mia Fraser', 'zh-Hans', 'Mia Fraser', 'Mia Fraser', 'Mia Fraser'],
  ['', '', 'en', '未命名', '未命名', '未命名'],
])('"%s" / "%s" in %s is shown as %s', (nameZh, nameEn, locale, masked, revealed, plain) => {
  // The stored mode is left empty because the locale passed in below decides the script.
  const profile = { nameZh, nameEn, nameDisplayMode: '' } as const
  expect(learnerProfileDisplayName(profile, chineseNameToPinyin, false, locale)).toBe(masked)
  expect(learnerProfileDisplayName(profile, chineseNameToPinyin, true, locale)).toBe(revealed)
  expect(learnerProfilePlainName(profile, false, locale)).toBe(plain)
})

test('a Chinese name has two to four characters', () => {
  // Each result shrinks to true or its message, so one array compares all five cases.
  const messages = [' ', 'Anna', '陈', '陈思', '欧阳娜娜娜'].map(validateChineseName).map(it => it.ok || it.message)
  // "Anna" has four characters and would pass the length limits, so its message shows that the
  // script is checked as well.
  expect(messages).toEqual(['请填写中文名', '中文名请使用汉字', '中文名至少 2 个字', true, '中文名最多 4 个字'])
})

// A Chinese name that has been typed is checked even where the English one would do, which is why
// "陈" with "Mia" fails. An ID card makes the Chinese name compulsory.
test.each([
  ['', 'Mia', '', true],
  ['', '', '', false],
  ['', 'Mia', '110101201604121234', false],
  ['陈', 'Mia', '', false],
])('the names "%s" and "%s" with the ID card "%s" are enough: %s', (nameZh, nameEn, idCardNo, isEnough) => {
  expect(validateLearnerName({ nameZh, nameEn, idCardNo }).ok).toBe(isEnough)
})

// With all fields blank the locale decides which name is asked for. The empty result in the last
// row means that "Mia" already suffices and nothing is marked.
test.each([
  ['', '', '', 'en', 'en'],
  ['', 'Mia', '', 'en', 'en'],
  ['陈思', '', '', 'en', 'zh'],
  ['', 'Mia', '110101201604121234', 'en', 'zh'],
  ['', '', '', 'zh-Hans', 'zh'],
  ['', 'Mia', '', 'zh-Hans', ''],
])('"%s" / "%s" with the ID card "%s": a form in %s requires "%s"', (nameZh, nameEn, idCardNo, locale, required) => {
  expect(requiredName({ nameZh, nameEn, idCardNo }, locale)).toBe(required)
})
