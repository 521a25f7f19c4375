import type { FastifyInstance } from 'fastify'
import { DAY_MS, HOUR_MS } from './limits'

/** So long staff still find what they have dealt with. */
export const KEPT_AFTERWARDS_MS = 30 * DAY_MS

/** Deletes what is kept for a while only, also when nobody asks for it any more. */
export class Expiry {
  private readonly ends: (() => void)[] = []

  /** Runs once an hour: `expiry.endBy(() => links.delete({ expiresAt: { lte: Date.now() } }))`. */
  endBy(end: () => void): void {
    this.ends.push(end)
  }

  endOverdue(): void {
    for (const end of this.ends) {
      try {
        end()
      } catch (error) {
        console.error('[server] something is kept for too long', error)
      }
    }
  }

  runWith(api: FastifyInstance): void {
    let timer: NodeJS.Timeout | undefined
    api.addHook('onListen', async () => {
      this.endOverdue()
      timer = setInterval(() => this.endOverdue(), HOUR_MS).unref()
    })
    api.addHook('preClose', async () => clearInterval(timer))
  }
}
