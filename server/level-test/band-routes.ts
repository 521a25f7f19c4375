/*
 * Lists the age bands of the level test, for anyone and for staff, and lets staff save the
 * settings of a band that exists. A save first proves that the sender saw the newest version, then
 * reads the typed fields with refusals of their own and the rest in a second pass. It stores the
 * result with a new version mark, which staff get back as the `revision` to send next time.
 */
import type { Sent } from '@/base/calls'
import type { CefrBand } from '@/model/level-test/bands'
import type { BankCategoriesAnswer } from '@/model/level-test/bank-answers'
import { listBands, listBandsForStaff, listBankCategories, saveBand, type BandSettings } from '@/model/level-test/calls'
import { defaultBankCategories } from '@/model/level-test/categories'
import {
  effectiveLinkedBankKey,
  normalizeLinkedBankRatio,
  sectionParamsForAgeKey,
} from '@/model/level-test/section-params'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { nextMark, requireNewest, revisionOf, seenRevision } from '../core/versions'
import { Bands } from './bank-records'

const refuse = (texts: Texts) => new ApiProblem(400, 'INVALID_INPUT', texts)

/** A reader that refuses by the words of the administrator's form. */
function typed<T>(read: (value: unknown) => T | undefined, ...refusal: Texts) {
  // Runs the given reader unchanged. Undefined is a reader's sign for a value it doesn't take, so
  // only that is refused, while 0 or an empty text that it accepts goes through.
  return (value: unknown): T => {
    const found = read(value)
    if (found === undefined) throw refuse(refusal)
    return found
  }
}

function readTypedSettings(body: Sent<BandSettings>) {
  // Three typed values fill five text and number fields besides the time: a vocabulary of 3000 is
  // stored as both `vocabCap` and `poolCap`, and the age range serves as `hourLabel` too.
  const { rangeLabel, cefrDisplay, vocabCap, timeLimitMin } = readInput(body, {
    rangeLabel: typed(text({ min: 1, max: 20 }), '年龄区间须为 1 至 20 个字', 'The age range needs 1 to 20 characters'),
    cefrDisplay: typed(text({ max: 20 }), '对应等级最多 20 个字', 'The level may have 20 characters at most'),
    vocabCap: typed(
      wholeNumber({ max: 100_000 }),
      '词汇量须为 0 至 100000 的整数',
      'The vocabulary must be a whole number up to 100000',
    ),
    timeLimitMin: typed(
      wholeNumber({ max: 180 }),
      '答题时长须为 0 至 180 的整数',
      'The time must be a whole number of minutes up to 180',
    ),
  })
  // A paper reads `poolCap` first, and the form knows only `vocabCap`.
  return { rangeLabel, hourLabel: rangeLabel, cefrDisplay, vocabCap, poolCap: vocabCap, timeLimitMin }
}

type StoredBand = Stored<typeof Bands.document>

/**
 * Takes the stored mark out of the answer. Staff get a `revision` made from it instead.
 */
const publicBand = ({ version: _, ...band }: StoredBand): CefrBand => band
const staffBand = (band: StoredBand): CefrBand => ({ ...publicBand(band), revision: revisionOf(band.version) })

const routes: Routes = (app, { db }) => {
  const bands = db.collection(Bands)

  on(app, listBands, openToAnyone, async () => ({ list: bands.find().map(publicBand) }))
  on(app, listBandsForStaff, async () => ({ list: bands.find().map(staffBand) }))
  const categories = () => ({ list: defaultBankCategories() }) satisfies BankCategoriesAnswer
  app.get('/cefr/bank-categories', openToAnyone, async () => categories())
  on(app, listBankCategories, async () => categories())

  on(app, saveBand, async request => {
    const { ageKey } = readInput(request.params, { ageKey: text() })
    // Saving never adds a band: an unknown `ageKey` is answered with 404.
    const band = bands.first({ ageKey })
    if (!band) throw notFound()
    const user = requireUser(request)
    // Comes before the form is read, so an outdated form is refused for its age and not for one of
    // its fields.
    requireNewest(db, user, readInput(request.body, { revision: seenRevision }).revision, band.version)
    const typed = readTypedSettings(request.body)
    const sent = readInput(request.body, {
      cambridgeExam: text({ max: 60 }),
      adaptScenario: text({ max: 200 }),
      linkedBankKey: text(),
      linkedBankRatio: record(),
      sectionParams: record({ maxBytes: 2000 }),
    })
    // The key that takes effect may differ from the one sent. The check below and the stored band
    // both use this one, and an empty key means there is no bank to look for.
    const linkedBankKey = effectiveLinkedBankKey(ageKey, sent.linkedBankKey)
    if (linkedBankKey && !bands.first({ bankKey: linkedBankKey }))
      throw refuse(['关联题库不存在', 'The linked bank does not exist'])
    // Later values win in `Object.assign`. The last object must therefore follow `sent`, whose raw
    // key, ratio and section parameters it replaces with the adjusted ones.
    const item = bands.update(band.id, stored =>
      Object.assign(stored, typed, sent, {
        version: nextMark(band.version, user.id),
        linkedBankKey,
        linkedBankRatio: normalizeLinkedBankRatio(sent.linkedBankRatio),
        sectionParams: sectionParamsForAgeKey(ageKey, sent.sectionParams),
      }),
    )
    return { item: staffBand(item!) }
  })
}

export default routes
