/*
 * Turns a school's state into the translated text and tone of its tag.
 */
import { t, type MessageKey } from '@/locale/lookup'
import { effectiveInstitutionStatus } from '@/model/institution/home/card-readers'

/**
 * Keyed by the effective status, which may differ from the stored `status`.
 */
const LOOKS: Readonly<Record<string, readonly [text: MessageKey, tone: string]>> = {
  draft: ['instEdit.statusDraft', 'quiet'],
  pending: ['instEdit.statusPending', 'warm'],
  update_pending: ['instEdit.statusUpdatePending', 'warm'],
  approved: ['instEdit.statusApproved', 'good'],
  offline: ['instEdit.statusOffline', 'quiet'],
  rejected: ['instEdit.statusRejected', 'bad'],
  deleted: ['dataAdmin.statDeleted', 'quiet'],
}

/** Where a school stands, for a `.tag` with this tone. */
export function institutionStatusTag(school: { status?: string; hasPendingUpdate?: boolean }) {
  const status = effectiveInstitutionStatus(school)
  // A status with no entry is shown as it stands in a quiet tone: "archived" would give the text
  // "archived".
  const [text, tone] = LOOKS[status] ?? [undefined, 'quiet']
  return { text: text ? t(text) : status, tone }
}
