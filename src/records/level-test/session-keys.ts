/**
 * For whom the next test is taken: a guest, or one of the account's learner profiles. The choice is the account's own:
 * it outlasts a sign-out, and nobody else's result is sent for its profile.
 */
import { toText } from '@/base/fields'
import type { CefrSessionMode } from '@/model/level-test/results/result-record'
import { storage } from '@/phone/storage/storage'
import { getUserOwnerKey } from '@/session/session-store'

const MODE_KEY = 'cefr_assessment_session_mode'
const PROFILE_KEY = 'cefr_assessment_active_profile_id'
const GUEST_CHOICE_KEY = 'cefr_assessment_guest_choice_ack'
const OWNER_KEY = 'cefr_assessment_session_owner'
const PENDING_EXAM_KEY = 'cefr_assessment_pending_exam_after_profile'

function isOwn(): boolean {
  const owner = storage.get(OWNER_KEY)
  return !owner || owner === getUserOwnerKey()
}

/** What another account has left doesn't mix with this one's choice. */
function takeOver(): void {
  if (!isOwn()) for (const key of [MODE_KEY, PROFILE_KEY, GUEST_CHOICE_KEY]) storage.remove(key)
  storage.set(OWNER_KEY, getUserOwnerKey())
}

export function getCefrSessionMode(): CefrSessionMode {
  return isOwn() && storage.get(MODE_KEY) === 'account' ? 'account' : 'guest'
}

export function setCefrSessionMode(mode: CefrSessionMode): void {
  takeOver()
  storage.set(MODE_KEY, mode)
  if (mode === 'account') storage.remove(GUEST_CHOICE_KEY)
}

export function isCefrAccountMode(): boolean {
  return getCefrSessionMode() === 'account'
}

/** "" for none. */
export function getCefrActiveProfileId(): string {
  return isOwn() ? toText(storage.get(PROFILE_KEY)) : ''
}

export function setCefrActiveProfileId(id: string | number): void {
  takeOver()
  if (id) storage.set(PROFILE_KEY, String(id))
  else storage.remove(PROFILE_KEY)
}

/** Whoever has chosen to be a guest isn't asked again, and stays one until they choose a profile. */
export function isCefrGuestByChoice(): boolean {
  return isOwn() && storage.get(GUEST_CHOICE_KEY) === '1'
}

export function setCefrGuestByChoice(): void {
  setCefrSessionMode('guest')
  storage.set(GUEST_CHOICE_KEY, '1')
}

/** The test is to start as soon as a profile has been created. It outlasts the sign-in on the way there. */
export function isCefrPendingExamAfterProfile(): boolean {
  return storage.get(PENDING_EXAM_KEY) === '1'
}

export function setCefrPendingExamAfterProfile(isPending: boolean): void {
  if (isPending) storage.set(PENDING_EXAM_KEY, '1')
  else storage.remove(PENDING_EXAM_KEY)
}
