/*
 * Gives the editor its server calls for one school. The role picks the path once, and reading,
 * submitting, publishing and withdrawing build on it; drafts go through the save function of the
 * same role instead.
 */
import type { InstitutionEditAnswer, ReviewStateAnswer } from '@/model/institution/audit/editor-answers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { saveAdminInstitutionDraft, saveMerchantInstitutionDraft } from '@/records/institutions/institution-calls'
import { authApiRequest } from '@/session/auth-request'
import type { EditorEntry } from './editor-core'

export function editorCalls({ id, isAdminMode }: EditorEntry) {
  const path = `/${isAdminMode ? 'admin' : 'merchant'}/institutions/${id}`
  const post = (step: string, data?: Record<string, unknown>) =>
    authApiRequest<ReviewStateAnswer>({ path: `${path}/${step}`, method: 'POST', data })

  return {
    fetch: () => authApiRequest<InstitutionEditAnswer>({ path }),
    saveDraft: (content: InstitutionRecord, revision?: number) =>
      (isAdminMode ? saveAdminInstitutionDraft : saveMerchantInstitutionDraft)(id, content, revision),
    submit: (note: string, revision?: number) => post('submit', { note, revision }),
    // An empty or absent `submitNote` is left out of the body altogether, whereas `submit` sends
    // its note even when it is empty.
    publish: (content: InstitutionRecord, revision?: number, submitNote?: string) =>
      post('publish', { content, revision, ...(submitNote && { submitNote }) }),
    withdraw: () => post('withdraw-review'),
  }
}
