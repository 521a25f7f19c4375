/** Every change of an account's travelers. Each is stored at once, and reaches the server shortly after. */
import { malaysiaDateKey, toDateKey } from '@/base/dates'
import {
  blankMdacForm,
  MDAC_FIELDS,
  normalizeProfileForm,
  withoutFields,
  type MdacField,
  type MdacForm,
} from '@/model/arrival-card/form'
import {
  dedupeProfilesByIdentity,
  formFingerprint,
  stampChangedFieldTimes,
  travelerIdentityKey,
} from '@/model/arrival-card/profile-merge'
import {
  getActiveProfile,
  getProfileById,
  keepProfiles,
  resolveProfileLabel,
  type MdacProfile,
  type MdacProfileStore,
} from '@/model/arrival-card/profiles'
import { getUserOwnerKey } from '@/session/session-store'
import {
  cancelScheduledPushLocalMdacTravelersToCloud,
  deleteMdacCloudTravelers,
  schedulePushLocalMdacTravelersToCloud,
} from './cloud-sync'
import { clearMdacDraft, clearMdacPendingSubmit, saveMdacDraft } from './drafts'
import { loadMdacProfilesStore, migrateDraftToProfiles, newMdacProfile, saveMdacProfilesStore } from './profile-store'

/** Changes a profile of a freshly loaded store in place. */
function putForm(store: MdacProfileStore, profile: MdacProfile, form: MdacForm): void {
  // Always later than before, also when the clock lags behind another phone's: the sync tells edits by this time.
  const now = Math.max(Date.now(), profile.updatedAt + 1)
  profile.fieldUpdatedAt = stampChangedFieldTimes(profile.form, form, profile.fieldUpdatedAt, now)
  profile.label = resolveProfileLabel(form, store.profiles.indexOf(profile))
  profile.form = form
  profile.updatedAt = now
  profile.dirty = true
}

const copiesOf = (store: MdacProfileStore, { formerIds = [] }: MdacProfile) =>
  formerIds.filter(id => !getProfileById(store, id))

function saveAndPush(store: MdacProfileStore, owner: string): MdacProfileStore {
  saveMdacProfilesStore(store, owner)
  schedulePushLocalMdacTravelersToCloud(owner)
  return store
}

function saveWithoutDoubles(changed: MdacProfileStore, owner: string): MdacProfileStore {
  const { store, orphanIds } = dedupeProfilesByIdentity(changed)
  if (orphanIds.length > 0) void deleteMdacCloudTravelers(orphanIds, owner)
  return saveAndPush(store, owner)
}

/** They would still say what was true before the edit. A copy that will be deleted itself can't stand in for them. */
function deleteCopies(store: MdacProfileStore, profile: MdacProfile, owner: string): void {
  const copies = copiesOf(store, profile)
  if (copies.length === 0 || profile.expiresAt) return
  profile.formerIds = []
  void deleteMdacCloudTravelers(copies, owner)
}

/** Writes nothing when the form is the stored one. */
export function upsertActiveProfileForm(edited: MdacForm, owner = getUserOwnerKey()): MdacProfileStore {
  const store = migrateDraftToProfiles(owner)
  const form = normalizeProfileForm(edited)
  const active = store.activeId ? getProfileById(store, store.activeId) : store.profiles[0]
  if (active && formFingerprint(active.form) === formFingerprint(form)) return store
  if (active) {
    putForm(store, active, form)
    deleteCopies(store, active, owner)
  } else store.profiles.unshift(newMdacProfile(form, 0))
  return saveWithoutDoubles({ ...store, activeId: (active ?? store.profiles[0]!).id }, owner)
}

/** What the app fills in for a new traveler is only a suggestion until somebody has entered the field behind it. */
const SUGGESTED_UNTIL: Partial<Record<MdacField, MdacField>> = {
  phoneCode: 'mobile',
  travelMode: 'flightNo',
  lastPort: 'flightNo',
  accommodation: 'address1',
  state: 'address1',
}

/** Suggestions say nothing against what stands in the same person's form. */
function withoutSuggestions(form: MdacForm, profiles: readonly MdacProfile[]): MdacForm {
  const identity = travelerIdentityKey(form)
  const known = identity && profiles.find(each => travelerIdentityKey(each.form) === identity)?.form
  if (!known) return form
  const isSuggested = (field: MdacField) => {
    const entered = SUGGESTED_UNTIL[field]
    return entered !== undefined && known[field] !== '' && form[entered] === ''
  }
  return withoutFields(form, MDAC_FIELDS.filter(isSuggested))
}

/** The new traveler becomes the active one. Somebody who is in the list already is merged with them. */
export function createMdacProfile(given = blankMdacForm(), owner = getUserOwnerKey()) {
  const { profiles } = loadMdacProfilesStore(owner)
  const profile = newMdacProfile(withoutSuggestions(normalizeProfileForm(given), profiles), profiles.length)
  const store = saveWithoutDoubles({ activeId: profile.id, profiles: [...profiles, profile] }, owner)
  return { store, profileId: store.activeId ?? profile.id }
}

export function deleteMdacProfile(profileId: string, owner = getUserOwnerKey()): MdacProfileStore {
  const before = loadMdacProfilesStore(owner)
  const store = keepProfiles(before, ({ id }) => id !== profileId)
  saveMdacProfilesStore(store, owner)
  const active = getActiveProfile(store)
  if (!active) {
    clearMdacDraft(owner)
    clearMdacPendingSubmit(owner)
  } else if (before.activeId === profileId) saveMdacDraft(active.form, owner)

  cancelScheduledPushLocalMdacTravelersToCloud()
  const deleted = getProfileById(before, profileId)
  const copies = deleted ? copiesOf(store, deleted) : []
  void deleteMdacCloudTravelers([profileId, ...copies], owner).then(() =>
    schedulePushLocalMdacTravelersToCloud(owner, 120),
  )
  return store
}

export function setActiveMdacProfile(profileId: string, owner = getUserOwnerKey()): MdacProfileStore {
  const store = loadMdacProfilesStore(owner)
  return getProfileById(store, profileId) ? saveMdacProfilesStore({ ...store, activeId: profileId }, owner) : store
}

/** "" takes a departure back. The departure itself keeps the visa, so that it can come back as well. */
export type StayMark = { stayStatus: 'departed' | '' } | { stayStatus: 'long_visa'; longVisaExpiry: string }

export function updateMdacProfileStayMark(profileId: string, mark: StayMark, owner = getUserOwnerKey()) {
  const store = migrateDraftToProfiles(owner)
  const profile = getProfileById(store, profileId)
  if (!profile) return { ok: false, store }
  const form = { ...profile.form, stayStatus: mark.stayStatus }
  if (mark.stayStatus === 'long_visa') {
    form.longVisaExpiry = toDateKey(mark.longVisaExpiry)
    if (!form.longVisaExpiry) return { ok: false, store, error: 'INVALID_DATE' }
  } else if (mark.stayStatus === '') {
    if (form.longVisaExpiry) form.stayStatus = 'long_visa'
  } else if (!form.departureDate.trim() || form.departureDate.trim() > malaysiaDateKey()) {
    form.departureDate = malaysiaDateKey()
  }
  putForm(store, profile, form)
  deleteCopies(store, profile, owner)
  return { ok: true, store: saveAndPush(store, owner) }
}
