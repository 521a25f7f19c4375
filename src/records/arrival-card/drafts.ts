/** The form that waits for the official site. */
import { isRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { blankMdacForm, normalizeProfileForm, type MdacForm } from '@/model/arrival-card/form'
import { storage } from '@/phone/storage/storage'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

const pendingSubmits = ownerStore('mdac_pending_submit_v1_', stored => (isRecord(stored) ? stored : null))

/** False when it could not be kept. Nothing waits then, least of all the previous person's form. */
export function saveMdacPendingSubmit(form: Partial<MdacForm>, owner = getUserOwnerKey()): boolean {
  pendingSubmits.remove(owner)
  const isKept = pendingSubmits.write({ ...form, savedAt: Date.now(), ownerKey: owner }, owner)
  if (!isKept) writeLogLine('warn', 'mdac', 'save pending failed')
  return isKept
}

export function loadMdacPendingSubmit(owner = getUserOwnerKey()): MdacForm | null {
  const pending = pendingSubmits.read(owner)
  if (!pending || (pending.ownerKey && pending.ownerKey !== owner)) return null
  return normalizeProfileForm(pending, blankMdacForm())
}

export const clearMdacPendingSubmit = pendingSubmits.remove

/** An earlier version kept both forms for the phone, whoever was signed in. */
export function clearLegacyMdacStorage(): void {
  storage.remove('mdac_form_draft_v1')
  storage.remove('mdac_pending_submit_v1')
}
