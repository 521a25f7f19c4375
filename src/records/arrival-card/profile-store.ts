/** Where an account's travelers lie on the phone. What these functions give is a snapshot: read anew after a wait. */
import { isRecord, toList, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { hasMdacPersonalData, normalizeProfileForm, type MdacForm } from '@/model/arrival-card/form'
import { stampChangedFieldTimes } from '@/model/arrival-card/profile-merge'
import { readProfileStore, type MdacProfile, type MdacProfileStore } from '@/model/arrival-card/profiles'
import { ownerStore } from '@/session/owner/owner-store'

const stores = ownerStore('mdac_profiles_v1_', readProfileStore)
/** Earlier versions kept a form that was no traveler yet in these. */
const formerStores = ['mdac_unfinished_form_v1_', 'mdac_form_draft_v1_'].map(prefix =>
  ownerStore(prefix, stored => (isRecord(stored) ? normalizeProfileForm(stored) : undefined)),
)

/** Travelers who are gone on this phone, until the server has confirmed it. */
export const deletedTravelerIds = ownerStore('mdac_deleted_ids_v1_', stored => toList(stored).map(toText))

export const countProfileChanges = stores.countChanges

export function saveMdacProfilesStore(store: MdacProfileStore, owner?: string): MdacProfileStore {
  if (!stores.write(store, owner)) writeLogLine('warn', 'mdac', 'save profiles failed')
  return store
}

export function loadMdacProfilesStore(owner?: string): MdacProfileStore {
  const store = stores.read(owner)
  const [unfinished, draft] = formerStores.map(former => former.read(owner))
  if (!unfinished && !draft) return store
  // With travelers in the list, the draft was a copy of one of them.
  const form = unfinished ?? (store.profiles.length === 0 ? draft : undefined)
  if (form && !store.begun) saveMdacProfilesStore({ ...store, begun: { ...newMdacProfile(form), updatedAt: 1 } }, owner)
  for (const former of formerStores) former.remove(owner)
  return stores.read(owner)
}

/** What a card begins with is only suggested. */
export function newMdacProfile(form: MdacForm): MdacProfile {
  return {
    id: `p_${Date.now()}_${Math.random().toString(36).slice(2, 9).padEnd(7, '0')}`,
    label: '',
    form,
    fieldUpdatedAt: stampChangedFieldTimes({}, form, {}, 0, []),
    updatedAt: 0,
    dirty: true,
    cloud: false,
    expiresAt: null,
  }
}

/** Whoever was begun is the first traveler of an empty list. Empty ones go, unless they are edited or unsent. */
export function migrateDraftToProfiles(owner?: string): MdacProfileStore {
  const store = loadMdacProfilesStore(owner)
  const { profiles, begun } = store
  if (profiles.length === 0 && begun && hasMdacPersonalData(begun.form))
    return saveMdacProfilesStore({ activeId: begun.id, profiles: [begun] }, owner)
  const kept = profiles.filter(
    ({ id, form, cloud, dirty }) => id === store.activeId || hasMdacPersonalData(form) || (cloud && dirty),
  )
  return kept.length < profiles.length ? saveMdacProfilesStore({ ...store, profiles: kept }, owner) : store
}
