/** Conversations with customer service, and their administration. */
import { appendQueryParams, withLocaleQuery } from '@/api/query'
import type { LooseRecord } from '@/base/fields'
import { getAppLocale } from '@/locale/lookup'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string

export function fetchMyCsConversation() {
  return authApiRequest<LooseRecord>({ path: withLocaleQuery('/cs/conversation/mine') })
}

export function fetchInstitutionCsConversation(institutionId: Id) {
  return authApiRequest<LooseRecord>({ path: withLocaleQuery(`/cs/institution/${Number(institutionId)}/conversation`) })
}

export function fetchCsConversation(id: Id, asAgent = false) {
  return authApiRequest<LooseRecord>({ path: withLocaleQuery(`/cs/conversations/${id}?asAgent=${Number(asAgent)}`) })
}

export interface CsMessagePage {
  asAgent?: boolean
  /** Messages newer than this id, the oldest first. */
  afterId?: number
  beforeId?: number
  /** "2026-09-11": the messages of that day. */
  date?: string
}

export function fetchCsMessages(id: Id, { asAgent = false, afterId = 0, beforeId = 0, date = '' }: CsMessagePage = {}) {
  const params = {
    asAgent: Number(asAgent),
    afterId: afterId > 0 ? afterId : '',
    beforeId: beforeId > 0 ? beforeId : '',
    date,
    locale: getAppLocale(),
  }
  return authApiRequest<LooseRecord>({ path: appendQueryParams(`/cs/conversations/${id}/messages`, params) })
}

export async function searchCsMessages(id: Id, query: string, asAgent = false): Promise<LooseRecord> {
  const q = query.trim()
  if (!id || !q) return { list: [] }
  const path = appendQueryParams(`/cs/conversations/${id}/messages/search`, { asAgent: Number(asAgent), q })
  return authApiRequest<LooseRecord>({ path: withLocaleQuery(path) })
}

export function unblockCsConversation(id: Id) {
  return authApiRequest<LooseRecord>({ path: `/cs/conversations/${id}/unblock`, method: 'POST' })
}

export function fetchCsAgents() {
  return authApiRequest<LooseRecord>({ path: '/admin/cs/agents' })
}

export function removeCsAgent(uid: Id) {
  return authApiRequest<LooseRecord>({ path: `/admin/cs/agents/${uid}`, method: 'DELETE' })
}

export function fetchCsDefaults() {
  return authApiRequest<LooseRecord>({ path: '/admin/cs/defaults' })
}

export function createCsQuickReply(data: { categoryId: Id; content: string; contentEn: string }) {
  return authApiRequest<LooseRecord>({ path: '/admin/cs/quick-replies', method: 'POST', data })
}

export function createCsSmartReply(data: { question: string; questionEn: string; answer: string; answerEn: string }) {
  return authApiRequest<LooseRecord>({ path: '/admin/cs/smart-replies', method: 'POST', data })
}
