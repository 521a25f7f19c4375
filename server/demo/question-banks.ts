/*
 * Fills the level test: a record for each age band, a bank of questions for each, and the pictures
 * for the words. Questions come from the built-in bank if it has any, and otherwise are made from
 * the word lists of the older bands. `SETTINGS` decides how a band asks, and `AUDIT_STATES` which
 * questions still wait for an administrator.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { CEFR_BAND_TABLE, type CefrBand } from '@/model/level-test/bands'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { questionsOfWord } from '@/model/level-test/banks/word-questions'
import { primaryEmojiOf } from '@/model/level-test/pictures/picture-hints'
import { VOCAB_STATIC_PICTURES } from '@/model/level-test/pictures/picture-tables'
import type { CefrQuestion } from '@/model/level-test/questions'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import { projectDir } from '../core/project'
import type { DemoContent } from '../core/services'
import { approvedNow, Bands, NOT_AUDITED, replaceBank } from '../level-test/bank-records'
import { OLDER_BAND_WORDS } from './level-test/older-bands'

/** A section that is not named asks by pictures and has one letter missing. */
const BY_TEXT = {
  speaking: { promptMode: 'text' },
  reading: { hasOptions: true },
  writing: { promptMode: 'text', fillModes: ['double'] },
}

/**
 * Leaving `params` out is not the same as `{}`: without it the band falls back to `BY_TEXT`, as
 * from '9-10' upward. Each band of `CEFR_BAND_TABLE` needs an entry here, or `fill` throws.
 */
const SETTINGS: Readonly<
  Record<string, { scenario: string; params?: object } & Pick<CefrBand, 'linkedBankKey' | 'linkedBankRatio'>>
> = {
  '5-below': { scenario: '亲子启蒙', params: {} },
  '5-6': { scenario: '幼儿园英语课堂', params: {} },
  '6-7': { scenario: '幼小衔接', params: { writing: { fillModes: ['single', 'double'] } } },
  '7-8': {
    scenario: '简单问答',
    params: { writing: { manualInput: true, fillModes: ['single', 'double'] } },
  },
  '8-9': {
    scenario: '日常对话',
    params: {},
    linkedBankKey: '7-8',
    linkedBankRatio: { current: 70, linked: 30 },
  },
  '9-10': { scenario: '出行交流' },
  '10-11': { scenario: '国际小学插班' },
  '11-12': { scenario: '全英文课堂' },
  '12-13': { scenario: '国际初中入学' },
  '13-14': { scenario: '学科英语' },
  '14-15': { scenario: '国际高中课程' },
  '15-plus': { scenario: '学术写作' },
}

/** Gives an administrator something to approve and to correct. */
const AUDIT_STATES: Readonly<Record<string, Partial<CefrQuestion>>> = {
  'prea1-listening-3': NOT_AUDITED,
  'prea1-speaking-6': NOT_AUDITED,
  'prea1-reading-9': NOT_AUDITED,
  'prea1-listening-13': NOT_AUDITED,
  'prea1-listening-76': { ...NOT_AUDITED, pendingCorrection: true },
  'prea1a1-speaking-42': NOT_AUDITED,
  '7-8-writing-3': { ...NOT_AUDITED, pendingCorrection: true },
}

function olderBandQuestions(bankKey: string): CefrQuestion[] {
  const entries = (OLDER_BAND_WORDS[bankKey] ?? '')
    .trim()
    .split('\n')
    .map(line => {
      // A line reads `sub | word | sentence`, and spaces around the bars do not matter.
      const [sub = '', word = '', sentence = ''] = line.split('|').map(cell => cell.trim())
      return { sub, word, sentence }
    })
  // An empty `params` object is truthy, so it still gives the picture question.
  const question = SETTINGS[bankKey]?.params ? "What's this?" : 'Can you read this word aloud?'
  return entries.flatMap(({ sub, word, sentence }, index) => {
    // Wrong answers come from the same `sub`, which therefore needs at least three other words.
    const wrong = entries.filter(other => other.sub === sub && other.word !== word).map(other => other.word)
    // The pair of wrong words moves on with the index: index 4 takes numbers 1 and 2, index 5
    // takes 2 and 0. Sorting keeps the right word from always standing first, so `answer` must be
    // looked up after it.
    const options = [word, wrong[index % 3]!, wrong[(index + 1) % 3]!].sort()
    const gapFill = {
      type: 'single_choice',
      stem: sentence,
      options,
      answer: options.indexOf(word),
      imageHint: undefined,
    }
    // Only the reading question becomes a gap to fill; the other sections keep what
    // `questionsOfWord` made. Numbers start at 1.
    return questionsOfWord({ sub, word, question, picture: primaryEmojiOf(word) }, bankKey, index + 1).map(each =>
      each.section === 'reading' ? { ...each, ...gapFill } : each,
    )
  })
}

const fill: DemoContent = ({ db, media }) => {
  for (const band of CEFR_BAND_TABLE) {
    // `link` gathers what is left, the linked bank and its ratio, which only '8-9' has: 70 current
    // to 30 linked.
    const { scenario, params = BY_TEXT, ...link } = SETTINGS[band.ageKey]!
    db.collection(Bands).insert({
      ...band,
      ...link,
      adaptScenario: scenario,
      sectionParams: sectionParamsForAgeKey(band.ageKey, params),
    })

    const builtIn = BUILT_IN_BANK_BY_KEY.get(band.bankKey)!
    const questions = builtIn.questions.length ? builtIn.questions : olderBandQuestions(band.bankKey)
    // The audit state is spread last, so it replaces what the question brought along. Questions
    // not named in `AUDIT_STATES` are approved.
    const audited = questions.map(question => ({ ...question, ...(AUDIT_STATES[question.poolId] ?? approvedNow()) }))
    replaceBank(db, band.bankKey, audited, builtIn.bankRevision)
  }
  // Several words may share a picture; the set has each path read and put once.
  for (const path of new Set(VOCAB_STATIC_PICTURES.values())) {
    const file = path.replace('/static/cefr-vocab/', '')
    media.put(`teaching/cefr-vocab/${file}`, readFileSync(join(projectDir, 'server/demo/media/vocab', file)))
  }
}

export default fill
