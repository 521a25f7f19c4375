import { firstText, toRecord } from '@/base/fields'
import { toCloudTraveler, type MdacCloudTraveler } from '@/model/arrival-card/answers'
import { listTravelers, removeTraveler, saveTravelers } from '@/model/arrival-card/calls'
import { readFieldTimes } from '@/model/arrival-card/profiles'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { list, optional, problemOr, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { DeletedTravelers, Travelers } from './records'
import { deleteTraveler, forgetCopiesOf, mdacForm, saveSentTravelers, timedForm, travelersOf } from './travelers'

const key = text({ min: 1, max: 100 })
const travelerInput = {
  profileKey: key,
  label: optional(text({ max: Infinity })),
  form: mdacForm,
  updatedAt: wholeNumber(),
} satisfies Partial<Record<keyof MdacCloudTraveler, unknown>>
const notAllSaved: Texts = ['部分入境人资料有误，未能保存', 'Some travelers could not be read and were not saved']

const routes: Routes = (app, { db, deletion, expiry }) => {
  deletion.cleanUpBy(uid => {
    db.collection(Travelers).delete({ uid })
    db.collection(DeletedTravelers).delete({ uid })
  })
  expiry.endBy(() => {
    const overdue = db.collection(Travelers).find({ expiresAt: { lte: Date.now() } })
    for (const { uid, key } of overdue) deleteTraveler(db, uid, key)
  })

  const listOf = (uid: number) => ({
    travelers: travelersOf(db, uid).map(traveler => ({
      ...toCloudTraveler(traveler.key, traveler.label, traveler),
      source: traveler.source,
      expiresAt: traveler.expiresAt ? new Date(traveler.expiresAt).toISOString() : null,
    })),
  })

  on(app, listTravelers, async request => listOf(requireUser(request).id))

  /**
   * Adds or updates those that were sent; the others stay. With a malformed one among them it keeps the rest and still
   * answers with a refusal, since phones take any other answer to mean that all of them are safe here.
   */
  on(app, saveTravelers, async request => {
    const { id: uid } = requireUser(request)
    const { travelers } = readInput(request.body, { travelers: list(record(), { max: 500 }) })
    const refused: string[] = []
    const readable = travelers.flatMap(traveler => {
      const sent = problemOr(() => readInput(traveler, travelerInput))
      if (sent instanceof ApiProblem) {
        refused.push(firstText(traveler, 'profileKey'))
        return []
      }
      const copy = timedForm(sent.form, sent.updatedAt)
      Object.assign(copy.fieldUpdatedAt, readFieldTimes(toRecord(traveler.form)._fieldUpdatedAt))
      return { ...copy, key: sent.profileKey, label: sent.label?.slice(0, 128) ?? '' }
    })
    db.transaction(() => saveSentTravelers(db, uid, readable))
    if (refused.length > 0) throw new ApiProblem(400, 'INVALID_INPUT', notAllSaved, { refused })
    return listOf(uid)
  })

  on(app, removeTraveler, async request => {
    const { id: uid } = requireUser(request)
    const sent = readInput(request.params, { key })
    const traveler = db.collection(Travelers).first({ uid, ...sent })
    db.transaction(() => {
      deleteTraveler(db, uid, sent.key)
      if (traveler) forgetCopiesOf(db, traveler)
    })
    return { ok: true }
  })
}

export default routes
