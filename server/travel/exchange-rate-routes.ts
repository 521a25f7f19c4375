import { dayInMalaysia } from '../core/days'
import type { Routes } from '../core/services'
import { yuanPerRinggit } from './exchange-rate'

const routes: Routes = app => {
  app.get('/exchange-rate/myr-cny', async () => {
    const now = Date.now()
    return {
      rate: yuanPerRinggit(now).toFixed(4),
      date: dayInMalaysia(now),
      fetchedAt: new Date(now).toISOString(),
    }
  })
}

export default routes
