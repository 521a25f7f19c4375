/**
 * Several people change one record. Whoever saves lays over its newer version only what they have changed themselves,
 * since the version that they had read.
 */
import { isRecord, type LooseRecord } from './fields'

/** Field by field, whatever their order. A field that is undefined counts as missing, as it does in JSON. */
export function isSameValue(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, index) => isSameValue(entry, other[index]))
  }
  if (!isRecord(one) || !isRecord(other)) return false
  return namesOf(one, other).every(name => isSameValue(one[name], other[name]))
}

const namesOf = (...records: LooseRecord[]) => [...new Set(records.flatMap(record => Object.keys(record)))]

/**
 * `newer` with what differs between `before` and `own`. Records are merged field by field and lists thing by thing; where
 * both sides changed the same text or number, `own` wins.
 */
export function layChangesOver<T>(newer: T, before: unknown, own: T): T {
  return merge(newer, before, own) as T
}

function merge(newer: unknown, before: unknown, own: unknown): unknown {
  if (isSameValue(own, before)) return newer
  if (isSameValue(newer, before)) return own
  if (isRecord(newer) && isRecord(own)) {
    const base = isRecord(before) ? before : {}
    const merged = namesOf(newer, own).map(name => [name, merge(newer[name], base[name], own[name])] as const)
    return Object.fromEntries(merged.filter(([, value]) => value !== undefined))
  }
  if (Array.isArray(newer) && Array.isArray(own)) return mergeLists(newer, Array.isArray(before) ? before : [], own)
  return own
}

function mergeLists(newer: readonly unknown[], before: readonly unknown[], own: readonly unknown[]): unknown {
  const hasPlaces = [newer, before, own].every(list => list.length === own.length && list.some(isBlank))
  if (hasPlaces) return own.map((entry, index) => merge(newer[index], before[index], entry))

  // Each thing goes by its place in this list, whichever side it is on.
  const things = [...before]
  const newerThings = recognise(newer, things, before.length)
  const ownThings = recognise(own, things, before.length)
  const isOld = (place: number) => place < before.length
  const ownOrder = [...ownThings.keys()]
  const isReordered = ownOrder.filter(isOld).some((place, index, places) => index > 0 && place < places[index - 1]!)
  const newerOrder = [...newerThings.keys()]
  const places = isReordered ? withOthers(ownOrder, newerOrder) : withOthers(newerOrder, ownOrder)
  return places.flatMap(place => {
    const thing = ownThings.get(place)
    if (!ownThings.has(place)) return isOld(place) ? [] : [newerThings.get(place)]
    if (newerThings.has(place)) return [merge(newerThings.get(place), before[place], thing)]
    // What somebody else has removed stays when it was edited here.
    return isOld(place) && isSameValue(thing, before[place]) ? [] : [thing]
  })
}

/** Each entry by its place among the `things`, which grow by the new ones. Only the first `oldCount` may have changed. */
function recognise(list: readonly unknown[], things: unknown[], oldCount: number): Map<number, unknown> {
  const places = placesOf(list, things, oldCount)
  return new Map(list.map((entry, index) => [places.get(index) ?? things.push(entry) - 1, entry]))
}

/** By the index of an entry, which of the `things` it is or has been. New ones are missing. */
export function placesOf(list: readonly unknown[], things: readonly unknown[], oldCount = things.length) {
  const places = new Map<number, number>()
  const taken = new Set<number>()
  for (const isThis of [isSameValue, hasSameId, isAlike]) {
    const known = isThis === isAlike ? things.slice(0, oldCount) : things
    for (const [index, entry] of list.entries()) {
      const place = places.has(index) ? -1 : known.findIndex((thing, at) => !taken.has(at) && isThis(entry, thing))
      if (place < 0) continue
      places.set(index, place)
      taken.add(place)
    }
  }
  return places
}

const idOf = (entry: unknown) => (isRecord(entry) ? (entry.id ?? entry.key) : undefined)
const hasSameId = (one: unknown, other: unknown) => !isBlank(idOf(one)) && idOf(one) === idOf(other)

/** Things without an id are the same when more than half of what they say is. */
function isAlike(one: unknown, other: unknown): boolean {
  if (!isRecord(one) || !isRecord(other) || !isBlank(idOf(one)) || !isBlank(idOf(other))) return false
  const said = namesOf(one, other).filter(name => saysSomething(one[name]) || saysSomething(other[name]))
  return said.filter(name => isSameValue(one[name], other[name])).length > said.length / 2
}

/** Numbers and switches are alike in things that have nothing to do with each other. */
const saysSomething = (value: unknown) =>
  typeof value === 'string' ? value !== '' : typeof value === 'object' && Object.keys(value ?? {}).length > 0

const isBlank = (value: unknown) => value === undefined || value === null || value === '' || value === 0

/** Those that only the second order has keep their place before what follows them there. */
function withOthers(order: readonly number[], other: readonly number[]): number[] {
  const all = [...order]
  for (const [index, place] of [...other.entries()].reverse()) {
    if (all.includes(place)) continue
    const next = all.indexOf(other[index + 1] ?? -1)
    all.splice(next < 0 ? all.length : next, 0, place)
  }
  return all
}
