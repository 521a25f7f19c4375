/** What the chat's calls answer, and what its socket says. Times are ISO texts. */
import type { MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'

export type ChatLocale = AppLocale
export type ChatRole = 'user' | 'agent'
/** A new kind of message gets its place in one of these two lists. The compiler then names all that it needs. */
export const WORD_MESSAGE_TYPES = ['text', 'card'] as const
export const FILE_MESSAGE_TYPES = ['image', 'audio', 'video'] as const
export type WordMessageType = (typeof WORD_MESSAGE_TYPES)[number]
export type FileMessageType = (typeof FILE_MESSAGE_TYPES)[number]
export type ChatMessageType = WordMessageType | FileMessageType
export type ConversationKind = 'platform' | 'institution' | 'hub' | 'affiliate'
export type ConversationStatus = 'new' | 'replied' | 'closed' | 'suspended' | 'blocked'

export interface CsReplyQuote {
  id: number
  type: ChatMessageType
  preview: string
  senderRole: string
  senderNick: string
}

export interface ChatMessage {
  /** Grows in the order of sending, with holes. */
  id: number
  /** The sender's own name for it, by which a message that is sent twice is kept once. */
  clientMsgId: string
  /** 0 for an automatic answer. */
  senderUid: number
  senderRole: ChatRole
  senderNick: string
  senderAvatar: MediaValue
  type: ChatMessageType
  /** The text, the seconds of a voice, or a card as JSON. */
  content: string
  /** The picture, the voice or the video. */
  imageUrl: MediaValue
  videoThumb: MediaValue
  replyTo: CsReplyQuote | null
  createdAt: string
}

export interface CsConversation {
  id: number
  kind: ConversationKind
  status: ConversationStatus
  blockedUntil: string | null
  agentLastReadMsgId: number
  userLastReadMsgId: number
}

export interface CsServiceHours {
  isOnlineNow?: boolean
  online?: boolean
  hint?: string
  summary?: string
  lines?: string[]
}

export interface CsConversationAnswer {
  conversation: CsConversation
  /** Null while nobody can write to the other side. Older servers send none at all. */
  serviceHours?: CsServiceHours | null
  /** The service that a family asks the platform about; "" in other conversations. */
  subject?: string
}

export interface AffiliateConversationAnswer {
  /** Null for a family that no promoter looks after. */
  conversation: CsConversation | null
  agentDisplay?: { nickName: string }
}

export interface CsMessagePage extends Partial<CsConversationAnswer> {
  messages: ChatMessage[]
  /** There are messages before this page. */
  hasMore: boolean
  /** There are messages after it. */
  hasNewer?: boolean
}

export interface CsMessageDate {
  /** "2026-09-11" */
  date: string
  /** 0 when it isn't known. */
  firstId: number
}

export interface CsMessageDatesAnswer {
  dates: CsMessageDate[]
}

/** The agent is busy. The message was not stored. */
export interface CsBusy {
  busy: true
  message?: string
}

export type CsSendResult = CsBusy | { busy: false; message: ChatMessage; welcome?: ChatMessage }
export type SmartReplyResult = CsBusy | { busy: false; userMessage: ChatMessage; agentMessage: ChatMessage }

/** Where an upload goes on, or the key of a video that the server has already. */
export type VideoUploadAnswer =
  CsBusy | { instant: true; mediaKey: string } | { uploadId: string; chunkSize: number; uploadedBytes: number }

/** Characters. The phone cuts off the rest. */
export const MESSAGE_SEARCH_LENGTH = 200

export interface CsSearchHit extends ChatMessage {
  conversationId: number
  preview: string
  /** As of its conversation. */
  subject?: string
  userNickName: string
  userAvatarUrl: MediaValue
}

export interface CsSearchAnswer {
  list: CsSearchHit[]
}

export interface SmartQuestion {
  id: number
  question: string
  questionEn: string
}

export interface SmartRepliesAnswer {
  list: SmartQuestion[]
}

export interface AgentQuickReply {
  id: number | string
  content: string
  contentEn: string
}

export interface AgentQuickRepliesAnswer {
  categories: { id: number | string; title: string; replies: AgentQuickReply[] }[]
  frequentReplies: AgentQuickReply[]
}

export interface CsUnreadCounts {
  userUnread: number
  agentUnread: number
}

export interface CsPlatformDefaults {
  defaultAgentNickName: string
  defaultAgentNickNameEn: string
  defaultAgentAvatarUrl: MediaValue
  welcomeMessage: string
  welcomeMessageEn: string
  /** Administrators may answer in the conversations that they audit. */
  adminCanReply: boolean
}

export type CsSocketFrame =
  | { type: 'message'; message: ChatMessage }
  | { type: 'inbox_update'; conversationId: number }
  | { type: 'chat_cleared' }
