/** Where an account's travelers lie on the phone. What these functions give is a snapshot: read anew after a wait. */
import { toList, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { hasMdacPersonalData, normalizeProfileForm, type MdacForm } from '@/model/arrival-card/form'
import { stampChangedFieldTimes } from '@/model/arrival-card/profile-merge'
import {
  keepProfiles,
  readProfileStore,
  resolveProfileLabel,
  type MdacProfile,
  type MdacProfileStore,
} from '@/model/arrival-card/profiles'
import { ownerStore } from '@/session/owner/owner-store'
import { loadMdacDraft } from './drafts'

const stores = ownerStore('mdac_profiles_v1_', readProfileStore)

/** Travelers who are gone on this phone, until the server has confirmed it. */
export const deletedTravelerIds = ownerStore('mdac_deleted_ids_v1_', stored => toList(stored).map(toText))

export const loadMdacProfilesStore = stores.read
export const countProfileChanges = stores.countChanges

export function saveMdacProfilesStore(store: MdacProfileStore, owner?: string): MdacProfileStore {
  if (!stores.write(store, owner)) writeLogLine('warn', 'mdac', 'save profiles failed')
  return store
}

export function newMdacProfile(form: MdacForm, position: number): MdacProfile {
  const now = Date.now()
  return {
    id: `p_${now}_${Math.random().toString(36).slice(2, 9).padEnd(7, '0')}`,
    label: resolveProfileLabel(form, position),
    form,
    fieldUpdatedAt: stampChangedFieldTimes({}, form, {}, now),
    updatedAt: now,
    dirty: true,
    cloud: false,
    expiresAt: null,
  }
}

/** Loads and tidies up: a draft becomes the first traveler, and empty ones go unless they are edited or unsent. */
export function migrateDraftToProfiles(owner?: string): MdacProfileStore {
  const store = loadMdacProfilesStore(owner)
  if (store.profiles.length > 0) {
    const kept = keepProfiles(
      store,
      ({ id, form, cloud, dirty }) => id === store.activeId || hasMdacPersonalData(form) || (cloud && dirty),
    )
    return kept.profiles.length < store.profiles.length ? saveMdacProfilesStore(kept, owner) : store
  }
  const draft = loadMdacDraft(owner)
  if (!draft || !hasMdacPersonalData(draft)) return store
  const first = newMdacProfile(normalizeProfileForm(draft), 0)
  return saveMdacProfilesStore({ activeId: first.id, profiles: [first] }, owner)
}
