/** What families ask about their trip, and administrators about the packing list that it starts from. */
import { call, type NoFields } from '@/base/calls'
import type { PackingCategory, TravelPackingPreset } from './packing-preset'
import type { TravelPackingAnswer, TravelPackingState } from './packing-state'

/** What a ringgit is worth in yuan: "1.7254", with the day that it is of and the time when it was fetched. */
export const readRinggitRate = call<NoFields, { rate: string; date: string; fetchedAt: string }>(
  'GET',
  '/exchange-rate/myr-cny',
)

export const readPackingPreset = call<NoFields, TravelPackingPreset>('GET', '/travel-packing/preset')
export const readPackingList = call<NoFields, TravelPackingAnswer>('GET', '/user/travel-packing')
/** `before` is the state that the phone began with: only what differs from it is written. */
export const savePackingState = call<{ state: TravelPackingState; before: TravelPackingState }, TravelPackingAnswer>(
  'PUT',
  '/user/travel-packing',
)

export const readEditedPreset = call<NoFields, TravelPackingPreset>('GET', '/admin/travel-packing/preset')
export const savePackingPreset = call<{ categories: PackingCategory[]; revision?: number }, TravelPackingPreset>(
  'PUT',
  '/admin/travel-packing/preset',
)
