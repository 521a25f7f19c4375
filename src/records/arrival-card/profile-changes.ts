/** Every change of an account's travelers. Each is stored at once, and reaches the server shortly after. */
import { calendarDateKey, toDateKey } from '@/base/dates'
import {
  blankMdacForm,
  hasMdacTravelerName,
  isMdacArrivalPast,
  MDAC_STAY_FIELDS,
  MDAC_TRIP_FIELDS,
  normalizeProfileForm,
  withoutFields,
  type MdacForm,
} from '@/model/arrival-card/form'
import { dedupeProfilesByIdentity, formFingerprint, stampChangedFieldTimes } from '@/model/arrival-card/profile-merge'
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

function saveAndPush(store: MdacProfileStore, written: MdacForm, owner: string): MdacProfileStore {
  saveMdacProfilesStore(store, owner)
  if (hasMdacTravelerName(written)) schedulePushLocalMdacTravelersToCloud(owner)
  return store
}

function saveWithoutDoubles(changed: MdacProfileStore, written: MdacForm, owner: string): MdacProfileStore {
  const { store, orphanIds } = dedupeProfilesByIdentity(changed)
  if (orphanIds.length > 0) void deleteMdacCloudTravelers(orphanIds, owner)
  return saveAndPush(store, written, owner)
}

/** Writes nothing when the form is the stored one. */
export function upsertActiveProfileForm(edited: MdacForm, owner = getUserOwnerKey()): MdacProfileStore {
  const store = migrateDraftToProfiles(owner)
  const form = normalizeProfileForm(edited)
  const active = store.activeId ? getProfileById(store, store.activeId) : store.profiles[0]
  if (active && formFingerprint(active.form) === formFingerprint(form)) return store
  if (active) putForm(store, active, form)
  else store.profiles.unshift(newMdacProfile(form, 0))
  return saveWithoutDoubles({ ...store, activeId: (active ?? store.profiles[0]!).id }, form, owner)
}

/** The new traveler becomes the active one. Somebody who is in the list already is merged with them. */
export function createMdacProfile(given = blankMdacForm(), owner = getUserOwnerKey()) {
  const { profiles } = loadMdacProfilesStore(owner)
  const profile = newMdacProfile(normalizeProfileForm(given), profiles.length)
  const store = saveWithoutDoubles({ activeId: profile.id, profiles: [...profiles, profile] }, profile.form, owner)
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
  const copies = (getProfileById(before, profileId)?.formerIds ?? []).filter(id => !getProfileById(store, id))
  void deleteMdacCloudTravelers([profileId, ...copies], owner).then(() =>
    schedulePushLocalMdacTravelersToCloud(owner, 120),
  )
  return store
}

export function setActiveMdacProfile(profileId: string, owner = getUserOwnerKey()): MdacProfileStore {
  const store = loadMdacProfilesStore(owner)
  return getProfileById(store, profileId) ? saveMdacProfilesStore({ ...store, activeId: profileId }, owner) : store
}

/** Makes room for the next trip. */
export function clearTripStayIfArrivalPast(profileId: string, owner = getUserOwnerKey()) {
  const store = migrateDraftToProfiles(owner)
  const profile = getProfileById(store, profileId)
  if (!profile || !isMdacArrivalPast(profile.form)) return { cleared: false, store }
  const form = withoutFields(profile.form, [...MDAC_TRIP_FIELDS, ...MDAC_STAY_FIELDS, 'stayStatus', 'longVisaExpiry'])
  putForm(store, profile, form)
  return { cleared: true, store: saveAndPush(store, form, owner) }
}

export type StayMark = { stayStatus: 'departed' } | { stayStatus: 'long_visa'; longVisaExpiry: string }

export function updateMdacProfileStayMark(profileId: string, mark: StayMark, owner = getUserOwnerKey()) {
  const store = migrateDraftToProfiles(owner)
  const profile = getProfileById(store, profileId)
  if (!profile) return { ok: false, store }
  const form = { ...profile.form, stayStatus: mark.stayStatus, longVisaExpiry: '' }
  if (mark.stayStatus === 'long_visa') {
    form.longVisaExpiry = toDateKey(mark.longVisaExpiry)
    if (!form.longVisaExpiry) return { ok: false, store, error: 'INVALID_DATE' }
  } else if (!form.departureDate.trim() || form.departureDate.trim() > calendarDateKey()) {
    form.departureDate = calendarDateKey()
  }
  putForm(store, profile, form)
  Object.assign(profile.fieldUpdatedAt, { stayStatus: profile.updatedAt, longVisaExpiry: profile.updatedAt })
  return { ok: true, store: saveAndPush(store, form, owner) }
}
