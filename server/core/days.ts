import { HOUR_MS } from './limits'

/** The date in Malaysia and China, "2026-07-01", wherever the server stands. */
export function dayInMalaysia(time: number): string {
  return new Date(time + 8 * HOUR_MS).toISOString().slice(0, 10)
}

/** When this day began there. */
export function startOfToday(): number {
  return Date.parse(`${dayInMalaysia(Date.now())}T00:00+08:00`)
}
