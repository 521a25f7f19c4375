/** The lists of conversations: a family's threads, and the inboxes of those who answer. Times are ISO texts. */
import type { MediaValue } from '@/base/media-ref'
import type { ConversationKind, ConversationStatus } from './chat-answers'

/** What a list tells of a conversation's messages. */
export interface ConversationSummary {
  lastPreview: string
  lastMessageAt: string | null
  unreadCount: number
  hasUnread: boolean
}

/** The ids that don't apply to its kind are 0. */
export interface CsUserThread extends ConversationSummary {
  kind: ConversationKind
  institutionId: number
  hubItemId: number
  affiliateAgentId: number
  /** 0 for a family that has never opened the platform's chat. */
  conversationId: number
  title: string
  avatarUrl: MediaValue
}

export interface CsUserThreadsAnswer {
  threads: CsUserThread[]
}

export interface CsInboxItem extends ConversationSummary {
  /** The id of the conversation. */
  id: number
  kind: ConversationKind
  /** The service that a family asks the platform about; "" in other conversations. */
  subject: string
  userUid: number
  userNickName: string
  userAvatarUrl: MediaValue
  status: ConversationStatus
  statusLabel: string
  blockedUntil: string | null
  isBlocked: boolean
  lastUserMsgAt: string | null
}

/** Older conversations are found by the search of messages. */
export const MOST_INBOX_ENTRIES = 500
export const INBOX_TABS = ['all', 'new', 'replied', 'closed', 'suspended', 'blocked'] as const
export type InboxTab = (typeof INBOX_TABS)[number]
export type InboxCounts = Record<InboxTab, number>

export interface CsInboxAnswer {
  todayItems?: CsInboxItem[]
  /** What older servers call `todayItems`. */
  items?: CsInboxItem[]
  historyItems?: CsInboxItem[]
  counts?: InboxCounts
}

export interface CsInboxCountsAnswer {
  counts: InboxCounts
}

export interface CsRecentChatsAnswer {
  items: CsInboxItem[]
}

/** Whose conversations an administrator reads. */
export const AUDIT_SCOPES = ['platform', 'institution'] as const
export type AuditScope = (typeof AUDIT_SCOPES)[number]

export interface AffiliateCustomer {
  userUid: number
  nickName: string
  avatarUrl: MediaValue
}

export interface AffiliateCustomersAnswer {
  list: AffiliateCustomer[]
}
