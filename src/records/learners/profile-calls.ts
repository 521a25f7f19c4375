/** Learner profiles on the server. Only administrators delete one. */
import { toText } from '@/base/fields'
import {
  changeProfile,
  changeProfileOf,
  createProfile,
  deleteProfileOf,
  listProfiles,
  listProfilesOf,
} from '@/model/learners/calls'
import { toLearnerProfiles, type LearnerProfile, type LearnerProfileForm } from '@/model/learners/profiles'
import { send } from '@/session/auth-request'

/** With the children that the spouse shares. */
export async function fetchLearnerProfiles(): Promise<LearnerProfile[]> {
  return toLearnerProfiles((await send(listProfiles)).list)
}

/** Gives the id; a profile without one is new. May fail with the code "ID_CARD_CONFLICT". */
export async function saveLearnerProfile(form: LearnerProfileForm, id: string): Promise<string> {
  if (!id) return toText((await send(createProfile, form)).id)
  await send(changeProfile, { ...form, profileId: id })
  return id
}

export async function fetchAdminLearnerProfiles(uid: number | string): Promise<LearnerProfile[]> {
  return toLearnerProfiles((await send(listProfilesOf, { uid })).list)
}

export function updateAdminLearnerProfile(
  uid: number | string,
  profileId: string,
  form: LearnerProfileForm,
): Promise<unknown> {
  return send(changeProfileOf, { ...form, uid, profileId })
}

export function deleteAdminLearnerProfile(uid: number | string, profileId: string): Promise<unknown> {
  return send(deleteProfileOf, { uid, profileId })
}
