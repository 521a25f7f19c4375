/*
 * Stores one packing list for the demo parent, built by `toPackingState` from ticked, hidden and
 * added items.
 */
import { toPackingState } from '@/model/travel/packing-state'
import type { DemoContent } from '../core/services'
import { PackingStates } from '../travel/records'
import { demoAccounts } from './accounts'

/** The demo family is half-way through its packing. */
const fill: DemoContent = ({ db }) => {
  // Only ticked ids are listed. 'custom_pen' has to match an id in `customItems`; 'custom_goggles'
  // is left out and so is still to be packed.
  const packed = [
    'i_passport',
    'i_visa',
    'i_ticket',
    'i_hotel',
    'i_card',
    'i_alipay',
    'i_phone',
    'i_clothes',
    'custom_pen',
  ]
  const state = toPackingState({
    checked: Object.fromEntries(packed.map(id => [id, true])),
    hiddenOptional: ['i_gift'],
    customItems: [
      { id: 'custom_pen', name: '孩子的点读笔', categoryId: 'cat_elec' },
      { id: 'custom_goggles', name: '泳衣和泳镜', categoryId: 'cat_daily' },
    ],
  })
  // The record takes the id of the account.
  db.collection(PackingStates).insert({ id: demoAccounts.parent.id, state })
}

export default fill
