/*
 * Renews the stored rate if that is due, then answers from the store, so a request may wait for
 * the source.
 */
import { readRinggitRate } from '@/model/travel/calls'
import { openToAnyone } from '../core/access'
import { on } from '../core/calls'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { rateRenewal, referenceRate } from './exchange-rate'

const routes: Routes = (app, { db, rateSource }) => {
  const renew = rateRenewal(db, rateSource)

  on(app, readRinggitRate, openToAnyone, async () => {
    await renew()
    const { rate, date, fetchedAt, isStandIn } = referenceRate(db)
    // With a source configured, an invented rate is refused until the first real answer has been
    // stored.
    if (rateSource && isStandIn) {
      throw new ApiProblem(503, 'NO_RATE', ['汇率暂不可用', 'No exchange rate at the moment'])
    }
    return { rate: rate.toFixed(4), date, fetchedAt: new Date(fetchedAt).toISOString() }
  })
}

export default routes
