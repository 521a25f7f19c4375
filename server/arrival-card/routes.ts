import { toRecord } from '@/base/fields'
import { toCloudTraveler, type StayReminderAnswer, type TravelersAnswer } from '@/model/arrival-card/answers'
import { profileNameLines, readFieldTimes } from '@/model/arrival-card/profiles'
import { stayItemForTrip, type MdacStayItem } from '@/model/arrival-card/stay'
import { requireUser } from '../core/access'
import { dayInMalaysia } from '../core/days'
import { list, optional, readInput, record, text, wholeNumber } from '../core/input'
import { DAY_MS, isFirstUse } from '../core/limits'
import type { Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { DeletedTravelers, Travelers, type Traveler } from './records'
import { deleteTraveler, mdacForm, saveSentTraveler, timedForm, travelersOf } from './travelers'

const key = text({ min: 1, max: 100 })

const routes: Routes = (app, { db, deletion, notices }) => {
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

  app.post('/user/notifications/mdac-stay-reminder', async request => {
    const { id: uid } = requireUser(request)
    const day = dayInMalaysia(Date.now())
    const lines = travelersOf(db, uid).flatMap(traveler => {
      const stay = stayItemForTrip(traveler.form, day)
      return stay ? [reminderLine(traveler, stay)] : []
    })
    if (lines.length === 0) return { day, skipped: 'NO_ARRIVAL' } satisfies StayReminderAnswer
    if (!isFirstUse(db, `stay-reminder ${uid} ${day}`, 2 * DAY_MS)) {
      return { day, skipped: 'ALREADY_TODAY' } satisfies StayReminderAnswer
    }
    const body: Texts = [lines.map(([zh]) => zh).join('\n'), lines.map(([, en]) => en).join('\n')]
    notices.tell(uid, ['马来西亚停留提醒', 'Your stay in Malaysia'], body, { type: 'system' })
    return { day, created: true } satisfies StayReminderAnswer
  })
}

function reminderLine(
  { form }: Traveler,
  { hasLongVisa, singleDeadline: date, daysUntilDeadline: days }: MdacStayItem,
): Texts {
  const { nameZh, nameEn } = profileNameLines(form)
  const [zhName, enName] = [nameZh || nameEn, nameEn || nameZh]
  const [zhDeed, enDeed] = hasLongVisa ? ['离境或续签', 'leave or renew'] : ['离境', 'leave']
  if (days < 0) return [`${zhName}：已超过建议${zhDeed}日（${date}）`, `${enName}: was due to ${enDeed} by ${date}`]
  return [
    `${zhName}：建议在 ${date} 前${zhDeed}（还剩 ${days} 天）`,
    `${enName}: ${enDeed} by ${date} (days left: ${days})`,
  ]
}

export default routes
