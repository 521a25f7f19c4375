import type { MediaValue } from '@/base/media-ref'
import type { ChatMessageType, ChatRole, ConversationStatus } from '@/model/chat/chat-answers'
import type { Desk } from '@/model/chat/desk'
import { defineCollection } from '../core/documents'

/** A family has one with each desk, for good. */
export interface Conversation extends Desk {
  userUid: number
  /** Read it through `statusOf`, which knows of blocks and of conversations that have closed by themselves. */
  status: Exclude<ConversationStatus, 'blocked'>
  blockedUntil: number | null
  closeNote: string
  agentLastReadMsgId: number
  userLastReadMsgId: number
  /** 0 until somebody has written: opening a chat already makes its conversation, and no list shows such a one. */
  lastMessageId: number
  lastMessageAt: number
  lastUserMsgAt: number
  /** The welcome text has been sent since the conversation was begun or last closed. */
  isWelcomed: boolean
  createdAt: number
}

const INBOX_INDEX = [
  'kind',
  'subjectId',
  'status',
  'blockedUntil',
  'lastMessageAt',
  'lastMessageId',
  'agentLastReadMsgId',
  'userLastReadMsgId',
] as const

/** By which an inbox is sorted, filtered and counted. One index has them all, so it is read without its conversations. */
export const INBOX_FIELDS = ['id', ...INBOX_INDEX] as const

export const Conversations = defineCollection<Conversation>('conversations', [
  'userUid',
  ['kind', 'lastMessageAt'],
  INBOX_INDEX,
])

export interface Message {
  conversationId: number
  clientMsgId: string
  /** 0 for an automatic answer. */
  senderUid: number
  senderRole: ChatRole
  type: ChatMessageType
  /** The text, the seconds of a voice, or a card as JSON. */
  content: string
  mediaKey: string
  videoThumb: MediaValue
  /** From `fingerprintOf`. By it the server knows a video again. */
  contentHash: string
  replyToId: number | null
  createdAt: number
}

export const Messages = defineCollection<Message>('messages', ['conversationId', 'mediaKey', 'contentHash'])
