import { toRecord } from '@/base/fields'
import { toCloudTraveler, type TravelersAnswer } from '@/model/arrival-card/answers'
import { readFieldTimes } from '@/model/arrival-card/profiles'
import { requireUser } from '../core/access'
import { list, optional, readInput, record, text, wholeNumber } from '../core/input'
import type { Routes } from '../core/services'
import { DeletedTravelers, Travelers } from './records'
import { deleteTraveler, mdacForm, saveSentTraveler, timedForm, travelersOf } from './travelers'

const key = text({ min: 1, max: 100 })

const routes: Routes = (app, { db, deletion }) => {
  deletion.cleanUpBy(uid => {
    db.collection(Travelers).delete({ uid })
    db.collection(DeletedTravelers).delete({ uid })
  })

  const listOf = (uid: number) =>
    ({
      travelers: travelersOf(db, uid).map(traveler => ({
        ...toCloudTraveler(traveler.key, traveler.label, traveler),
        source: traveler.source,
        expiresAt: traveler.expiresAt ? new Date(traveler.expiresAt).toISOString() : null,
      })),
    }) satisfies TravelersAnswer

  app.get('/user/mdac/travelers', async request => listOf(requireUser(request).id))

  /** Adds or updates those that were sent; the others stay. */
  app.put('/user/mdac/travelers', async request => {
    const { id: uid } = requireUser(request)
    const { travelers } = readInput(request.body, { travelers: list(record(), { max: 500 }) })
    db.transaction(() => {
      for (const traveler of travelers) {
        const sent = readInput(traveler, {
          profileKey: key,
          label: optional(text({ max: Infinity })),
          form: mdacForm,
          updatedAt: wholeNumber(),
        })
        const copy = timedForm(sent.form, sent.updatedAt)
        Object.assign(copy.fieldUpdatedAt, readFieldTimes(toRecord(traveler.form)._fieldUpdatedAt))
        saveSentTraveler(db, uid, sent.profileKey, sent.label?.slice(0, 128) ?? '', copy)
      }
    })
    return listOf(uid)
  })

  app.delete('/user/mdac/travelers/:key', async request => {
    deleteTraveler(db, requireUser(request).id, readInput(request.params, { key }).key)
    return { ok: true }
  })
}

export default routes
