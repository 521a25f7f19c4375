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
 * `newer` with what differs between `before` and `own`. Records are merged field by field and lists of things that have an
 * id or a key thing by thing; where both sides changed the same text or number, `own` wins.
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
  const [newerById, beforeById, ownById] = [byId(newer), byId(before), byId(own)]
  if (!newerById || !beforeById || !ownById) {
    // Places of a gallery: each is changed by itself.
    const hasPlaces = newer.length === own.length && before.length === own.length
    return hasPlaces ? own.map((entry, index) => merge(newer[index], before[index], entry)) : own
  }
  const isKept = (id: string) => (beforeById.has(id) ? newerById.has(id) && ownById.has(id) : true)
  const isReordered = !isSameValue(inCommon(beforeById, ownById), inCommon(ownById, beforeById))
  const [first, second] = isReordered ? [ownById, newerById] : [newerById, ownById]
  const ids = [...new Set([...first.keys(), ...second.keys()])].filter(isKept)
  return ids.map(id => {
    if (!ownById.has(id)) return newerById.get(id)
    return newerById.has(id) ? merge(newerById.get(id), beforeById.get(id), ownById.get(id)) : ownById.get(id)
  })
}

const inCommon = (ids: ReadonlyMap<string, unknown>, others: ReadonlyMap<string, unknown>) =>
  [...ids.keys()].filter(id => others.has(id))

/** Null where an entry has no id, or shares it with another one. */
function byId(entries: readonly unknown[]): Map<string, unknown> | null {
  const found = new Map<string, unknown>()
  for (const entry of entries) {
    const id = isRecord(entry) ? (entry.id ?? entry.key) : entry
    if ((typeof id !== 'string' && typeof id !== 'number') || id === '') return null
    found.set(String(id), entry)
  }
  return found.size === entries.length ? found : null
}
