/*
 * Checks the level test's rules by running its modules on the banks that come with the app,
 * without mocks. The tests share one default category tree and fetch questions by bank key, while
 * papers are assembled from copies marked as approved. Where letters are drawn at random, the
 * tests check the shape of the text or repeat the draw 60 times. Several expected numbers count
 * words and pictures, so a change of the word lists can require a change here.
 */
import { expect, test } from 'vitest'
import { CEFR_BAND_TABLE } from './bands'
import { BUILT_IN_BANK_BY_KEY } from './banks/built-in-banks'
import { defaultBankCategories, resolveQuestionSubCategoryId, sortCategoryTags } from './categories'
import { isBetweenHoursOf, nearestHourAmong } from './dial'
import { gradeWithSpeakingBonus, letterGradeForScore } from './grades'
import { assembleCefrPaper } from './paper/assembly'
import { completeExamQuestion } from './paper/completion'
import { nextPictureHintCandidate, optionPictureHints, pictureHintCandidates } from './pictures/picture-hints'
import { cleanQuestionStem } from './question-texts'
import { normalizeLinkedBankRatio, normalizeSectionParams, sectionParamsForAgeKey } from './section-params'

const categories = defaultBankCategories()
const questionsOf = (key: string) => BUILT_IN_BANK_BY_KEY.get(key)!.questions
/**
 * Marks copies, so the shared bank stays unchanged for the other tests.
 */
const approvedOf = (key: string) => questionsOf(key).map(question => ({ ...question, auditApproved: true }))

// The columns are words, different spoken questions and drawn pictures. In the last bank each word
// has a question of its own; in the first, 99 words share 13.
test.each([
  ['5-below', 99, 13, 18],
  ['5-6', 123, 19, 0],
  ['6-7', 140, 140, 33],
])(
  'the bank %s has its words, questions and drawings, and no word looks like its neighbour',
  (key, words, asked, drawn) => {
    const spoken = questionsOf(key).filter(question => question.section === 'speaking')
    expect(spoken).toHaveLength(words)
    expect(new Set(spoken.map(question => question.stem)).size).toBe(asked)
    expect(spoken.filter(question => question.imageHint?.startsWith('/static/'))).toHaveLength(drawn)
    // Comparing with an empty list makes a failure print the questions that lack a picture.
    expect(spoken.filter(question => !question.imageHint)).toEqual([])
    // A picture may recur in another sub-category, but two words of the same one sharing it would
    // make the set smaller than the word count.
    expect(new Set(spoken.map(each => resolveQuestionSubCategoryId(each, categories) + each.imageHint)).size).toBe(
      words,
    )
  },
)

test('the dial gives ties to the earlier band, and has no in-between before twelve', () => {
  // 15 is equally far from 12 and 1 o'clock, 345 from 12 and 11, and 45 from 1 and 2. -30 is the
  // same angle as 330.
  expect([15, 345, 45, 46, -30].map(angle => nearestHourAmong(CEFR_BAND_TABLE, angle))).toEqual([12, 12, 1, 2, 11])
  // 36 is within 6 degrees of 1 o'clock and 37 is just outside. 10 and 350 both lie 10 degrees
  // from twelve, but only the one after it counts as between. 340 is nearest to 11.
  expect([36, 37, 10, 350, 340].filter(angle => isBetweenHoursOf(CEFR_BAND_TABLE, angle))).toEqual([37, 10, 340])
})

test('grades round first, and only a full score earns a bonus', () => {
  expect([95.4, 95.5, 50.4, 50.5, 101].map(letterGradeForScore)).toEqual(['A', 'A+', 'F', 'E', 'F'])
  // 949 points miss the 950 for "SS", and 97.5 rounds to 98, which is short of a full score.
  expect(
    [gradeWithSpeakingBonus(100, 949), gradeWithSpeakingBonus(97.5, 1000)].map(each => each.speakingBonus),
  ).toEqual(['S', ''])
})

test('imported texts lose their markers and find their category', () => {
  expect(cleanQuestionStem('[A1] Listen: a cat (Q3) ·变体2')).toBe('a cat')
  // In order: older names for both parts, a numeral prefix with another separator, an unknown
  // sub-category id rescued by its name, an id that wins over a differing name, and a lone
  // sub-category name, which is read as a main name and finds nothing.
  const placed = [
    { category: '外形感受 · 五官肢体' },
    { category: '三、饮食吃喝|水果' },
    { categoryId: 'cat-default-8', subCategoryId: 'sub-default-8-3', subCategory: '景物' },
    { subCategoryId: 'sub-default-12-3', subCategory: '科技常识' },
    { category: '身体部位' },
  ].map(question => resolveQuestionSubCategoryId(question, categories).replace('sub-default-', ''))
  expect(placed).toEqual(['2-1', '4-1', '8-1', '12-3', ''])
  const tags = ['其他', '一百二十、', '十二、', '二、'].map(label => ({ label, count: 1 }))
  expect(sortCategoryTags(tags).map(tag => tag.label)).toEqual(['二、', '十二、', '一百二十、', '其他'])
})

