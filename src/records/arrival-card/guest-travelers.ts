/** What was filled in before anybody signed in on this phone. */
import { toList, toText } from '@/base/fields'
import { emptyMdacForm, MDAC_FIELDS } from '@/model/arrival-card/form'
import type { MdacProfile, MdacProfileStore } from '@/model/arrival-card/profiles'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import { clearMdacPendingSubmit } from './drafts'
import { listBegunCard, takeCard } from './profile-changes'
import { loadMdacProfilesStore, migrateDraftToProfiles, saveMdacProfilesStore } from './profile-store'

const GUEST = 'anonymous'

/** The guests' travelers whom an account did not want. */
const declinedIds = ownerStore('mdac_declined_guests_v1_', stored => toList(stored).map(toText))

/** Those that the account hasn't been asked about. The one whom the guest edited last comes last. */
export function guestTravelersFor(owner: string): MdacProfile[] {
  if (owner === GUEST) return []
  listBegunCard(GUEST)
  const { profiles, activeId } = migrateDraftToProfiles(GUEST)
  const suggested = emptyMdacForm()
  const declined = declinedIds.read(owner)
  return profiles
    .filter(({ id, form }) => !declined.includes(id) && MDAC_FIELDS.some(field => form[field] && !suggested[field]))
    .sort((a, b) => Number(a.id === activeId) - Number(b.id === activeId))
}

export function takeOverGuestTravelers(travelers: readonly MdacProfile[], owner: string): void {
  for (const traveler of travelers) takeCard(traveler, owner)
  saveMdacProfilesStore({ activeId: null, profiles: [] }, GUEST)
  clearMdacPendingSubmit(GUEST)
}

/**
 * Those who are filled in for an inviter have a list of their own, under this key. Who signs in goes on with what they have
 * entered there as a guest.
 */
export function invitationKey(token: string): string {
  const keyOf = (owner: string) => `invite_${token}_${owner}`
  const [key, guestKey] = [keyOf(getUserOwnerKey()), keyOf(GUEST)]
  const isEmpty = ({ begun, profiles }: MdacProfileStore) => !begun && profiles.length === 0
  const guests = loadMdacProfilesStore(guestKey)
  if (key !== guestKey && !isEmpty(guests) && isEmpty(loadMdacProfilesStore(key))) {
    saveMdacProfilesStore(guests, key)
    saveMdacProfilesStore({ activeId: null, profiles: [] }, guestKey)
  }
  return key
}

export function declineGuestTravelers(travelers: readonly MdacProfile[], owner: string): void {
  declinedIds.write([...declinedIds.read(owner), ...travelers.map(({ id }) => id)], owner)
}
