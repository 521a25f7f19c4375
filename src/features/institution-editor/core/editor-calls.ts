import type { InstitutionEditAnswer, ReviewStateAnswer } from '@/model/institution/review/editor-answers'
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
    saveDraft: (content: InstitutionRecord) =>
      (isAdminMode ? saveAdminInstitutionDraft : saveMerchantInstitutionDraft)(id, content),
    submit: (note: string) => post('submit', { note }),
    publish: (content: InstitutionRecord, submitNote?: string) =>
      post('publish', { content, ...(submitNote && { submitNote }) }),
    withdraw: () => post('withdraw-review'),
  }
}
