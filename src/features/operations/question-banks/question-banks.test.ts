import { expect, test } from 'vitest'
import { CEFR_BAND_TABLE } from '@/model/level-test/bands'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { defaultBankCategories } from '@/model/level-test/categories'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import { importCommandOf } from './bands/band-form'
import { questionChangesOf, questionFormOf } from './editor/question-form'
import { formatQuestionsForCopy, toCardRecords } from './questions/question-cards'

const categories = defaultBankCategories()
const family = BUILT_IN_BANK_BY_KEY.get('5-below')!.questions.slice(0, 12)
const cards = toCardRecords(family, { ageKey: '5-below', categories, params: sectionParamsForAgeKey('5-below', {}) })

test('saving a previewed question as it was opened stores nothing of the preview', () => {
  const saved = cards.slice(0, 4).map(card => questionChangesOf(questionFormOf(card, '5-below', categories), '5-below'))
  expect(saved.map(({ stem, vocabWord, listenText, options }) => [stem, vocabWord, listenText, options])).toEqual([
    ['Listen and choose the right word.', 'mum', 'mum', []],
    ['Who is this?', 'mum', 'Who is this?', []],
    ['请选择图片对应的英语单词', 'mum', undefined, []],
    ['mum', 'mum', undefined, []],
  ])
})

test('questions are copied in the order of the sections', () => {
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
  expect(importCommandOf(band, '九岁\nrm -r')).toMatch(/import-cefr-banks\.py" 9-10\n# 桌面 TXT：九岁rm -r\.txt$/)
  expect(importCommandOf({ ...band, bankKey: '9-10; rm' }, '')).toBe('')
})
