/*
 * Serves the question bank of a band to the public and to staff, and lets staff fill, clear, audit
 * and edit it. Requests name a bank by its key, which `bankKeyOf` accepts only if a band has it.
 * Filling runs through `readSeed`, which checks the body and works out the new copy without
 * writing, so that `checkSeed` can report the loss that `seedBank` would cause. Changes to single
 * questions find their row by `rowOf` and write it by `change`.
 */
import type { Sent } from '@/base/calls'
import { toFlag } from '@/base/fields'
import {
  categoryTextOf,
  CLEAR_BANK_PHRASE,
  filterLocalBankQuestions,
  type BankQuery,
} from '@/model/level-test/banks/bank-filter'
import {
  approveOneQuestion,
  approveQuestions,
  changeQuestion,
  checkSeed,
  clearBank,
  deleteQuestion,
  listBankQuestions,
  listBankQuestionsForStaff,
  readBankStatus,
  restoreQuestion,
  seedBank,
  sendToCorrection,
  type SeedFields,
} from '@/model/level-test/calls'
import { defaultBankCategories, sortCategoryTags } from '@/model/level-test/categories'
import { filledTexts, isAuditApproved, toCefrQuestions, type CefrQuestion } from '@/model/level-test/questions'
import { isCefrSection } from '@/model/level-test/sections'
import { openToAnyone } from '../core/access'
import { on } from '../core/calls'
import { flag, list, oneOf, optional, readChanges, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import {
  approvedNow,
  Bands,
  BankQuestions,
  BankRevisions,
  followBuiltIn,
  MAX_QUESTION_TEXT,
  NOT_AUDITED,
  readBank,
  replaceBank,
} from './bank-records'

/**
 * Bounds a page of the list, a seed and a list of ids to approve alike, so a full bank fits into
 * each.
 */
const MAX_QUESTIONS = 5000
const CATEGORIES = defaultBankCategories()

/** The public list says "true" and "false" where the manager says 1 and 0. */
const switchValue = (value: unknown) =>
  value === 'true' || value === 'false' ? value === 'true' : (toFlag(value) ?? undefined)

/** For `readChanges`. */
const queryInput = {
  section: text(),
  seq: wholeNumber(),
  keyword: text(),
  poolId: text(),
  offset: wholeNumber(),
  limit: wholeNumber({ max: MAX_QUESTIONS }),
  pendingOnly: switchValue,
  excludePending: switchValue,
  auditFilter: oneOf(['all', 'approved', 'unaudited']),
  category: text(),
  categoryId: text(),
  subCategoryId: text(),
}

/**
 * Overrides the page of the query: if 130 questions match and the query asks for 20, all 130 come
 * back.
 */
function allMatches(bank: readonly CefrQuestion[], query: BankQuery): CefrQuestion[] {
  return filterLocalBankQuestions(bank, { ...query, offset: 0, limit: bank.length }, CATEGORIES).list
}

/**
 * Counts the questions under each label, so three questions with two labels give two tags whose
 * counts add up to 3.
 */
function categoryTagsOf(questions: readonly CefrQuestion[]) {
  const counts = new Map<string, number>()
  for (const label of questions.map(categoryTextOf)) counts.set(label, (counts.get(label) ?? 0) + 1)
  return sortCategoryTags([...counts].map(([label, count]) => ({ label, count })))
}

/**
 * A question without any filled option passes, as there is nothing to choose from. Otherwise
 * `answer` is an index that must hit a filled text: with "cat", "dog" and an empty third option, 2
 * is refused. Two options "cat" are refused too, since the set is then smaller than the list.
 */
function requireRightAnswer({ options, answer }: CefrQuestion): void {
  const filled = filledTexts(options)
  if (filled.length && (!options[answer] || new Set(filled).size < filled.length)) {
    throw new ApiProblem(400, 'INVALID_INPUT', [
      '选项不能重复，正确答案不能为空',
      'The options must differ, and the right one must not be empty',
    ])
  }
}

const routes: Routes = (app, { db }) => {
  const rows = db.collection(BankQuestions)

  function bankKeyOf({ params }: { params: Sent<{ bankKey: string }> }): string {
    const { bankKey } = readInput(params, { bankKey: text() })
    if (!db.collection(Bands).first({ bankKey })) throw notFound()
    return bankKey
  }

  // A `poolId` is unique only within its bank, so the row is looked up by both keys.
  function rowOf(request: { params: Sent<{ bankKey: string; poolId: string }> }) {
    const { poolId } = readInput(request.params, { poolId: text() })
    const row = rows.first({ bankKey: bankKeyOf(request), poolId })
    if (!row) throw notFound()
    return row
  }

  // Writes into the question inside the row and leaves the fields that aren't named as they are.
  const change = (id: number, fields: Partial<CefrQuestion>) =>
    rows.update(id, row => Object.assign(row.question, fields))

  // Ids that the bank doesn't have are passed over. The result names the questions that were
  // really approved, which may be fewer than were asked for.
  function approve(bankKey: string, poolIds: readonly string[]): string[] {
    const found = rows.find({ bankKey, poolId: poolIds })
    db.transaction(() => found.forEach(row => change(row.id, approvedNow())))
    return found.map(row => row.poolId)
  }

  on(app, listBankQuestions, openToAnyone, async request => {
    const bank = readBank(db, bankKeyOf(request))
    return filterLocalBankQuestions(bank, readChanges(request.query, queryInput), CATEGORIES)
  })

  on(app, listBankQuestionsForStaff, async request => {
    // The whole bank is numbered before it is filtered, so a question shows the same `seq` under
    // every filter.
    const bank = readBank(db, bankKeyOf(request))
    const query = readChanges(request.query, queryInput)
    const page = filterLocalBankQuestions(bank, query, CATEGORIES)
    // The page follows `offset` and `limit`, the category counts cover all that matches, and
    // `poolSize` ignores the query altogether.
    return {
      ...page,
      poolSize: bank.length,
      categories: categoryTagsOf(allMatches(bank, query)),
    }
  })

  on(app, readBankStatus, async request => {
    const bankKey = bankKeyOf(request)
    // Null if the bank was filled without a revision or has been cleared since.
    const bankRevision = db.collection(BankRevisions).first({ bankKey })?.revision ?? null
    return { poolSize: rows.count({ bankKey }), bankRevision }
  })

  function readSeed(request: Record<'params' | 'body', Sent<SeedFields>>) {
    const bankKey = bankKeyOf(request)
    const sent = readInput(request.body, {
      questions: list(record({ maxBytes: 10_000 }), { min: 1, max: MAX_QUESTIONS }),
      bankRevision: optional(wholeNumber()),
      forceReplace: optional(flag()),
    })
    // Applies to `checkSeed` as well: without `forceReplace` it only answers for an empty bank.
    if (!sent.forceReplace && rows.count({ bankKey }))
      throw new ApiProblem(409, 'BANK_EXISTS', ['题库已存在', 'This bank already has questions'])
    const revision = sent.bankRevision ?? undefined
    // Only an older revision is refused. If 7 is stored, 6 fails while 7 and 8 pass. A body
    // without a revision skips the comparison.
    if (revision !== undefined && revision < (db.collection(BankRevisions).first({ bankKey })?.revision ?? 0))
      throw new ApiProblem(409, 'BANK_IS_NEWER', [
        '服务器的题库更新，请先更新应用',
        'The server has a newer bank. Please update the app first',
      ])
    const questions = toCefrQuestions(sent.questions)
    // A blank or repeated id makes the set smaller than the list: the ids a, a and b give 2 for 3
    // questions.
    const ids = new Set(filledTexts(questions.map(question => question.poolId)))
    if (ids.size < questions.length || !questions.every(question => isCefrSection(question.section))) {
      throw new ApiProblem(400, 'INVALID_INPUT', [
        '每道题须有板块和唯一的编号',
        'Every question needs a section and an id of its own',
      ])
    }
    // Must be worked out before anything is written, because it compares with the old questions,
    // seed and revision, all of which `replaceBank` deletes.
    return { bankKey, revision, questions, copy: followBuiltIn(db, bankKey, questions, revision) }
  }

  on(app, seedBank, async request => {
    const { bankKey, revision, questions, copy } = readSeed(request)
    // The questions as sent are kept beside the merged copy. If the copy were kept as the seed, an
    // administrator's edit would look like a change of the app's next time and be overwritten.
    replaceBank(db, bankKey, copy, revision, questions)
    return { ok: true }
  })

  /** What the same body would do to the audit if it were sent to `/seed`. */
  on(app, checkSeed, async request => {
    const { bankKey, copy } = readSeed(request)
    const approved = (questions: readonly CefrQuestion[]) => questions.filter(isAuditApproved).length
    // With 40 approved questions now and 33 in the new copy, the answer is 7.
    return { lostApprovals: approved(readBank(db, bankKey)) - approved(copy) }
  })

  on(app, clearBank, async request => {
    const { confirmText } = readInput(request.body, { confirmText: text() })
    if (confirmText !== CLEAR_BANK_PHRASE)
      throw new ApiProblem(400, 'INVALID_INPUT', ['确认文字不正确', 'The confirmation is not right'])
    // Leaves no questions, no revision and an empty seed. The next seed then needs no
    // `forceReplace`, and all of its questions come in unaudited, even those that had been
    // deleted.
    replaceBank(db, bankKeyOf(request), [])
    return { ok: true }
  })

  on(app, approveQuestions, async request => {
    const bankKey = bankKeyOf(request)
    const { poolIds } = readInput(request.body, { poolIds: optional(list(text(), { max: MAX_QUESTIONS })) })
    // An empty list still counts as a choice of ids and doesn't fall through to the query.
    if (poolIds) return { poolIds: approve(bankKey, poolIds) }
    const { query } = readInput(request.body, { query: record() })
    // Approves everything that the filter matches, not just the page that is on the screen.
    const found = allMatches(readBank(db, bankKey), readChanges(query, queryInput))
    return {
      count: approve(
        bankKey,
        found.map(question => question.poolId),
      ).length,
    }
  })

  // Takes a function for the new state, because `approvedNow` has to stamp the time of each
  // request and not that of the start.
  function audit(step: typeof approveOneQuestion, stateAfter: () => Partial<CefrQuestion>): void {
    on(app, step, async request => {
      change(rowOf(request).id, stateAfter())
      return { ok: true }
    })
  }
  audit(approveOneQuestion, approvedNow)
  // The order matters: `NOT_AUDITED` carries `pendingCorrection: false`, which the later value
  // replaces.
  audit(sendToCorrection, () => ({ ...NOT_AUDITED, pendingCorrection: true }))
  // It has to be approved again.
  audit(restoreQuestion, () => NOT_AUDITED)

  on(app, changeQuestion, async request => {
    const row = rowOf(request)
    const fields = readChanges(request.body, {
      stem: text({ max: MAX_QUESTION_TEXT }),
      options: list(text(), { max: 8 }),
      answer: wholeNumber({ max: 7 }),
      explain: text({ max: MAX_QUESTION_TEXT }),
      category: text(),
      categoryId: text(),
      subCategory: text(),
      subCategoryId: text(),
      vocabWord: text(),
      listenText: text({ max: MAX_QUESTION_TEXT }),
      imageHint: text(),
    })
    // Checked on the merged question, since a body that changes only `answer` has to fit the
    // options already stored, and the other way round.
    requireRightAnswer({ ...row.question, ...fields })
    change(row.id, fields)
    return { ok: true }
  })

  on(app, deleteQuestion, async request => {
    // The stored seed still holds the question, so `followBuiltIn` keeps it deleted until the
    // built-in one changes.
    rows.delete({ id: rowOf(request).id })
    return { ok: true }
  })
}

export default routes
