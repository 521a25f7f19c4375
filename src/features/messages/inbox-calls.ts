/** The lists of conversations, and what an agent does with one. An institution id of 0 means the platform's inbox. */
import { appendQueryParams, withLocaleQuery } from '@/api/query'
import type { CsConversationAnswer, CsSearchAnswer } from '@/model/chat/chat-answers'
import type {
  AffiliateCustomersAnswer,
  CsInboxAnswer,
  CsInboxCountsAnswer,
  CsRecentChatsAnswer,
  CsUserThreadsAnswer,
  InboxTab,
} from '@/model/chat/inbox-answers'
import { authApiRequest } from '@/session/auth-request'

export type BlockDuration = '15m' | '30m' | '1h' | '1d'

const agentPath = (institutionId: number) =>
  institutionId > 0 ? `/cs/institution/${institutionId}/agent` : '/cs/agent'

export function fetchCsUserThreads() {
  return authApiRequest<CsUserThreadsAnswer>({ path: withLocaleQuery('/cs/conversations/threads') })
}

export function fetchAgentInbox(tab: InboxTab, institutionId: number, limit: number) {
  const path = withLocaleQuery(`${agentPath(institutionId)}/inbox?status=${tab}&limit=${limit}`)
  return authApiRequest<CsInboxAnswer>({ path })
}

export function fetchAgentInboxCounts(institutionId: number) {
  return authApiRequest<CsInboxCountsAnswer>({ path: `${agentPath(institutionId)}/inbox/counts` })
}

export function fetchAgentRecentChats(institutionId: number) {
  return authApiRequest<CsRecentChatsAnswer>({ path: `${agentPath(institutionId)}/recent` })
}

export function searchAgentMessages(q: string) {
  return authApiRequest<CsSearchAnswer>({ path: appendQueryParams('/cs/agent/messages/search', { q }) })
}

export function fetchAffiliateAgentInbox() {
  return authApiRequest<CsInboxAnswer>({ path: withLocaleQuery('/cs/affiliate/agent/inbox?status=all') })
}

export function fetchAffiliateAgentCustomers() {
  return authApiRequest<AffiliateCustomersAnswer>({ path: '/cs/affiliate/agent/customers?limit=50' })
}

export function openAffiliateAgentConversation(userUid: number) {
  const path = withLocaleQuery('/cs/affiliate/agent/conversations')
  return authApiRequest<Partial<CsConversationAnswer>>({ path, method: 'POST', data: { userUid } })
}

function changeConversation(id: number, action: string, data = {}) {
  const path = `/cs/conversations/${id}/${action}`
  return authApiRequest<Partial<CsConversationAnswer>>({ path, method: 'POST', data })
}

export const closeCsConversation = (id: number, note: string) => changeConversation(id, 'close', { note })
export const suspendCsConversation = (id: number) => changeConversation(id, 'suspend')
export const resumeCsConversation = (id: number) => changeConversation(id, 'resume')
export const blockCsConversation = (id: number, duration: BlockDuration) =>
  changeConversation(id, 'block', { duration })
