/*
 * Binds the requests of the editor to one school and role, so that callers pass only content,
 * notes and revisions. Reading and withdrawing are chosen by side, drafts by a function for each
 * role, while submitting and publishing are the same for both.
 */
import { editorCalls, publishSchool, submitSchool } from '@/model/institution/calls'
import type { InstitutionRecord } from '@/model/institution/institution'
import { saveAdminInstitutionDraft, saveMerchantInstitutionDraft } from '@/records/institutions/institution-calls'
import { send } from '@/session/auth-request'
import type { EditorEntry } from './editor-core'

export const sideOf = ({ isAdminMode }: Pick<EditorEntry, 'isAdminMode'>) => (isAdminMode ? 'admin' : 'merchant')

/** What the editor of this school sends. */
export function editorRequests(editor: EditorEntry) {
  const { id, isAdminMode } = editor
  const { read, withdraw } = editorCalls(sideOf(editor))

  return {
    fetch: () => send(read, { id }),
    saveDraft: (content: InstitutionRecord, revision?: number) =>
      (isAdminMode ? saveAdminInstitutionDraft : saveMerchantInstitutionDraft)(id, content, revision),
    submit: (note: string, revision?: number) => send(submitSchool, { id, note, revision }),
    // The note is added only when it has text, so an empty one never reaches the request.
    publish: (content: InstitutionRecord, revision?: number, submitNote?: string) =>
      send(publishSchool, { id, content, revision, ...(submitNote && { submitNote }) }),
    withdraw: () => send(withdraw, { id }),
  }
}
