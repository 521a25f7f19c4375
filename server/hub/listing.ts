/** What the routes for families and those for staff have in common. */
import { HUB_MODULE_TREE, HUB_SUB_META, type HubModule, type HubSub } from '@/model/hub/hub-tables'
import type { Documents, Stored } from '../core/documents'
import { oneOf } from '../core/input'
import { HubOptions, type OptionLibraries } from '../institutions/option-library-records'
import type { StoredHubItem } from './records'

export const moduleInput = oneOf(HUB_MODULE_TREE.map(({ key }) => key))
export const subInput = oneOf(Object.keys(HUB_SUB_META) as HubSub[])

/** Recommended ones first, then the smallest number, as the editor promises, then the newest. */
export function inListOrder(a: Stored<StoredHubItem>, b: Stored<StoredHubItem>): number {
  return (
    Number(b.is_recommended === true) - Number(a.is_recommended === true) ||
    Number(a.sort_order) - Number(b.sort_order) ||
    b.id - a.id
  )
}

export function readHubOptions(db: Documents, module: HubModule): OptionLibraries {
  return db.read(HubOptions)[module] ?? { regionOptions: [], homeSloganTagOptions: [] }
}
