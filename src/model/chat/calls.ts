/** What families, and those who answer them, ask about their conversations. Desks and ready-made words: settings-calls.ts. */
import { call, type NoFields } from '@/base/calls'
import type { MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import type { ContentType } from '../favorites/calls'
import type { ClearAllAnswer } from '../system-settings/settings-answers'
import type {
  AffiliateConversationAnswer,
  CsConversationAnswer,
  CsMessageDatesAnswer,
  CsMessagePage,
  CsSearchAnswer,
  CsSendResult,
  FileMessageType,
  SmartReplyResult,
  VideoUploadAnswer,
  WordMessageType,
} from './chat-answers'
import type {
  AffiliateCustomersAnswer,
  AuditScope,
  CsInboxAnswer,
  CsInboxCountsAnswer,
  CsRecentChatsAnswer,
  CsUserThreadsAnswer,
  InboxTab,
} from './inbox-answers'

/** In which the answer is worded. */
export interface InLocale {
  locale: AppLocale
}

/** Whether the caller answers for a desk, or is its customer: in a query, in a form, and in all other bodies. */
interface SideInQuery {
  asAgent: 0 | 1
}
interface SideInForm {
  asAgent: '0' | '1'
}
interface Side {
  asAgent: boolean
}

interface OfConversation {
  id: number
}

// --- finding one -------------------------------------------------------------------------------------------------------

/** Each begins the conversation that isn't there yet. */
export const findPlatformConversation = call<InLocale, CsConversationAnswer>('GET', '/cs/conversation/mine')
export const findSchoolConversation = call<{ id: number } & InLocale, CsConversationAnswer>(
  'GET',
  '/cs/institution/:id/conversation',
)
export const findHubConversation = call<{ id: number } & InLocale, CsConversationAnswer>(
  'GET',
  '/cs/hub/:id/conversation',
)
export const findPromoterConversation = call<InLocale, AffiliateConversationAnswer>('GET', '/cs/affiliate/conversation')
export const readConversation = call<OfConversation & SideInQuery & InLocale, CsConversationAnswer>(
  'GET',
  '/cs/conversations/:id',
)
export const listThreads = call<InLocale, CsUserThreadsAnswer>('GET', '/cs/conversations/threads')

// --- reading -----------------------------------------------------------------------------------------------------------

/** By which the server tells days apart: how many minutes the phone is ahead of UTC. */
interface OfDays {
  utcOffset: number
}

/** Without any of these it is the newest page. */
export interface CsPageQuery {
  /** Messages newer than this id, the oldest first. */
  afterId?: number
  beforeId?: number
  /** "2026-09-11": the first messages of that day. */
  date?: string
}

export const listMessages = call<
  OfConversation & SideInQuery & CsPageQuery & Partial<OfDays> & InLocale,
  CsMessagePage
>('GET', '/cs/conversations/:id/messages')
export const listMessageDates = call<OfConversation & SideInQuery & OfDays & InLocale, CsMessageDatesAnswer>(
  'GET',
  '/cs/conversations/:id/messages/dates',
)
export const searchMessages = call<OfConversation & SideInQuery & { q: string } & InLocale, CsSearchAnswer>(
  'GET',
  '/cs/conversations/:id/messages/search',
)
/** In all conversations that the caller answers. */
export const searchAnsweredMessages = call<{ q: string }, CsSearchAnswer>('GET', '/cs/agent/messages/search')
export const markConversationRead = call<OfConversation & Side & { lastMessageId: number } & InLocale>(
  'POST',
  '/cs/conversations/:id/read',
)
/** Tells of new messages. It is a WebSocket, and says what `CsSocketFrame` lists. */
export const listenToChats = call<{ token: string } & SideInQuery>('GET', '/cs/ws')

// --- sending -----------------------------------------------------------------------------------------------------------

interface OfMessage {
  /** The quoted message. */
  replyToId?: number
  /** With it, a second try can't make a second message. */
  clientMsgId?: string
}

/** What a family has looked at. The content of a message of the type "card" is this as JSON. */
export interface SentCard {
  title: string
  cover: MediaValue
  priceLine: string
  recordType: ContentType
  recordId: number | string
  /** The kind of a service; "" for a school. */
  recordSub: string
  card: object | null
}

/** A text has `content`, a card the fields of `SentCard`. */
export const sendTextOrCard = call<
  OfConversation & Side & OfMessage & { type?: WordMessageType; content?: string } & Partial<SentCard> & InLocale,
  CsSendResult
>('POST', '/cs/conversations/:id/messages')
export const askSmartQuestion = call<OfConversation & { smartReplyId: number } & InLocale, SmartReplyResult>(
  'POST',
  '/cs/conversations/:id/smart-reply',
)

/** What a form tells of its file. */
export interface FileFields {
  /** Of a voice. */
  durationSec?: `${number}`
  audioFormat?: 'wav'
  /** Of a video. By them the server knows it again. */
  contentHash?: string
  fileSize?: `${number}`
}

interface OfMessageInForm {
  replyToId?: `${number}`
  clientMsgId?: string
}

const sendFileOf = (type: FileMessageType) =>
  call<OfConversation & SideInForm & OfMessageInForm & FileFields & InLocale, CsSendResult>(
    'POST',
    `/cs/conversations/:id/messages/${type}`,
  )
/** Each with the file in a form. */
export const sendFile = { image: sendFileOf('image'), audio: sendFileOf('audio'), video: sendFileOf('video') }
/** For networks that let no form through. */
export const sendPictureAsText = call<
  OfConversation & SideInForm & OfMessage & { imageBase64: string } & InLocale,
  CsSendResult
>('POST', '/cs/conversations/:id/messages/image-json')

/** Whether the caller has sent this file before. */
export const findSentFile = call<
  { contentHash: string; fileSize: number; type: FileMessageType } & InLocale,
  { exists: boolean; mediaKey?: string }
>('POST', '/cs/media/check')
export const sendFileAgain = call<
  OfConversation & Side & OfMessage & { type: FileMessageType; mediaKey: string; content?: string } & InLocale,
  CsSendResult
>('POST', '/cs/conversations/:id/messages/media-reuse')

/** The server's name for a video that comes in pieces. */
type UploadId = string | number

/** With its `uploadId`, an upload that broke off goes on. */
export const beginVideoUpload = call<
  OfConversation &
    SideInForm &
    Pick<OfMessageInForm, 'replyToId'> & {
      fileSize: number
      contentHash: string
      ext: string
      uploadId?: UploadId
    } & InLocale,
  VideoUploadAnswer
>('POST', '/cs/conversations/:id/messages/video/upload-init')
/** A form with the piece as its file. */
export const sendVideoPiece = call<
  OfConversation & SideInForm & { uploadId: UploadId; chunkOffset: `${number}` } & InLocale,
  { receivedBytes: number }
>('POST', '/cs/conversations/:id/messages/video/upload-chunk')
export const completeVideoUpload = call<
  OfConversation & SideInForm & Pick<OfMessage, 'clientMsgId'> & { uploadId: UploadId } & InLocale,
  CsSendResult
>('POST', '/cs/conversations/:id/messages/video/upload-complete')

// --- what agents do with one -------------------------------------------------------------------------------------------

export type BlockDuration = '15m' | '30m' | '1h' | '1d'

export const closeConversation = call<OfConversation & { note: string }, CsConversationAnswer>(
  'POST',
  '/cs/conversations/:id/close',
)
export const suspendConversation = call<OfConversation, CsConversationAnswer>('POST', '/cs/conversations/:id/suspend')
export const resumeConversation = call<OfConversation, CsConversationAnswer>('POST', '/cs/conversations/:id/resume')
export const blockConversation = call<OfConversation & { duration: BlockDuration }, CsConversationAnswer>(
  'POST',
  '/cs/conversations/:id/block',
)
export const unblockConversation = call<OfConversation & InLocale, CsConversationAnswer>(
  'POST',
  '/cs/conversations/:id/unblock',
)

// --- inboxes -----------------------------------------------------------------------------------------------------------

export type InboxCalls<Whose> = ReturnType<typeof inboxAt<Whose>>

function inboxAt<Whose = NoFields>(path: string) {
  return {
    list: call<Whose & { status: InboxTab; limit?: number } & InLocale, CsInboxAnswer>('GET', `${path}/inbox`),
    count: call<Whose & NoFields, CsInboxCountsAnswer>('GET', `${path}/inbox/counts`),
    listRecent: call<Whose & NoFields, CsRecentChatsAnswer>('GET', `${path}/recent`),
  }
}

export const platformInbox = inboxAt('/cs/agent')
export const schoolInbox = inboxAt<{ id: number }>('/cs/institution/:id/agent')
export const promoterInbox = inboxAt('/cs/affiliate/agent')

export const listCustomers = call<{ limit: number }, AffiliateCustomersAnswer>('GET', '/cs/affiliate/agent/customers')
/** `locale` stands in the query. */
export const openCustomerConversation = call<{ userUid: number }, CsConversationAnswer>(
  'POST',
  '/cs/affiliate/agent/conversations',
)

// --- administrators ----------------------------------------------------------------------------------------------------

export const listAllConversations = call<{ scope: AuditScope; limit: number }, CsRecentChatsAnswer>(
  'GET',
  '/admin/cs/conversations',
)
export const clearAllConversations = call<{ confirm: boolean }, ClearAllAnswer>(
  'POST',
  '/admin/cs/clear-all-chat-records',
)
