/** Counts what must not happen too often: a text message to a number, a wrong password, a change of a name. */
import { defineCollection, type Documents } from './documents'
import { ApiProblem, type Texts } from './problem'

export const HOUR_MS = 3_600_000
export const DAY_MS = 24 * HOUR_MS

interface Occurrence {
  event: string
  at: number
  keptUntil: number
}

const Occurrences = defineCollection<Occurrence>('occurrences', ['event', 'keptUntil'])

/** `event` says what happened and to whom: "wrong-password 13800010001". Count it for as long as a limit looks back. */
export function countEvent(db: Documents, event: string, keptMs: number): void {
  const at = Date.now()
  const occurrences = db.collection(Occurrences)
  occurrences.delete({ keptUntil: { lte: at } })
  occurrences.insert({ event, at, keptUntil: at + keptMs })
}

export function eventsWithin(db: Documents, event: string, windowMs: number): number {
  return db.collection(Occurrences).count({ event, at: within(windowMs) })
}

/** What lies in the future was counted before somebody put the server's clock back. */
const within = (windowMs: number) => ({ gt: Date.now() - windowMs, lte: Date.now() })

/** How long the next one has to wait when there may be `max` within the window. A maximum of 0 is none. */
export function waitFor(db: Documents, event: string, max: number, windowMs: number): number {
  if (max <= 0) return 0
  const recent = db.collection(Occurrences).find({ event, at: within(windowMs) }, { order: '-at', limit: max })
  return recent.length < max ? 0 : recent.at(-1)!.at + windowMs - Date.now()
}

/** For what is good for one use: true the first time only. */
export function isFirstUse(db: Documents, id: string, validMs: number): boolean {
  const event = `used ${id}`
  if (db.collection(Occurrences).count({ event }) > 0) return false
  countEvent(db, event, validMs)
  return true
}

/** With those that say more than this: "wrong-password 12" takes "wrong-password 12 phone-a" along. */
export function forgetEvents(db: Documents, event: string): void {
  db.collection(Occurrences).delete({ event })
  db.collection(Occurrences).delete({ event: { gt: `${event} `, lt: `${event}!` } })
}

/** For what has turned out to be harmless. */
export function forgetLatest(db: Documents, event: string): void {
  const latest = db.collection(Occurrences).first({ event }, '-at')
  if (latest) db.collection(Occurrences).delete({ id: latest.id })
}

/** The texts say what was too much; when to try again is added. */
export function tooOften(code: string, [zh, en]: Texts, waitMs: number): ApiProblem {
  const retryAfterSeconds = Math.ceil(waitMs / 1000)
  const [zhWait, enWait] = durationTexts(retryAfterSeconds)
  return new ApiProblem(429, code, [`${zh}，请 ${zhWait}后再试`, `${en}. Please try again in ${enWait}`], {
    retryAfterSeconds,
  })
}

function durationTexts(seconds: number): Texts {
  const inUnit = (length: number, zh: string, en: string): Texts => {
    const count = Math.ceil(seconds / length)
    return [`${count} ${zh}`, `${count} ${en}${count === 1 ? '' : 's'}`]
  }
  if (seconds <= 90) return inUnit(1, '秒', 'second')
  return seconds <= 5400 ? inUnit(60, '分钟', 'minute') : inUnit(3600, '小时', 'hour')
}
