/** What was filled in before anybody signed in on this phone. */
import { toList, toText } from '@/base/fields'
import { emptyMdacForm, MDAC_FIELDS } from '@/model/arrival-card/form'
import type { MdacProfile } from '@/model/arrival-card/profiles'
import { ownerStore } from '@/session/owner/owner-store'
import { clearMdacPendingSubmit } from './drafts'
import { changeCard, listBegunCard } from './profile-changes'
import { migrateDraftToProfiles, saveMdacProfilesStore } from './profile-store'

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
  for (const traveler of travelers) changeCard(traveler, traveler.form, owner)
  saveMdacProfilesStore({ activeId: null, profiles: [] }, GUEST)
  clearMdacPendingSubmit(GUEST)
}

export function declineGuestTravelers(travelers: readonly MdacProfile[], owner: string): void {
  declinedIds.write([...declinedIds.read(owner), ...travelers.map(({ id }) => id)], owner)
}
