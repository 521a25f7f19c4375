/** Conversations with customer service, and their administration. */
import { appendQueryParams, withLocaleQuery } from '@/api/query'
import type { LooseRecord } from '@/base/fields'
import type { QueryParams } from '@/base/query-text'
import { getAppLocale } from '@/locale/lookup'
import type {
  AffiliateConversationAnswer,
  AgentQuickRepliesAnswer,
  CsConversationAnswer,
  CsMessageDatesAnswer,
  CsMessagePage,
  CsSearchAnswer,
  CsSendResult,
  CsServiceHours,
  SmartRepliesAnswer,
  SmartReplyResult,
} from '@/model/chat/chat-answers'
import type { Desk } from '@/model/chat/desk'
import type { CsDefaultsAnswer } from '@/model/chat/settings-answers'
import { authApiRequest } from '@/session/auth-request'

type Id = number | string

const get = <Answer>(path: string, params: QueryParams = {}) =>
  authApiRequest<Answer>({ path: withLocaleQuery(appendQueryParams(path, params)) })

const post = <Answer>(path: string, data: LooseRecord = {}) =>
  authApiRequest<Answer>({ path, method: 'POST', data: { ...data, locale: getAppLocale() } })

/** The server tells days apart as this phone does. */
const utcOffset = () => -new Date().getTimezoneOffset()

// --- conversations -----------------------------------------------------------------------------------------------------

export function fetchMyCsConversation() {
  return get<CsConversationAnswer>('/cs/conversation/mine')
}

export function fetchInstitutionCsConversation(institutionId: Id) {
  return get<CsConversationAnswer>(`/cs/institution/${Number(institutionId)}/conversation`)
}

export function fetchHubCsConversation(hubItemId: Id) {
  return get<CsConversationAnswer>(`/cs/hub/${Number(hubItemId)}/conversation`)
}

export function fetchAffiliateCsConversation() {
  return get<AffiliateConversationAnswer>('/cs/affiliate/conversation')
}

export function fetchCsConversation(id: Id, asAgent = false) {
  return get<CsConversationAnswer>(`/cs/conversations/${id}`, { asAgent: Number(asAgent) })
}

export function markCsConversationRead(id: Id, lastMessageId: number, asAgent: boolean) {
  return post<unknown>(`/cs/conversations/${id}/read`, { lastMessageId, asAgent })
}

export function unblockCsConversation(id: Id) {
  return post<CsConversationAnswer>(`/cs/conversations/${id}/unblock`)
}

// --- messages ----------------------------------------------------------------------------------------------------------

/** Without any of these it is the newest page. */
export interface CsPageQuery {
  /** Messages newer than this id, the oldest first. */
  afterId?: number
  beforeId?: number
  /** "2026-09-11": the first messages of that day. */
  date?: string
}

export function fetchCsMessages(
  id: Id,
  { asAgent = false, afterId, beforeId, date }: CsPageQuery & { asAgent?: boolean } = {},
) {
  return get<CsMessagePage>(`/cs/conversations/${id}/messages`, {
    asAgent: Number(asAgent),
    afterId: afterId || '',
    beforeId: beforeId || '',
    ...(date && { date, utcOffset: utcOffset() }),
  })
}

export function fetchCsMessageDates(id: Id, asAgent: boolean) {
  const params = { asAgent: Number(asAgent), utcOffset: utcOffset() }
  return get<CsMessageDatesAnswer>(`/cs/conversations/${id}/messages/dates`, params)
}

export async function searchCsMessages(id: Id, query: string, asAgent = false): Promise<CsSearchAnswer> {
  const q = query.trim()
  if (!id || !q) return { list: [] }
  return get<CsSearchAnswer>(`/cs/conversations/${id}/messages/search`, { asAgent: Number(asAgent), q })
}

/** A text or a card. */
export function sendCsMessage(id: Id, message: LooseRecord & { asAgent: boolean; clientMsgId: string }) {
  return post<CsSendResult>(`/cs/conversations/${id}/messages`, message)
}

export function sendCsSmartReply(id: Id, smartReplyId: number) {
  return post<SmartReplyResult>(`/cs/conversations/${id}/smart-reply`, { smartReplyId })
}

export function checkCsMediaExists(file: { contentHash: string; fileSize: number; type: string }) {
  return post<{ exists: boolean; mediaKey?: string }>('/cs/media/check', file)
}

// --- what the panel offers ready-made ----------------------------------------------------------------------------------

export function fetchCsServiceHours() {
  return get<CsServiceHours>('/cs/service-hours')
}

export function fetchCsSmartReplies() {
  return get<SmartRepliesAnswer>('/cs/smart-replies')
}

function quickRepliesPath({ kind, subjectId }: Desk): string {
  if (kind === 'affiliate') return '/cs/affiliate/agent/quick-replies'
  return kind === 'institution' ? `/cs/institution/${subjectId}/agent/quick-replies` : '/cs/agent/quick-replies'
}

export function fetchCsAgentQuickReplies(desk: Desk) {
  return get<AgentQuickRepliesAnswer>(quickRepliesPath(desk))
}

export function recordQuickReplyUse(desk: Desk, replyId: Id) {
  return post<unknown>(`${quickRepliesPath(desk)}/${encodeURIComponent(replyId)}/use`)
}

// --- administration ----------------------------------------------------------------------------------------------------

export function fetchCsDefaults() {
  return authApiRequest<CsDefaultsAnswer>({ path: '/admin/cs/defaults' })
}
