/**
 * One thread answers everybody, so each call waits for its turn, and its work is timed. Next comes whoever has needed the
 * least of the thread lately: those who ask for much get the time that nobody else wants.
 */
import type { FastifyRequest } from 'fastify'
import { addressOf } from './access'
import { tooManyAtOnce } from './background'

/** Half of what somebody has needed is forgotten after this time. */
const HALF_LIFE_MS = 5000
/** Short turns follow on each other, since reading and writing for each of them alone takes longer. */
const TURNS_AT_ONCE = 8
/** Whoever has called during a longer one is let in before the next is chosen. */
const LONG_MS = 10
const MOST_LET_IN = 100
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
    let wasLong = false
    const begin = () => {
      if (wasLong) return
      begunAt = performance.now()
      turn = this.takeNext()
      turn.begin()
    }
    const end = () => {
      if (wasLong) return
      const ms = performance.now() - begunAt
      for (const caller of turn.callers) this.work.add(caller, ms)
      wasLong = ms > LONG_MS
    }
    // Of what is set together, each runs as soon as all that the one before has set off is done or waits for something.
    for (let left = Math.min(this.waiting.length, TURNS_AT_ONCE); left > 0; left--) {
      setImmediate(begin)
      setImmediate(end)
    }
    setImmediate(() => this.letIn(wasLong ? MOST_LET_IN : 0))
  }

  /** Node.js accepts one new connection each time that it comes round to its immediates. */
  private letIn(connections: number): void {
    if (connections > 0) return void setImmediate(() => this.letIn(connections - 1))
    this.isTaken = false
    this.next()
  }

  private takeNext(): Turn {
    const work = this.waiting.map(({ callers }) => this.work.of(callers[0]) + this.work.of(callers[1]))
    return this.waiting.splice(work.indexOf(Math.min(...work)), 1)[0]!
  }
}

/** Milliseconds by caller. */
class RecentWork {
  private readonly known = new Map<string, number>()
  private halvedAt = 0

  of(caller: string): number {
    return this.known.get(caller) ?? 0
  }

  add(caller: string, ms: number): void {
    this.known.set(caller, this.of(caller) + ms)
    const now = performance.now()
    if (now - this.halvedAt < HALF_LIFE_MS) return
    this.halvedAt = now
    for (const [each, work] of this.known) {
      if (work < 1) this.known.delete(each)
      else this.known.set(each, work / 2)
    }
  }
}
