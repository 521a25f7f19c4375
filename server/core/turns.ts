/**
 * One thread answers everybody, so each call waits for its turn, and its work is timed. Next comes whoever has needed the
 * least of the thread lately: those who ask for much get the time that nobody else wants.
 */
import { addressOf } from './access'
import { tooManyAtOnce } from './background'
import type { FastifyRequest } from 'fastify'

/** Half of what somebody has needed is forgotten after this time. */
const HALF_LIFE_MS = 5000
/** Far more than phones send at once. What waits is kept in memory, and an account's calls may be large. */
const MOST_WAITING = { account: 50, guests: 1000 }

interface Turn {
  /** The address, and the account or all guests behind that address. */
  readonly callers: readonly [address: string, account: string]
  begin(): void
}

export class Turns {
  private readonly waiting: Turn[] = []
  private readonly work = new RecentWork()
  private isTaken = false

  /** The turn lasts until the call waits for something else, such as a file, or has its answer. */
  take(request: FastifyRequest): Promise<void> {
    const address = addressOf(request)
    const account = request.user ? `account ${request.user.id}` : `guests ${address}`
    const most = request.user ? MOST_WAITING.account : MOST_WAITING.guests
    if (this.waiting.filter(({ callers }) => callers[1] === account).length >= most) throw tooManyAtOnce
    return new Promise(resolve => {
      this.waiting.push({ callers: [address, account], begin: resolve })
      this.next()
    })
  }

  private next(): void {
    if (this.isTaken || this.waiting.length === 0) return
    this.isTaken = true
    let turn: Turn
    let begunAt: number
    // Of two that are set together, the second runs as soon as all that the first has set off is done or waits.
    setImmediate(() => {
      turn = this.takeNext()
      begunAt = performance.now()
      turn.begin()
    })
    setImmediate(() => {
      for (const caller of turn.callers) this.work.add(caller, performance.now() - begunAt)
      this.isTaken = false
      this.next()
    })
  }

  private takeNext(): Turn {
    const now = performance.now()
    const work = this.waiting.map(({ callers }) => this.work.of(callers[0], now) + this.work.of(callers[1], now))
    return this.waiting.splice(work.indexOf(Math.min(...work)), 1)[0]!
  }
}

/** Milliseconds by caller, of which the older ones count less and less. */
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