test('settings of earlier versions are read, and the youngest always answer by pictures', () => {
  // An earlier shape, with `fillMode` as a single string. Listening and reading are absent, so
  // their expected modes don't come from the stored settings.
  const stored = { speaking: { imageTarget: 'answer', hasOptions: '1' }, writing: { fillMode: 'double' } }
  expect(sectionParamsForAgeKey('5-6', stored)).toMatchObject({
    listening: { optionMode: 'image' },
    speaking: { promptMode: 'text', hasOptions: false },
    reading: { formatMode: 'text_image' },
    writing: { fillModes: ['double'] },
  })
  // 1 to 7 is 12.5 and 87.5 percent, and both round up. A blank counts as 0 beside 40, and a value
  // that is no pair leaves everything to the bank itself.
  const ratios = [{ current: 1, linked: 7 }, { current: '', linked: 40 }, 'half'].map(normalizeLinkedBankRatio)
  expect(ratios.map(Object.values)).toEqual([
    [13, 88],
    [0, 100],
    [100, 0],
  ])
})

test('a word finds its picture by its stem, and options get different ones', () => {
  expect(pictureHintCandidates('Tomatoes')).toEqual(['🍅'])
  expect(pictureHintCandidates('passion-fruit')).toEqual(['/static/cefr-vocab/fruits/passion-fruit.png'])
  expect([pictureHintCandidates('zzz', '水果'), pictureHintCandidates('', '服饰')]).toEqual([['🖼️'], ['👕', '👗']])
  expect(optionPictureHints(['home', 'house'])).toEqual(['🏠', '🏡'])
  // The picture in use, 🌸, is passed over at all three ticks, though neighbouring ticks may give
  // the same one.
  expect([0, 1, 2].map(tick => nextPictureHintCandidate('flower', '', [], 0, { current: '🌸', tick }))).toEqual([
    '🌼',
    '🌼',
    '🌷',
  ])
})

// Gaps can fall on different letters, so the patterns fix only the shape of the stem, and the
// number beside them says how many letters are missing.
test.each([
  [{ fillModes: ['double'], caseMode: 'capitalize' }, /^补全单词：[A_]( [a-z_]){4}$/, 2, /^[A-Z] [A-Z]$/],
  [{ fillModes: ['multi'] }, /^补全单词：[a_]( [a-z_]){4}$/, 4, /^apple$/],
  [{ manualInput: true }, /^拼写单词：[a-z_]{5}$/, 1, /^$/],
])('writing with %o', (writing, stem, gaps, rightOption) => {
  const pool = questionsOf('5-below')
  const apple = pool.find(question => question.section === 'writing' && question.vocabWord === 'apple')!
  const question = completeExamQuestion(apple, pool, categories, normalizeSectionParams({ writing }))
  expect(question.stem).toMatch(stem)
  expect(question.gapIndices).toHaveLength(gaps)
  // An option missing at the answer's index is read as "", which is what the typed row expects.
  expect(question.options[question.answer] ?? '').toMatch(rightOption)
})

test('speaking is recorded where its options are switched on but none are stored', () => {
  const own = { questions: approvedOf('6-7'), cap: 0 }
  const params = normalizeSectionParams({ speaking: { hasOptions: true } })
  // The stored speaking questions have no options. If they were passed over for that, the section
  // would stay empty and the paper couldn't be full.
  expect(assembleCefrPaper({ own, categories, params }).isFullPaper).toBe(true)
})

test('only letters are missing from a phrase', () => {
  const words = { ...questionsOf('5-6').find(({ section }) => section === 'writing')!, vocabWord: 'ice cream' }
  for (const fillModes of [['single'], ['double']]) {
    const params = normalizeSectionParams({ writing: { fillModes } })
    const draws = Array.from({ length: 60 }, () => completeExamQuestion(words, [], categories, params))
    // Index 3 of "ice cream" is the space.
    expect(draws.filter(each => each.gapIndices!.includes(3))).toEqual([])
    expect(draws.flatMap(each => each.options).filter(each => !/^[a-z]( [a-z])?$/.test(each))).toEqual([])
  }
})

test('a missing letter has one right answer', () => {
  const dad = questionsOf('5-below').find(({ section, vocabWord }) => section === 'writing' && vocabWord === 'dad')!
  const draws = Array.from({ length: 60 }, () => completeExamQuestion(dad, [], categories, normalizeSectionParams({})))
  // Keeps only the draws that lack the middle letter. "d_d" could also be "did" or "dud", so i and
  // u must not be offered beside a.
  const offered = draws.filter(each => each.fillDisplay === 'd_d').flatMap(each => each.options)
  expect([...new Set(offered)].sort()).toEqual(['a', 'd', 'e'])
})

test('a paper keeps to the cap and the linked share, and passes over words without options', () => {
  const sources = { categories, params: normalizeSectionParams({}) }
  const own = { questions: approvedOf('5-below'), cap: 4 }
  // The cap leaves 4 own questions in each of four sections, 16 in all. The linked bank adds 12
  // and doesn't fill the places that the cap leaves open, so 12 of 40 are missing.
  const mixed = assembleCefrPaper({ ...sources, own, linked: { questions: approvedOf('5-6'), cap: 0, share: 25 } })
  const isOwn = (question: { poolId: string }) => /^prea1-\w+-[1-4]$/.test(question.poolId)
  expect([mixed.questions.filter(isOwn).length, mixed.questions.length, mixed.missingCount]).toEqual([16, 28, 12])

  // With a single word in the pool there is nothing to build listening and reading options from.
  // The two questions that remain are numbered from 1 without gaps.
  const lonely = approvedOf('5-6').filter(question => question.vocabWord === 'salt')
  const short = assembleCefrPaper({ ...sources, own: { questions: lonely, cap: 0 } })
  expect(short.questions.map(question => [question.id, question.section])).toEqual([
    [1, 'speaking'],
    [2, 'writing'],
  ])
})
