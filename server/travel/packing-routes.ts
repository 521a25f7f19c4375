/*
 * Keeps one packing preset for everybody, as a setting, and one packing state for each account.
 * Saving the preset replaces it whole and is tied to the revision that the editor has seen. Saving
 * a state lays the phone's changes over the stored one if the phone also sends what it started
 * from, and replaces it otherwise.
 */
import type { Sent } from '@/base/calls'
import { layChangesOver } from '@/base/changes'
import {
  readEditedPreset,
  readPackingList,
  readPackingPreset,
  savePackingPreset,
  savePackingState,
} from '@/model/travel/calls'
import {
  MAX_PACKING_NAME,
  sortCategoriesList,
  type PackingCategory,
  type PackingItem,
  type TravelPackingPreset,
} from '@/model/travel/packing-preset'
import { MAX_CUSTOM_ITEMS, toPackingState, type TravelPackingState } from '@/model/travel/packing-state'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import { list, number, oneOf, optional, readInput, record, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { seenRevision, settingRevision, writeSeenSetting } from '../core/versions'
import { PackingPreset, PackingStates } from './records'

const id = text({ min: 1, max: 64 })
const name = text({ min: 1, max: MAX_PACKING_NAME })
const sortOrder = optional(number())

const item = (value: unknown) =>
  readInput(value as Sent<PackingItem>, { id, name, sortOrder, level: oneOf(['essential', 'optional']) })
const category = (value: unknown) =>
  readInput(value as Sent<PackingCategory>, { id, name, sortOrder, items: list(item) })
const customItem = (value: unknown) =>
  readInput(value as Sent<TravelPackingState['customItems'][number]>, { id, name, categoryId: id })

/**
 * The limit on custom items is deliberately wide here. The real one depends on what is stored and
 * is checked when the state is saved.
 */
const stateInput = {
  presetRev: optional(number()),
  checked: record(),
  hiddenOptional: list(id, { max: 2000 }),
  customItems: list(customItem, { max: 10 * MAX_CUSTOM_ITEMS }),
}

const routes: Routes = (app, { db, deletion }) => {
  const states = db.collection(PackingStates)
  // A state has the account's id as its own, so there is at most one to delete.
  deletion.cleanUpBy(uid => states.delete({ id: uid }))

  on(app, readPackingPreset, openToAnyone, async () => db.read(PackingPreset))

  // Adds the revision that an editor has to send back when saving. The plain preset is read
  // without it.
  const editedPreset = (): TravelPackingPreset => ({
    ...db.read(PackingPreset),
    revision: settingRevision(db, PackingPreset),
  })
  on(app, readEditedPreset, async () => editedPreset())

  on(app, savePackingPreset, async request => {
    const sent = readInput(request.body, { categories: list(category, { min: 1 }), revision: seenRevision })
    const categories = sortCategoriesList(sent.categories)
    // Items are compared across all categories, so one id in two categories is refused too. A
    // category and an item may share an id, as the two checks are separate.
    if (sharesAnId(categories) || sharesAnId(categories.flatMap(({ items }) => items))) {
      throw new ApiProblem(400, 'DUPLICATE_ID', ['分类或物品的编号重复', 'Two categories or items have the same id'])
    }
    const preset = { categories, updatedAt: Date.now() }
    writeSeenSetting(db, requireUser(request), sent.revision, PackingPreset, preset)
    // Read again after writing, so the answer carries the new revision for the next save.
    return editedPreset()
  })

  on(app, readPackingList, async request => {
    // An account that has saved nothing gets a fresh state, which isn't stored by reading it.
    const state = states.get(requireUser(request).id)?.state ?? toPackingState()
    return { preset: db.read(PackingPreset), state }
  })

  on(app, savePackingState, async request => {
    const uid = requireUser(request).id
    const sent = readInput(request.body, {
      state: record({ maxBytes: 100_000 }),
      before: optional(record({ maxBytes: 100_000 })),
    })
    // The size of the whole record is limited first, then its fields are read one by one.
    const own = toPackingState(readInput(sent.state as unknown as Sent<TravelPackingState>, stateInput))
    const stored = states.get(uid)?.state
    // Items that two phones have added at the same time may be more than one could add, and all stay.
    if (own.customItems.length > Math.max(MAX_CUSTOM_ITEMS, stored?.customItems.length ?? 0)) {
      // If merging has left two items more than the limit, a phone may send that many again, but
      // not one more.
      throw new ApiProblem(400, 'TOO_MANY_ITEMS', [
        `自定义物品最多 ${MAX_CUSTOM_ITEMS} 个`,
        `Up to ${MAX_CUSTOM_ITEMS} custom items`,
      ])
    }
    // Two parents pack at once, so only what this phone has changed is written.
    const state = stored && sent.before ? layChangesOver(stored, toPackingState(sent.before), own) : own
    // The first save finds nothing to update and inserts instead.
    if (!states.update(uid, stored => (stored.state = state))) states.insert({ id: uid, state })
    // The phone gets the merged state, which may hold changes from another phone.
    return { state }
  })
}

/** Ticks are kept by id, so two entries with one id would be ticked together. */
const sharesAnId = (entries: readonly { id: string }[]) => new Set(entries.map(({ id }) => id)).size < entries.length

export default routes
