import { writeLogLine } from '@/base/log'
import { getCurrentUser, getUserOwnerKey } from '../session-store'

interface OwnerSyncOptions<Answer> {
  /** For the log. */
  name: string
  /** How long `schedule` waits for further changes. */
  delayMs?: number
  /** Reads the owner's data and sends it. With several requests, ask `isSignedInAs` before each later one. */
  send: (owner: string) => Promise<Answer>
  apply: (answer: Answer, owner: string) => void
  /** When one of these is written during the request, the answer would undo that: it is dropped and the sync repeats. */
  stores?: readonly { countChanges: (owner: string) => number }[]
}

/** Requests carry the token of whoever is signed in, so only that account's data may be sent or stored. */
export function isSignedInAs(owner: string): boolean {
  return getCurrentUser() !== null && owner === getUserOwnerKey()
}

/**
 * Exchanges one account's data with the server, one request at a time. It neither sends nor applies anything once
 * another account is signed in.
 *
 *     const tickSync = ownerSync({
 *       name: 'packing',
 *       delayMs: 600,
 *       stores: [ticks],
 *       send: owner => putTicks(ticks.read(owner)),
 *       apply: (answer, owner) => ticks.write(answer.ticks, owner),
 *     })
 *     ticks.write(ticked)
 *     tickSync.schedule()
 */
export function ownerSync<Answer>({ name, delayMs = 0, send, apply, stores = [] }: OwnerSyncOptions<Answer>) {
  const running = new Map<string, Promise<Answer | null>>()
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  const countChanges = (owner: string) => stores.reduce((sum, store) => sum + store.countChanges(owner), 0)

  /** For after each change: a burst of them gives one sync. */
  function schedule(owner = getUserOwnerKey(), ms = delayMs): void {
    cancelScheduled(owner)
    // A running sync that watches the stores repeats by itself.
    const timer = setTimeout(() => void (stores.length ? run(owner) : runFresh(owner)), ms)
    timers.set(owner, timer)
  }

  function cancelScheduled(owner = getUserOwnerKey()): void {
    clearTimeout(timers.get(owner))
    timers.delete(owner)
  }

  /** Syncs now, or joins the running sync. Gives the applied answer; null when it failed or the owner isn't signed in. */
  function run(owner = getUserOwnerKey()): Promise<Answer | null> {
    if (!isSignedInAs(owner)) return Promise.resolve(null)
    const sync = running.get(owner) ?? exchange(owner).finally(() => running.delete(owner))
    running.set(owner, sync)
    return sync
  }

  /** Like `run`, but waits for a running sync and then sends anew: for when the server must know what is stored now. */
  async function runFresh(owner = getUserOwnerKey()): Promise<Answer | null> {
    if (running.has(owner)) await running.get(owner)
    return run(owner)
  }

  async function exchange(owner: string): Promise<Answer | null> {
    cancelScheduled(owner)
    const changesWhenSent = countChanges(owner)
    const answer = await send(owner).catch(error => {
      writeLogLine('warn', name, 'sync failed', error)
      return null
    })
    if (!isSignedInAs(owner)) return null
    if (countChanges(owner) !== changesWhenSent) return exchange(owner)
    if (answer !== null) apply(answer, owner)
    return answer
  }

  return { schedule, cancelScheduled, run, runFresh }
}
