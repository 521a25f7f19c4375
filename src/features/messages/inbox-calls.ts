/** The lists of conversations, and what an agent does with one. An institution id of 0 means the platform's inbox. */
import { requestOf } from '@/api/calls'
import { withLocaleQuery } from '@/api/query'
import { getAppLocale } from '@/locale/lookup'
import {
  blockConversation,
  closeConversation,
  listCustomers,
  listThreads,
  openCustomerConversation,
  platformInbox,
  promoterInbox,
  resumeConversation,
  schoolInbox,
  searchAnsweredMessages,
  suspendConversation,
  type BlockDuration,
} from '@/model/chat/calls'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import type { InboxTab } from '@/model/chat/inbox-answers'
import { authApiRequest, send } from '@/session/auth-request'

/** Other servers may answer less. */
type ChangedConversation = Promise<Partial<CsConversationAnswer>>

export const fetchCsUserThreads = () => send(listThreads, { locale: getAppLocale() })

export function fetchAgentInbox(status: InboxTab, id: number, limit: number) {
  const query = { status, limit, locale: getAppLocale() }
  return id > 0 ? send(schoolInbox.list, { id, ...query }) : send(platformInbox.list, query)
}

export const fetchAgentInboxCounts = (id: number) =>
  id > 0 ? send(schoolInbox.count, { id }) : send(platformInbox.count)

export const fetchAgentRecentChats = (id: number) =>
  id > 0 ? send(schoolInbox.listRecent, { id }) : send(platformInbox.listRecent)

export const searchAgentMessages = (q: string) => send(searchAnsweredMessages, { q })

export const fetchAffiliateAgentInbox = () => send(promoterInbox.list, { status: 'all', locale: getAppLocale() })

export const fetchAffiliateAgentCustomers = () => send(listCustomers, { limit: 50 })

export function openAffiliateAgentConversation(userUid: number): ChangedConversation {
  const request = requestOf(openCustomerConversation, { userUid })
  return authApiRequest<CsConversationAnswer>({ ...request, path: withLocaleQuery(request.path) })
}

export const closeCsConversation = (id: number, note: string): ChangedConversation =>
  send(closeConversation, { id, note })
export const suspendCsConversation = (id: number): ChangedConversation => send(suspendConversation, { id })
export const resumeCsConversation = (id: number): ChangedConversation => send(resumeConversation, { id })
export const blockCsConversation = (id: number, duration: BlockDuration): ChangedConversation =>
  send(blockConversation, { id, duration })
