import { MAX_PACKING_NAME, sortCategoriesList, type TravelPackingPreset } from '@/model/travel/packing-preset'
import { MAX_CUSTOM_ITEMS, toPackingState, type TravelPackingAnswer } from '@/model/travel/packing-state'
import { requireUser } from '../core/access'
import { list, number, oneOf, optional, readInput, record, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { PackingPreset, PackingStates } from './records'

const id = text({ min: 1, max: 64 })
const name = text({ min: 1, max: MAX_PACKING_NAME })
const sortOrder = optional(number())

const item = (value: unknown) => readInput(value, { id, name, sortOrder, level: oneOf(['essential', 'optional']) })
const category = (value: unknown) => readInput(value, { id, name, sortOrder, items: list(item) })
const customItem = (value: unknown) => readInput(value, { id, name, categoryId: id })

const stateInput = {
  presetRev: optional(number()),
  checked: record(),
  hiddenOptional: list(id, { max: 2000 }),
  customItems: list(customItem, { max: MAX_CUSTOM_ITEMS }),
}

const routes: Routes = (app, { db, deletion }) => {
  const states = db.collection(PackingStates)
  deletion.cleanUpBy(uid => states.delete({ id: uid }))

  const readPreset = async () => db.read(PackingPreset) satisfies TravelPackingPreset
  app.get('/travel-packing/preset', readPreset)
  app.get('/admin/travel-packing/preset', readPreset)

  app.put('/admin/travel-packing/preset', async ({ body }) => {
    const categories = sortCategoriesList(readInput(body, { categories: list(category, { min: 1 }) }).categories)
    if (sharesAnId(categories) || sharesAnId(categories.flatMap(({ items }) => items))) {
      throw new ApiProblem(400, 'DUPLICATE_ID', ['分类或物品的编号重复', 'Two categories or items have the same id'])
    }
    const preset = { categories, updatedAt: Date.now() }
    db.write(PackingPreset, preset)
    return preset satisfies TravelPackingPreset
  })

  app.get('/user/travel-packing', async request => {
    const state = states.get(requireUser(request).id)?.state ?? toPackingState()
    return { preset: db.read(PackingPreset), state } satisfies TravelPackingAnswer
  })

  app.put('/user/travel-packing', async request => {
    const uid = requireUser(request).id
    const sent = readInput(request.body, { state: record({ maxBytes: 100_000 }) })
    const state = toPackingState(readInput(sent.state, stateInput))
    if (!states.update(uid, stored => (stored.state = state))) states.insert({ id: uid, state })
    return { state } satisfies TravelPackingAnswer
  })
}

/** Ticks are kept by id, so two entries with one id would be ticked together. */
const sharesAnId = (entries: readonly { id: string }[]) => new Set(entries.map(({ id }) => id)).size < entries.length

export default routes
