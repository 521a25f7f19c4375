import { lookUpPostcode } from '@/model/arrival-card/calls'
import { openToAnyone } from '../core/access'
import { on } from '../core/calls'
import { optional, readInput, text } from '../core/input'
import type { Routes } from '../core/services'
import { lookUpAddress } from './postcodes'

const line = optional(text({ max: 500 }))

const routes: Routes = app => {
  on(app, lookUpPostcode, openToAnyone, async ({ query }) => {
    const { address1, address2 } = readInput(query, { address1: line, address2: line })
    return { ok: true, data: lookUpAddress(address1 ?? '', address2 ?? '') }
  })
}

export default routes
