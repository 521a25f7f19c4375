/** Learner profiles on the server. Only administrators delete one. */
import { toText } from '@/base/fields'
import type { LearnerProfileAnswer, LearnerProfileListAnswer } from '@/model/learners/learner-answers'
import { toLearnerProfiles, type LearnerProfile, type LearnerProfileForm } from '@/model/learners/profiles'
import { authApiRequest } from '@/session/auth-request'

const OWN_PROFILES = '/cefr/profiles'
const profilesOf = (uid: number | string) => `/admin/users/${encodeURIComponent(uid)}/learner-profiles`

async function fetchProfiles(path: string): Promise<LearnerProfile[]> {
  return toLearnerProfiles((await authApiRequest<LearnerProfileListAnswer>({ path })).list)
}

function updateProfile(path: string, id: string, form: LearnerProfileForm): Promise<unknown> {
  return authApiRequest<unknown>({ path: `${path}/${encodeURIComponent(id)}`, method: 'PATCH', data: { ...form } })
}

/** With the children that the spouse shares. */
export function fetchLearnerProfiles(): Promise<LearnerProfile[]> {
  return fetchProfiles(OWN_PROFILES)
}

/** Gives the new id. Like an update it may fail with the code "ID_CARD_CONFLICT". */
export async function createLearnerProfile(form: LearnerProfileForm): Promise<string> {
  const { id } = await authApiRequest<LearnerProfileAnswer>({ path: OWN_PROFILES, method: 'POST', data: { ...form } })
  return toText(id)
}

export function updateLearnerProfile(id: string, form: LearnerProfileForm): Promise<unknown> {
  return updateProfile(OWN_PROFILES, id, form)
}

export function fetchAdminLearnerProfiles(uid: number | string): Promise<LearnerProfile[]> {
  return fetchProfiles(profilesOf(uid))
}

export function updateAdminLearnerProfile(
  uid: number | string,
  id: string,
  form: LearnerProfileForm,
): Promise<unknown> {
  return updateProfile(profilesOf(uid), id, form)
}

export function deleteAdminLearnerProfile(uid: number | string, id: string): Promise<unknown> {
  return authApiRequest<unknown>({ path: `${profilesOf(uid)}/${encodeURIComponent(id)}`, method: 'DELETE' })
}
