/**
 * So much of something for each caller, filled up again steadily. It is kept in memory, so it costs nothing to ask at every
 * call; what must outlast a restart, or be counted for days, belongs into `limits.ts`.
 */
export class Allowance {
  /** When each caller's allowance is full again. */
  private readonly fullAt = new Map<string, number>()

  constructor(
    private readonly most: number,
    private readonly windowMs: number,
  ) {}

  /** Takes the amount and gives 0, or takes nothing and gives how long to wait for it. */
  take(caller: string, amount = 1): number {
    // Not the time of day, which somebody may set back.
    const now = performance.now()
    const fullAt = Math.max(this.fullAt.get(caller) ?? 0, now) + (amount / this.most) * this.windowMs
    if (fullAt > now + this.windowMs) return fullAt - now - this.windowMs
    if (this.fullAt.size > 10_000) {
      for (const [each, time] of this.fullAt) if (time <= now) this.fullAt.delete(each)
    }
    this.fullAt.set(caller, fullAt)
    return 0
  }
}
