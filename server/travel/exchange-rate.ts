import { DAY_MS } from '../core/limits'

/** Yuan for one ringgit. No bank is asked: the rate drifts about its usual value, a little each day. */
export function yuanPerRinggit(at = Date.now()): number {
  return 1.72 + 0.015 * Math.sin(Math.floor(at / DAY_MS) / 11)
}
