import { toNumber, toRecord, toText } from '@/base/fields'
import { dayInMalaysia } from '../core/days'
import { defineSetting, type Documents } from '../core/documents'
import { DAY_MS, HOUR_MS } from '../core/limits'

interface ReferenceRate {
  /** Yuan for one ringgit. */
  readonly rate: number
  /** The day that it belongs to: banks fix none at weekends. */
  readonly date: string
  /** 0 until a source has answered. */
  readonly fetchedAt: number
}

/** The last answer of the source that the server's settings name. */
const LastRate = defineSetting<ReferenceRate>('exchange-rate', { rate: 0, date: '', fetchedAt: 0 })

const ANSWER_MS = 5000
const NEXT_TRY_MS = 60_000
/** Nobody pays 1,000 yuan for a ringgit: such an answer is about something else. */
const MAX_RATE = 100

/** Without a source, the rate drifts about its usual value, a little each day. */
function standInRate(at: number): ReferenceRate {
  const rate = 1.72 + 0.015 * Math.sin(Math.floor(at / DAY_MS) / 11)
  return { rate, date: dayInMalaysia(at), fetchedAt: at }
}

export function referenceRate(db: Documents, at = Date.now()): ReferenceRate & { readonly isStandIn: boolean } {
  const last = db.read(LastRate)
  const isStandIn = !last.fetchedAt
  return { ...(isStandIn ? standInRate(at) : last), isStandIn }
}

export const yuanPerRinggit = (db: Documents): number => referenceRate(db).rate

/** Reads `{"date": "2026-12-24", "rates": {"CNY": 1.7254}}`, the rates of one ringgit. */
async function askSource(url: string): Promise<ReferenceRate> {
  const answer = await fetch(url, { signal: AbortSignal.timeout(ANSWER_MS) })
  const { date, rates } = toRecord(await answer.json())
  const rate = toNumber(toRecord(rates).CNY) ?? 0
  const day = /^\d{4}-\d{2}-\d{2}/.exec(toText(date))?.[0]
  if (!answer.ok || !day || rate <= 0 || rate > MAX_RATE) throw new Error(`no rate in the answer of ${url}`)
  return { rate, date: day, fetchedAt: Date.now() }
}

/** Gives what asks the source, at most once an hour. Without an answer the last rate stays, with its own date. */
export function rateRenewal(db: Documents, source: string): () => Promise<void> {
  let nextAt = 0
  let asking = Promise.resolve()
  return () => {
    if (!source || Date.now() < nextAt) return asking
    nextAt = Date.now() + HOUR_MS
    asking = askSource(source).then(
      rate => db.write(LastRate, rate),
      error => {
        nextAt = Date.now() + NEXT_TRY_MS
        console.error('[server] no exchange rate', error)
      },
    )
    return asking
  }
}
