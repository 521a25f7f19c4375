import type { Sent } from '@/base/calls'
import { listResults, listResultsOf, saveResult, type ResultQuery } from '@/model/level-test/calls'
import type { ResultListAnswer } from '@/model/level-test/results/result-record'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, number, optional, readInput, record, wholeNumber } from '../core/input'
import { notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { jsonBytes, MEGABYTE, storageFull } from '../core/storage-bounds'
import { requireReadableProfile } from '../learners/profiles'
import { LearnerProfiles } from '../learners/records'
import { AssessmentResults } from './result-records'

const MAX_RESULT_BYTES = 300_000
/** About 100 tests with their answers, or more than 1000 without. All of them are read for each look at the list. */
const MAX_BYTES_PER_PROFILE = 4 * MEGABYTE

/** Every request brings the first two. They are no part of a result, which a spouse may read. The questions are in its details. */
const NOT_KEPT = ['deviceId', 'deviceLabel', 'questions']

const routes: Routes = (app, { db }) => {
  const results = db.collection(AssessmentResults)

  /** `brief`: of all but the newest only what a list and its charts show. With an `id` that one alone, complete. */
  function listOf(profileId: number, query: Sent<ResultQuery>): ResultListAnswer {
    const { brief, id } = readInput(query, { brief: optional(flag()), id: optional(wholeNumber()) })
    const found = results.find({ profileId, ...(id && { id }) }, { order: '-finishedAt' })
    const list = found.map(({ id, result }, at) => {
      // Results of earlier versions have them.
      const { questions: _, details, wrongDetails, comment, ...scores } = result
      return { ...scores, ...((!brief || at === 0) && { details, wrongDetails, comment }), id }
    })
    return { list }
  }

  /** Nobody can delete a test, so the oldest ones give up their answers and keep their scores. */
  function makeRoom(profileId: number, added: object): void {
    const kept = results.find({ profileId }, { order: 'finishedAt' })
    let over = jsonBytes(added) + jsonBytes(kept) - MAX_BYTES_PER_PROFILE
    for (const { id, result } of kept) {
      if (over <= 0) return
      const { questions, details, wrongDetails, ...scores } = result
      if (!details) continue
      results.update(id, each => (each.result = scores))
      over -= jsonBytes({ questions, details, wrongDetails })
    }
    if (over > 0) throw storageFull()
  }

  on(app, saveResult, async request => {
    const { profileId, finishedAt } = readInput(request.body, {
      profileId: wholeNumber(),
      finishedAt: wholeNumber({ min: 1 }),
      score: number({ min: 0, max: 100 }),
    })
    const { body } = readInput(request, { body: record({ maxBytes: MAX_RESULT_BYTES }) })
    requireReadableProfile(db, requireUser(request).id, profileId)
    const result = Object.fromEntries(Object.entries(body).filter(([name]) => !NOT_KEPT.includes(name)))

    // A phone that got no answer sends the same result again.
    const known = results.first({ profileId, finishedAt })
    if (known) return { id: known.id }
    return db.transaction(() => {
      makeRoom(profileId, result)
      return { id: results.insert({ profileId, finishedAt, result }).id }
    })
  })

  on(app, listResults, async request => {
    const { profileId } = readInput(request.params, { profileId: wholeNumber() })
    return listOf(requireReadableProfile(db, requireUser(request).id, profileId).id, request.query)
  })

  on(app, listResultsOf, async request => {
    const { uid, profileId } = readInput(request.params, { uid: wholeNumber(), profileId: wholeNumber() })
    if (db.collection(LearnerProfiles).get(profileId)?.uid !== uid) throw notFound()
    return listOf(profileId, request.query)
  })
}

export default routes
