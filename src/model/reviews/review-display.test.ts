import { expect, test } from 'vitest'
import { resolveReviewDisplayText, truncateReviewText } from './review-text'
import { reviewGoBtnSub, reviewGoBtnTitle, reviewWriteStep } from './write-button'

const times = (text: string, count: number) => text.repeat(count)

test.each([
  ['120 characters stay whole', times('😀', 120), null],
  ['121 are folded', times('好', 121), `${times('好', 120)}…`],
  ['a word is not split', `${times('a', 99)} ${times('b', 30)}`, `${times('a', 99)}…`],
  ['unless it begins too early', `${times('a', 59)} ${times('b', 70)}`, `${times('a', 59)} ${times('b', 60)}…`],
  ['punctuation at the cut goes', `${times('好', 119)}，再见`, `${times('好', 119)}…`],
  ['unless too little is left', `好${times('！', 130)}`, `好${times('！', 119)}…`],
])('folding: %s', (_, text, folded) => expect(truncateReviewText(text)).toBe(folded))

test.each([
  ['老师很好 nice', 'Good', 'en', null, 'Good'],
  ['老师很好 nice', 'Good', 'zh-Hans', null, '老师很好 nice'],
  ['Good 老师', '很好', 'zh-Hans', null, '很好'],
  ['Good 老师', '很好', 'zh-Hans', false, 'Good 老师'],
  ['很好', '  ', 'en', true, '很好'],
])('"%s" with the translation "%s" in %s, choice %s', (content, contentTranslated, locale, choice, shown) => {
  expect(resolveReviewDisplayText({ content, contentTranslated, contentLang: 'en' }, locale, choice).text).toBe(shown)
})

test.each([
  [{ ok: true }, '写评价', '点击选择星级', {}],
  [{}, '写评价', '点击选择星级', { refusal: '暂不可评价' }],
  [
    { reason: 'PENDING', canEditReview: true },
    '已发表评价',
    '评价全球同步更新中...',
    { refusal: expect.stringContaining('耐心等待') },
  ],
  [
    { canEditReview: true, editReviewId: 7, rejectReasonLabel: '广告' },
    '修改评价',
    '未通过：广告',
    { mode: 'edit', reviewId: 7 },
  ],
  [
    { canFollowup: true, followupReviewId: 8, followupDaysLeft: 5 },
    '追加评价',
    '约 5 天',
    { mode: 'followup', reviewId: 8 },
  ],
  [{ reason: 'COOLDOWN', cooldownDaysLeft: 12 }, '写评价', '12 天后', { refusal: expect.stringContaining('12 天后') }],
  [{ reason: 'DAILY_REVIEW_LIMIT' }, '写评价', '点击选择星级', { refusal: '今天评价次数已达上限' }],
])('the write button for %j', (eligibility, title, subtitle, step) => {
  expect(reviewGoBtnTitle(eligibility)).toBe(title)
  expect(reviewGoBtnSub(eligibility)).toContain(subtitle)
  expect(reviewWriteStep(eligibility)).toEqual(step)
})
