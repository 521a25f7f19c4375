/** For whom the next test is taken: a guest, or one of the account's learner profiles. */
import { toText } from '@/base/fields'
import type { CefrSessionMode } from '@/model/level-test/results/result-record'
import { storage } from '@/phone/storage/storage'

const MODE_KEY = 'cefr_assessment_session_mode'
const PROFILE_KEY = 'cefr_assessment_active_profile_id'
const PENDING_EXAM_KEY = 'cefr_assessment_pending_exam_after_profile'

export function getCefrSessionMode(): CefrSessionMode {
  return storage.get(MODE_KEY) === 'account' ? 'account' : 'guest'
}

export function setCefrSessionMode(mode: CefrSessionMode): void {
  storage.set(MODE_KEY, mode)
}

export function isCefrAccountMode(): boolean {
  return getCefrSessionMode() === 'account'
}

/** "" for none. */
export function getCefrActiveProfileId(): string {
  return toText(storage.get(PROFILE_KEY))
}

export function setCefrActiveProfileId(id: string | number): void {
  if (id) storage.set(PROFILE_KEY, String(id))
  else storage.remove(PROFILE_KEY)
}

/** The test is to start as soon as a profile has been created. It outlasts the sign-in on the way there. */
export function isCefrPendingExamAfterProfile(): boolean {
  return storage.get(PENDING_EXAM_KEY) === '1'
}

export function setCefrPendingExamAfterProfile(isPending: boolean): void {
  if (isPending) storage.set(PENDING_EXAM_KEY, '1')
  else storage.remove(PENDING_EXAM_KEY)
}

/** For a change of account: the next person's result must not be sent for this one's profile. */
export function forgetCefrSession(): void {
  storage.remove(MODE_KEY)
  storage.remove(PROFILE_KEY)
}
