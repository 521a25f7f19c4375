/** Every change of an account's travelers. Each is stored at once, and reaches the server shortly after. */
import { malaysiaDateKey, toDateKey } from '@/base/dates'
import type { MdacField, MdacForm } from '@/model/arrival-card/form'
import { isMdacPersonalComplete } from '@/model/arrival-card/form-checks'
import { keepApart } from '@/model/arrival-card/look-alikes'
import { findPassportHolder } from '@/model/arrival-card/passport-holder'
import {
  dedupeProfilesByIdentity,
  formFingerprint,
  mergeFormsByLatestFields,
  stampChangedFieldTimes,
} from '@/model/arrival-card/profile-merge'
import {
  findCard,
  getActiveProfile,
  getProfileById,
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
import { clearMdacPendingSubmit } from './drafts'
import { loadMdacProfilesStore, migrateDraftToProfiles, saveMdacProfilesStore } from './profile-store'

/** Changes a profile of a freshly loaded store in place. */
function putForm(store: MdacProfileStore, profile: MdacProfile, form: MdacForm, entered?: readonly MdacField[]): void {
  // Always later than before, also when the clock lags behind another phone's: the sync tells edits by this time.
  const now = Math.max(Date.now(), profile.updatedAt + 1)
  profile.fieldUpdatedAt = stampChangedFieldTimes(profile.form, form, profile.fieldUpdatedAt, now, entered)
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

/** They would still say what was true before the edit. A copy that will be deleted itself can't stand in for them. */
function deleteCopies(store: MdacProfileStore, profile: MdacProfile, owner: string): void {
  const copies = copiesOf(store, profile)
  if (copies.length === 0 || profile.expiresAt) return
  profile.formerIds = []
  void deleteMdacCloudTravelers(copies, owner)
}

export interface CardChange {
  /** Somebody who is in the list already is merged with the card. Until it joins, it stays the one that was begun. */
  joins?: boolean
  /** The fields that a person has filled in, by default all. The app has only suggested the others. */
  entered?: readonly MdacField[]
}

/** Writes a card's form, and gives the card as it is stored. */
export function changeCard(
  card: MdacProfile,
  form: MdacForm,
  owner = getUserOwnerKey(),
  { joins = true, entered }: CardChange = {},
): MdacProfile {
  const store = loadMdacProfilesStore(owner)
  const stored = findCard(store, card.id) ?? card
  const isListed = store.profiles.includes(stored)
  if (isListed && formFingerprint(stored.form) === formFingerprint(form)) return stored
  const begun = store.begun === stored ? undefined : store.begun
  if (!isListed && !joins && begun) {
    // Of another page. Only one is kept beside the list.
    listBegunCard(owner)
    return changeCard(card, form, owner, { joins, entered })
  }
  putForm(store, stored, form, entered)
  store.blank = undefined
  if (!isListed && !joins) return saveMdacProfilesStore({ ...store, activeId: stored.id, begun: stored }, owner).begun!
  const profiles = isListed ? store.profiles : [...store.profiles, stored]
  const merged = dedupeProfilesByIdentity({ ...store, activeId: stored.id, profiles, begun })
  const survivor = getActiveProfile(merged)!
  deleteCopies(merged, survivor, owner)
  saveAndPush(merged, owner)
  return survivor
}

/** Who was only begun joins the list. */
export function listBegunCard(owner = getUserOwnerKey()): void {
  const { begun, profiles } = loadMdacProfilesStore(owner)
  if (begun) changeCard(begun, keepApart(begun.form, { profiles }).storable, owner)
}

/** A card of another list joins this one. If it is here already, each field stays as it was entered last. */
export function takeCard(card: MdacProfile, owner = getUserOwnerKey()): void {
  const own = findCard(loadMdacProfilesStore(owner), card.id)
  changeCard(card, own ? mergeFormsByLatestFields(own, card).form : card.form, owner)
}

/**
 * Those who are filled in for an inviter have a list of their own. Who is complete joins that of the signed-in person, but
 * changes nobody who was in it before: their own trip may be another one.
 */
export function copyInvited(invitation: string): void {
  const invited = loadMdacProfilesStore(invitation)
  for (const card of invited.profiles) {
    if (!card.dirty || !isMdacPersonalComplete(card.form, { strictCn: card.form.nationality === 'CHN' })) continue
    const store = loadMdacProfilesStore()
    if (getProfileById(store, card.id) || !findPassportHolder(store.profiles, card.form)) takeCard(card)
    card.dirty = false
  }
  saveMdacProfilesStore(invited, invitation)
}

export function deleteMdacProfile(profileId: string, owner = getUserOwnerKey()): MdacProfileStore {
  const before = loadMdacProfilesStore(owner)
  // The server has never heard of a card that was only begun.
  if (before.begun?.id === profileId) return saveMdacProfilesStore({ ...before, begun: undefined }, owner)
  const store = { ...before, profiles: before.profiles.filter(({ id }) => id !== profileId) }
  saveMdacProfilesStore(store, owner)
  if (store.profiles.length === 0) clearMdacPendingSubmit(owner)

  cancelScheduledPushLocalMdacTravelersToCloud()
  const deleted = getProfileById(before, profileId)
  const copies = deleted ? copiesOf(store, deleted) : []
  void deleteMdacCloudTravelers([profileId, ...copies], owner).then(() =>
    schedulePushLocalMdacTravelersToCloud(owner, 120),
  )
  return store
}

/** Notes who is on the form page. Until something is entered on a card, whoever was there before stays the active one. */
export function openCard(card: MdacProfile | undefined, owner: string): void {
  const store = loadMdacProfilesStore(owner)
  const isBlank = !card?.updatedAt
  saveMdacProfilesStore(isBlank ? { ...store, blank: card } : { ...store, activeId: card.id, blank: undefined }, owner)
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
