/** Data that belongs to one account. An owner is a key from `getUserOwnerKey`, by default that of the signed-in person. */
import { storage } from '@/phone/storage/storage'
import { getUserOwnerKey } from '../session-store'

/**
 * A stored value for each account, under `prefix` followed by the owner.
 *
 *     const ticks = ownerStore('packing_ticks_v1_', stored => toList(stored).map(toText))
 *     ticks.write([...ticks.read(), 'passport'])
 *
 * `normalize` also gets `undefined`, when nothing is stored.
 */
export function ownerStore<Value>(prefix: string, normalize: (stored: unknown) => Value) {
  return {
    read: (owner = getUserOwnerKey()): Value => normalize(storage.get(prefix + owner)),
    /** Reads a large value ahead, so that `read` needn't hold up the app for it. */
    open: (owner = getUserOwnerKey()): Promise<void> => storage.open(prefix + owner),
    /** False when the value could not be kept. */
    write: (value: Readonly<Value>, owner = getUserOwnerKey()): boolean => storage.set(prefix + owner, value),
    remove: (owner = getUserOwnerKey()): void => storage.remove(prefix + owner),
    /** By this a sync sees that its answer is out of date. */
    countChanges: (owner: string): number => storage.countChanges(prefix + owner),
  }
}

/** A value in memory that starts afresh when another account signs in. */
export function ownerMemory<Value>(initial: (owner: string) => Value) {
  let held: { owner: string; value: Value } | undefined

  return {
    read(): Value {
      const owner = getUserOwnerKey()
      if (held?.owner !== owner) held = { owner, value: initial(owner) }
      return held.value
    },
    /** Pass the owner from when the work began. False, and nothing is kept, when the account has changed since. */
    write(value: Value, owner = getUserOwnerKey()): boolean {
      if (owner !== getUserOwnerKey()) return false
      held = { owner, value }
      return true
    },
  }
}
