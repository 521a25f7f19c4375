import {
  MDAC_PLACE_FIELDS,
  inPlainWords,
  isSameAddress,
  type MdacPlace,
  type MdacPlaceField,
  type PlaceFound,
} from '@/model/arrival-card/address'
import { emptyMdacForm, type MdacForm } from '@/model/arrival-card/form'

/**
 * Which of state, city and postcode a person has set. They belong to an address: a correction keeps them, another address
 * lets them go, and what was set before any address belongs to the first one that tells a place. Addresses are known by
 * their first line, since the second one often keeps its town.
 */
export function createHandSetPlace(form: MdacForm) {
  /**
   * For which address each was set, in the spellings that it has had since: the next correction may start from any of them.
   * "", which is a part of every address, is the next one that tells a place.
   */
  const addresses = new Map<MdacPlaceField, string[]>()
  /** Those that were set before the card was opened. */
  const recognized = new Set<MdacPlaceField>()

  function isFor(line1: string, field: MdacPlaceField): boolean {
    return addresses.get(field)?.some(spelling => isSameAddress(spelling, line1)) ?? false
  }

  /** Where a stored place isn't the one that its address tells, a person has set it. */
  function recognizeStored(line1: string, told: MdacPlace): void {
    const usual = { ...emptyMdacForm(), ...told }
    for (const field of MDAC_PLACE_FIELDS) {
      if (!form[field] || form[field] === usual[field] || addresses.has(field)) continue
      set(field, line1)
      recognized.add(field)
    }
  }

  function set(field: MdacPlaceField, line1: string): void {
    addresses.set(field, [inPlainWords(line1)])
    recognized.delete(field)
  }

  /**
   * Forgets what was set for another address. Gives the finding that counts: what the address tells by itself, or together
   * with the postcode in the form.
   */
  function moveTo<Found extends PlaceFound>(line1: string, told: Found, toldWithPostcode: Found): Found {
    // A postcode such as 50000 is that of a whole town. Another one from there is more exact, unless it is an earlier trip's.
    const isExact =
      !told.isGuess &&
      addresses.has('postcode') &&
      !recognized.has('postcode') &&
      told.place.postcode?.endsWith('000') &&
      toldWithPostcode.place.state === told.place.state &&
      toldWithPostcode.place.postcode === form.postcode
    const isKept = (field: MdacPlaceField) => isFor(line1, field) || (field === 'postcode' && isExact)
    // Many streets are called after other towns. The postcode tells where they are.
    const found = isKept('postcode') && !toldWithPostcode.isGuess ? toldWithPostcode : told
    const address = inPlainWords(line1)
    for (const [field, spellings] of addresses) {
      if (!isFor(line1, field)) {
        if (!found.isGuess && !isKept(field)) addresses.delete(field)
      } else if (spellings.includes('')) {
        if (!told.isGuess) addresses.set(field, [address])
      } else if (!spellings.some(spelling => spelling.includes(address))) {
        // Only whole ones: what is left of an address could be the beginning of any other.
        spellings.push(address)
      }
    }
    return found
  }

  return {
    has: (field: MdacPlaceField) => addresses.has(field),
    set,
    delete: (field: MdacPlaceField) => addresses.delete(field),
    clear: () => addresses.clear(),
    isFor,
    recognizeStored,
    moveTo,
  }
}
