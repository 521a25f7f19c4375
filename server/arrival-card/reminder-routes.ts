import { setImmediate } from 'node:timers/promises'
import { remindOfStay } from '@/model/notices/calls'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { dayInMalaysia } from '../core/days'
import { HOUR_MS } from '../core/limits'
import type { Routes } from '../core/services'
import { remindOfStays, tellOfDeletions } from './reminders'

/** Nobody is woken up. */
const FIRST_HOUR = 9

const routes: Routes = (app, services) => {
  /** Phones ask when they are used. */
  on(app, remindOfStay, async request => {
    const { id: uid } = requireUser(request)
    const skipped = remindOfStays(services, uid)
    const day = dayInMalaysia(Date.now())
    return skipped ? { day, skipped } : { day, created: true }
  })

  let toldOn = ''
  let timer: NodeJS.Timeout | undefined

  /** For whoever doesn't open the app. */
  async function tellEverybody(): Promise<void> {
    const morning = dayInMalaysia(Date.now() - FIRST_HOUR * HOUR_MS)
    if (toldOn === morning || morning < dayInMalaysia(Date.now())) return
    toldOn = morning
    for (const uid of services.db.collection(Users).findIds()) {
      await setImmediate()
      if (!timer) return
      remindOfStays(services, uid, { onlyUrgent: true })
      tellOfDeletions(services, uid)
    }
  }

  app.addHook('onListen', async () => {
    const attempt = () => void tellEverybody().catch(error => console.error('[server] no reminders', error))
    timer = setInterval(attempt, HOUR_MS).unref()
  })
  app.addHook('preClose', async () => {
    clearInterval(timer)
    timer = undefined
  })
}

export default routes
