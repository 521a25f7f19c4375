/*
 * Runs built-in questions through the editor's path without a server: cards are made from
 * questions, forms from cards, and the changes to send from two forms. What matters is which
 * fields end up in those changes, since options drawn for a preview must not be stored as if
 * someone had written them. Two further tests pin down the text that is copied for correction and
 * the import command of a band. All questions come from one shared slice, which also supplies the
 * wrong answers of the previews, so the tests copy a question before altering it.
 */
import { expect, test } from 'vitest'
import { CEFR_BAND_TABLE } from '@/model/level-test/bands'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { defaultBankCategories } from '@/model/level-test/categories'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import { importCommandOf } from './bands/band-form'
import { keptEditsOf, questionChangesOf, questionFormOf, type QuestionForm } from './editor/question-form'
import { formatQuestionsForCopy, toCardRecords } from './questions/question-cards'

const categories = defaultBankCategories()
const family = BUILT_IN_BANK_BY_KEY.get('5-below')!.questions.slice(0, 12)

test.each(['5-below', '7-8'])('saving a previewed question of %s stores nothing of the preview', ageKey => {
  const cards = toCardRecords(family, { ageKey, categories, params: sectionParamsForAgeKey(ageKey, {}) })
  for (const card of cards) {
    const opened = questionFormOf(card, ageKey, categories)
    // An untouched form compared with itself must give no changes at all, even though its options
    // may come from a preview.
    expect(questionChangesOf(opened, opened, ageKey)).toEqual({})
    expect(questionChangesOf({ ...opened, explain: 'new' }, opened, ageKey)).toEqual({ explain: 'new' })
  }
})

test('a new word drops the old options, and a new option brings its question and answer along', () => {
  const change = (ageKey: string, fields: Partial<QuestionForm>) => {
    const cards = toCardRecords(family, { ageKey, categories, params: sectionParamsForAgeKey(ageKey, {}) })
    const opened = questionFormOf(cards[0]!, ageKey, categories)
    return questionChangesOf({ ...opened, ...fields }, opened, ageKey)
  }
  // The stem field holds the word here, so "Aunt" is lowercased into both `vocabWord` and
  // `listenText`. A new word without fixed options also brings in the bare texts, hence the empty
  // options.
  expect(change('5-below', { stem: 'Aunt' })).toMatchObject({ vocabWord: 'aunt', listenText: 'aunt', options: [] })
  expect(change('7-8', { options: ['mum', 'cat', 'dog'], answer: 0 })).toMatchObject({
    stem: 'Listen and choose the right word.',
    options: ['mum', 'cat', 'dog'],
    answer: 0,
  })
  // Only the spoken text differs while the word stays, so the three options on the screen must be
  // stored with it.
  const { options } = change('7-8', { listenText: 'my mum' })
  expect(options).toHaveLength(3)
  // Word and spoken text change together, so the options on the screen no longer fit and are left
  // out.
  const another = { vocabWord: 'aunt', listenText: 'aunt' }
  expect(change('7-8', another)).toEqual(another)
})

test('options that were left unsaved come back with their right answer', () => {
  const settings = { ageKey: '7-8', categories, params: sectionParamsForAgeKey('7-8', {}) }
  const before = questionFormOf(toCardRecords(family, settings)[0]!, '7-8', categories)
  const { options, answer } = before
  // Overwrites a wrong option and leaves the right one alone: with answer 2, for instance, (2 + 1)
  // % 3 gives slot 0. The answer is thus unedited, yet must be kept.
  const form = { ...before, options: options.with((answer + 1) % 3, 'aunt') }
  expect(keptEditsOf({ form, before })).toEqual({ options: form.options, answer })
  expect(keptEditsOf({ form: { ...before, explain: 'new' }, before })).toEqual({ explain: 'new' })
})

test('questions are copied in the order of the sections', () => {
  // The reading question is handed in first and comes out second, behind the speaking one. Its
  // answer 1 becomes the letter B, and the empty explanation yields no line.
  const withOptions = { ...family[2]!, seq: 7, category: '', explain: '', options: ['dad', 'mum', 'baby'], answer: 1 }
  expect(formatQuestionsForCopy([withOptions, { ...family[1]!, explain: '' }]).split('\n')).toEqual([
    '1. [口语] #— · prea1-speaking-1',
    '分类：人物相关 · 家庭成员',
    '提问：Who is this?',
    '单词：mum',
    '',
    '2. [阅读] #7 · prea1-reading-1',
    '题干：mum',
    'A.dad B.mum C.baby',
    '答案：B',
  ])
})

test('no field of a band adds a command to the import command', () => {
  const band = CEFR_BAND_TABLE[5]!
  // The line break in the label is dropped, so all of the label stays within the comment line of
  // the command. A bank key with other characters in it gives no command at all.
  expect(importCommandOf(band, '九岁\nrm -r')).toMatch(/import-cefr-banks\.py" 9-10\n# 桌面 TXT：九岁rm -r\.txt$/)
  expect(importCommandOf({ ...band, bankKey: '9-10; rm' }, '')).toBe('')
})
