import { expect, test } from 'vitest'
import type { AdminBankQuestionsAnswer } from '@/model/level-test/bank-answers'
import { BUILT_IN_BANK_BY_KEY } from '@/model/level-test/banks/built-in-banks'
import { defaultBankCategories } from '@/model/level-test/categories'
import { assembleCefrPaper } from '@/model/level-test/paper/assembly'
import { GENERIC_PICTURE, optionUsesImages, pictureHintForWord } from '@/model/level-test/pictures/picture-hints'
import type { CefrQuestion } from '@/model/level-test/questions'
import { openTestServer } from '../core/test-server'
import { Bands, readBank } from './bank-records'

const {
  api,
  services: { db },
  as,
} = await openTestServer()
const bands = db.collection(Bands).find()
const admin = as('admin')

const call = (method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE', path: string, payload?: object) =>
  api.inject({ method, url: `/admin/cefr/${path}`, headers: admin, payload })
const listOf = async (query: string) =>
  (await call('GET', `local-bank/5-6/questions?${query}`)).json<AdminBankQuestionsAnswer>()

/** Judged by the word alone, as a learner would, and not by `answer`. */
function rightOptionsOf(question: CefrQuestion): number[] {
  const { vocabWord, gapIndices, options, optionImages } = question
  const wanted = gapIndices?.map(gap => vocabWord[gap]).join(' ') ?? vocabWord
  const isRight = (index: number) =>
    optionUsesImages(question)
      ? optionImages?.[index] === pictureHintForWord(vocabWord)
      : options[index]!.toLowerCase() === wanted
  return [...options.keys()].filter(isRight)
}

function isSound(question: CefrQuestion): boolean {
  if ([question.imageHint, ...(question.optionImages ?? [])].includes(GENERIC_PICTURE)) return false
  if (question.type === 'word_read' || question.type === 'word_fill') return question.vocabWord !== ''
  return new Set(question.options).size === 3 && rightOptionsOf(question).join() === `${question.answer}`
}

test.each(bands)(
  '200 papers of $ageKey are full, and each question has exactly one right answer',
  band => {
    const linked = band.linkedBankKey
      ? { questions: readBank(db, band.linkedBankKey), cap: 0, share: band.linkedBankRatio!.linked }
      : undefined
    const own = { questions: readBank(db, band.bankKey), cap: band.poolCap! }
    for (let count = 0; count < 200; count++) {
      const { questions } = assembleCefrPaper({
        own,
        linked,
        categories: defaultBankCategories(),
        params: band.sectionParams!,
      })
      expect(new Set(questions.map(question => question.poolId)).size).toBe(40)
      expect(questions.filter(question => !isSound(question))).toEqual([])
    }
  },
  30_000,
)

test('a seeded bank is audited, corrected, thinned out and cleared', async () => {
  const bank = 'local-bank/5-6'
  const builtIn = { ...BUILT_IN_BANK_BY_KEY.get('5-6')!, forceReplace: true }
  await call('POST', `${bank}/clear`, { confirmText: '我确定删除当前题库' })
  await call('POST', `${bank}/seed`, builtIn)
  expect((await listOf('auditFilter=approved')).total).toBe(0)

  await call('POST', `${bank}/questions/prea1adv-reading-2/mark-pending`)
  const query = { section: 'reading', categoryId: 'cat-default-1', excludePending: true, auditFilter: 'unaudited' }
  expect((await call('POST', `${bank}/approve-bulk`, { query })).json()).toEqual({ count: 13 })
  expect((await listOf('pendingOnly=1&excludePending=0')).list).toMatchObject([{ vocabWord: 'grandpa' }])

  await call('PUT', `${bank}/questions/prea1adv-reading-3`, { vocabWord: 'aunt' })
  await call('DELETE', `${bank}/questions/prea1adv-reading-1`)
  const open = await api.inject('/cefr/local-bank/5-6/questions?auditFilter=approved&excludePending=true&limit=1')
  expect(open.json()).toMatchObject({
    total: 12,
    list: [{ seq: 2, vocabWord: 'aunt', stem: '请选择图片对应的英语单词' }],
  })
  expect((await call('GET', `${bank}/status`)).json()).toEqual({ poolSize: 491, bankRevision: 3 })

  // Only what a newer bank changes has to be audited again.
  const questions = builtIn.questions.map(each =>
    each.poolId === 'prea1adv-reading-4' ? { ...each, explain: 'new' } : each,
  )
  const newer = { ...builtIn, questions, bankRevision: 4 }
  expect((await call('POST', `${bank}/seed-check`, newer)).json()).toEqual({ lostApprovals: 1 })
  await call('POST', `${bank}/seed`, newer)
  expect(await listOf('auditFilter=approved&limit=1')).toMatchObject({ total: 11, list: [{ vocabWord: 'aunt' }] })
  expect((await call('POST', `${bank}/seed`, builtIn)).statusCode).toBe(409)
  expect((await call('GET', `${bank}/status`)).json()).toEqual({ poolSize: 491, bankRevision: 4 })

  await call('POST', `${bank}/clear`, { confirmText: '我确定删除当前题库' })
  expect((await call('GET', `${bank}/status`)).json()).toEqual({ poolSize: 0, bankRevision: null })
})

test("a band's vocabulary caps its papers, and what can't be right is refused", async () => {
  const band = { ...bands[4], vocabCap: 20 }
  const seen = { ...band, revision: 0 }
  expect((await call('PATCH', 'bands/8-9', seen)).json()).toMatchObject({ item: { poolCap: 20, revision: 1 } })
  expect((await call('PATCH', 'bands/8-9', seen)).statusCode).toBe(409)
  const refused = await Promise.all([
    call('PATCH', 'bands/8-9', { ...band, timeLimitMin: -5 }),
    call('PATCH', 'bands/8-9', { ...band, linkedBankKey: 'nowhere' }),
    call('PUT', 'local-bank/7-8/questions/7-8-reading-1', { options: ['a', 'b', ''], answer: 2 }),
    call('POST', 'local-bank/7-8/clear', { confirmText: '删除' }),
    call('POST', 'local-bank/7-8/approve-bulk', {}),
    api.inject({ url: '/admin/cefr/bands', headers: as('supervisor') }),
  ])
  expect(refused.map(answer => answer.statusCode)).toEqual([400, 400, 400, 400, 400, 403])
})
