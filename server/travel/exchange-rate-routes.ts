import { dayInMalaysia } from '../core/days'
import { DAY_MS } from '../core/limits'
import type { Routes } from '../core/services'

const routes: Routes = app => {
  app.get('/exchange-rate/myr-cny', async () => {
    const now = Date.now()
    return { rate: rateOn(now / DAY_MS).toFixed(4), date: dayInMalaysia(now), fetchedAt: new Date(now).toISOString() }
  })
}

/** Yuan for one ringgit. No bank is asked: the rate drifts about its usual value, a little each day. */
function rateOn(day: number): number {
  return 1.72 + 0.015 * Math.sin(Math.floor(day) / 11)
}

export default routes
