/**
 * One thread answers everybody, so each call waits for its turn, and its work is timed. Next comes whoever has needed the
 * least of the thread lately. Those who need far more than phones do also leave it free in between: else each of the others
 * would find it busy. They are slower then, but never refused.
 */
import type { FastifyRequest } from 'fastify'
import { addressOf } from './access'
import { tooManyAtOnce } from './background'

/** Milliseconds of work lately, a fifth and half of the time. A phone that starts the app needs less than 100. */
const ALLOWANCE = { account: 1500, address: 3600 }
/** What it takes besides to read a call and to send its answer. */
const CALL_MS = 0.5
/** Half of the work is forgotten after this time. */
const HALF_LIFE_MS = 5000
/** Whoever has had the server alone for so long may use all of it. */
const ALONE_MS = 2000
const PAUSE_MS = 20
/** Between two rounds of turns the server reads, writes, and lets in one more phone. */
const ROUND_MS = 10
/** So after a long turn it takes that long, or this long, for those who came meanwhile. */
const MOST_FREE_MS = 100
/** Of the allowance. Whoever has used less begins at once. */
const LITTLE = 0.1
/** Far more than phones send at once. What waits is kept in memory, and an account's calls may be large. */
const MOST_WAITING = { account: 50, guests: 1000 }

interface Turn {
  readonly address: string
  /** Empty for guests. */
  readonly account: string
  begin(): void
}

export class Turns {
  private readonly waiting: Turn[] = []
  private readonly work = new RecentWork()
  private isUnderWay = false
  private pause: NodeJS.Timeout | undefined
  private freeUntil = 0
  private latest = { address: '', at: -Infinity }
  private latestOfOthers = this.latest

  /** The turn lasts until the call waits for something else, such as a file, or has its answer. */
  take(request: FastifyRequest): Promise<void> {
    const address = addressOf(request)
    const account = request.user ? `account ${request.user.id}` : ''
    const own = this.waiting.filter(turn => turn.account === account && (account || turn.address === address))
    if (own.length >= (account ? MOST_WAITING.account : MOST_WAITING.guests)) throw tooManyAtOnce
    return new Promise(resolve => {
      this.waiting.push({ address, account, begin: resolve })
      this.next()
    })
  }

  private next(): void {
    if (this.isUnderWay || this.waiting.length === 0) return
    clearTimeout(this.pause)
    this.isUnderWay = true
    let turn: Turn | undefined
    let begunAt = 0
    let endsAt = Infinity
    let mustPause = false
    const begin = () => {
      begunAt = performance.now()
      endsAt = Math.min(endsAt, begunAt + ROUND_MS)
      turn = undefined
      if (mustPause || begunAt > endsAt) return
      turn = this.takeNext(begunAt)
      mustPause = !turn
      turn?.begin()
    }
    const end = () => turn && this.count(turn, performance.now() - begunAt)
    // Of what is set together, each runs as soon as all that the one before has set off is done or waits for something.
    for (let left = this.waiting.length; left > 0; left--) {
      setImmediate(begin)
      setImmediate(end)
    }
    setImmediate(() => {
      this.isUnderWay = false
      if (mustPause) this.pause = setTimeout(() => this.next(), PAUSE_MS)
      else this.next()
    })
  }

  /** Undefined while the server is to be left free. */
  private takeNext(now: number): Turn | undefined {
    const used = this.waiting.map(
      ({ address, account }) =>
        this.work.of(address, now) / ALLOWANCE.address + this.work.of(account, now) / ALLOWANCE.account,
    )
    const least = Math.min(...used)
    const at = used.indexOf(least)
    const other = this.latest.address === this.waiting[at]!.address ? this.latestOfOthers : this.latest
    const mustWait = least > 1 || (least > LITTLE && now < this.freeUntil)
    if (mustWait && now - other.at < ALONE_MS) return undefined
    return this.waiting.splice(at, 1)[0]
  }

  private count({ address, account }: Turn, ms: number): void {
    this.work.add(address, ms + CALL_MS)
    if (account) this.work.add(account, ms + CALL_MS)
    if (this.latest.address !== address) this.latestOfOthers = this.latest
    const now = performance.now()
    this.latest = { address, at: now }
    if (ms > ROUND_MS) this.freeUntil = now + Math.min(ms, MOST_FREE_MS)
  }
}

/** By caller; the older it is, the less it counts. */
class RecentWork {
  private readonly known = new Map<string, { ms: number; at: number }>()

  of(caller: string, now: number): number {
    const { ms, at } = this.known.get(caller) ?? { ms: 0, at: 0 }
    return ms * 0.5 ** ((now - at) / HALF_LIFE_MS)
  }

  add(caller: string, ms: number): void {
    const now = performance.now()
    if (this.known.size > 10_000) {
      for (const each of this.known.keys()) if (this.of(each, now) < 1) this.known.delete(each)
    }
    this.known.set(caller, { ms: this.of(caller, now) + ms, at: now })
  }
}
