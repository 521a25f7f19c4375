/** Tells a family by when each of them has to leave Malaysia, and which shared travelers are about to be deleted. */
import { SHARED_ARE_DELETED } from '@/model/arrival-card/answers'
import { isMdacArrivalPast, leadingDate, type MdacForm } from '@/model/arrival-card/form'
import { travelerIdentityKey } from '@/model/arrival-card/profile-merge'
import { profileNameLines } from '@/model/arrival-card/profiles'
import { leaveLevel, stayItemForTrip, type MdacStayItem } from '@/model/arrival-card/stay'
import { dayInMalaysia } from '../core/days'
import type { Stored } from '../core/documents'
import { DAY_MS, isFirstUse } from '../core/limits'
import type { Texts } from '../core/problem'
import type { Services } from '../core/services'
import { SystemMessages } from '../notices/records'
import { Travelers, type Traveler } from './records'
import { travelersOf } from './travelers'

const namesOf = ({ form, label }: Traveler): Texts => {
  const { nameZh, nameEn } = profileNameLines(form)
  return [nameZh || nameEn || label, nameEn || nameZh || label]
}

const TITLE: Texts = ['马来西亚停留提醒', 'Your stay in Malaysia']
const LAST: Texts = ['此后不再提醒', 'This is the last reminder']

/** Who is in Malaysia and has to leave within days, or should have left. */
const mustLeaveSoon = (trip: MdacForm, stay: MdacStayItem, day: string) =>
  isMdacArrivalPast(trip, day) && leaveLevel(stay) !== 'info'

/** At most once a day. Gives what kept it from telling. `onlyUrgent`: for a family that hasn't asked. */
export function remindOfStays(
  { db, notices }: Services,
  uid: number,
  { onlyUrgent = false } = {},
): 'ALREADY_TODAY' | 'NO_ARRIVAL' | undefined {
  const day = dayInMalaysia(Date.now())
  const due = onePerPerson(travelersOf(db, uid)).flatMap(traveler => {
    const stay = stayItemForTrip(traveler.form, day)
    if (!stay || (onlyUrgent && !mustLeaveSoon(traveler.form, stay, day))) return []
    const end = plannedEnd(traveler.form, stay)
    const isLast = end < day
    return isLast && traveler.lastRemindedOf === end ? [] : [{ traveler, stay, end, isLast }]
  })
  if (due.length === 0) return 'NO_ARRIVAL'
  if (!isFirstUse(db, `stay-reminder ${uid} ${day}`, 2 * DAY_MS)) return 'ALREADY_TODAY'
  const lines = due.map(({ traveler, stay, isLast }) => reminderLine(namesOf(traveler), stay, isLast))
  const body: Texts = [lines.map(([zh]) => zh).join('\n'), lines.map(([, en]) => en).join('\n')]
  // Today's takes the place of those that nobody has read. What is said for the last time stays.
  const messages = db.collection(SystemMessages)
  const earlier = messages.find({ uid, isRead: false }).filter(each => each.title[0] === TITLE[0])
  messages.delete({ id: earlier.filter(each => !each.body[0].includes(LAST[0])).map(({ id }) => id) })
  notices.tell(uid, TITLE, body, { type: 'system' })
  for (const { traveler, end, isLast } of due) {
    if (isLast) db.collection(Travelers).update(traveler.id, each => (each.lastRemindedOf = end))
  }
  return undefined
}

/** The newest copy: an older one doesn't know yet that its person has left. */
function onePerPerson(travelers: readonly Stored<Traveler>[]): Stored<Traveler>[] {
  const oldestFirst = [...travelers].sort((a, b) => a.updatedAt - b.updatedAt)
  return [...new Map(oldestFirst.map(each => [travelerIdentityKey(each.form) || each.key, each])).values()]
}

function plannedEnd({ arrivalDate, departureDate }: MdacForm, { hasLongVisa, singleDeadline }: MdacStayItem): string {
  const departure = leadingDate(departureDate)
  return hasLongVisa || departure < arrivalDate ? singleDeadline : departure
}

function reminderLine(
  [zhName, enName]: Texts,
  { hasLongVisa, singleDeadline: date, daysUntilDeadline: days }: MdacStayItem,
  isLast: boolean,
): Texts {
  const [zhDeed, enDeed] = hasLongVisa ? ['离境或续签', 'leave or renew'] : ['离境', 'leave']
  const [zh, en] =
    days < 0
      ? [`已超过建议${zhDeed}日（${date}）`, `was due to ${enDeed} by ${date}`]
      : days === 0
        ? [`今天须${zhDeed}（${date}）`, `${enDeed} today (${date})`]
        : [`建议在 ${date} 前${zhDeed}（还剩 ${days} 天）`, `${enDeed} by ${date} (days left: ${days})`]
  if (!isLast) return [`${zhName}：${zh}`, `${enName}: ${en}`]
  return [
    `${zhName}：${zh}。如已离境，请在「入境信息」中点「已离境」；${LAST[0]}`,
    `${enName}: ${en}. If you have left, tap "Departed" in Arrival Info. ${LAST[1]}`,
  ]
}

/** On the day before. */
export function tellOfDeletions({ db, notices }: Services, uid: number): void {
  const tomorrow = dayInMalaysia(Date.now() + DAY_MS)
  for (const traveler of travelersOf(db, uid)) {
    const lastDay = traveler.expiresAt && dayInMalaysia(traveler.expiresAt)
    if (!lastDay || lastDay > tomorrow || !isFirstUse(db, `shared-traveler ${traveler.key}`, 3 * DAY_MS)) continue
    const [zh, en] = namesOf(traveler)
    const title: Texts = [`「${zh}」的入境信息将于 ${lastDay} 删除`, `${en} will be deleted on ${lastDay}`]
    notices.tell(uid, title, SHARED_ARE_DELETED, { type: 'system' })
  }
}
