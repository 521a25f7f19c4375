import { computed, shallowRef } from 'vue'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

/**
 * What `useOfferedEdits` stands on, for edits of another shape than one form, such as a list whose rows are saved one by one.
 * They outlast leaving the page and a reload, and the next opening offers them to the same account.
 *
 *     const offer = createEditsOffer('packing_preset', toCategories)
 *     offer.keep(changed) // with each edit, and null once they are saved
 *
 *     <UnsavedNote v-if="offer.offered.value" @restore="restore" @discard="offer.discard" />
 */
export function createEditsOffer<Edits>(name: string, normalize: (stored: unknown) => Edits | null) {
  const owner = getUserOwnerKey()
  const store = ownerStore(`${name}_unsaved_`, normalize)
  const earlier = shallowRef(store.read(owner))
  let present: Edits | null = null

  function write(): void {
    if (getUserOwnerKey() !== owner) return
    // Nothing new can be edited while earlier work is offered.
    const edits = earlier.value ?? present
    if (edits) store.write(edits, owner)
    else store.remove(owner)
  }

  return {
    /** The edits of an earlier opening, until they are restored or discarded. */
    offered: computed(() => (getUserOwnerKey() === owner ? earlier.value : null)),
    keep(edits: Edits | null): void {
      present = edits
      write()
    },
    /** Present edits were left without a decision: they are offered, as after a reload. */
    offerAgain(): void {
      earlier.value = present ?? earlier.value
      present = null
    },
    /** Ends the offer, whether the edits were restored or refused. */
    discard(): void {
      earlier.value = null
      write()
    },
  }
}
