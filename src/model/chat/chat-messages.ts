/** A message as the phone keeps and shows it. */
import { calendarDateKey, clockTimeOf } from '@/base/dates'
import { atLeastZero, firstPresent, firstText, toRecord, toText, type LooseRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, parseMediaJsonText } from '@/base/media-ref'
import { countCodePoints, firstCodePoints } from '@/base/text'
import type { AppLocale } from '@/locale/lookup'
import { buildInstitutionCardFromRecord } from '../institution/home/home-card'
import {
  FILE_MESSAGE_TYPES,
  type ChatMessage,
  type ChatMessageType,
  type CsReplyQuote,
  type FileMessageType,
} from './chat-answers'

export const CHAT_TEXT_MAX_LENGTH = 2000
const PREVIEW_LENGTH = 80
const PENDING_PREFIX = 'pending-'

export interface ChatMessageView extends Omit<ChatMessage, 'id'> {
  /** A text that begins with "pending-" until the server has the message. */
  id: number | string
  /** The id of the newest message when this one was set off. It keeps its place behind that until the server has it. */
  after?: number
  /** The sender's own copy of the picture, the voice or the poster of the video. */
  localPreview: string
  localVideoPath: string
  /** It waits for "send again" or "delete". */
  uploadFailed: boolean
}

const PREVIEWS: Readonly<Record<ChatMessageType, readonly [zh: string, en: string]>> = {
  text: ['[文字]', '[Text]'],
  image: ['[图片]', '[Picture]'],
  audio: ['[语音]', '[Voice]'],
  video: ['[视频]', '[Video]'],
  card: ['[卡片]', '[Card]'],
}

export function newClientMsgId(): string {
  return `${PENDING_PREFIX}${Date.now()}-${Math.random().toString(36).slice(2, 8)}`
}

export const isPending = ({ id }: Pick<ChatMessageView, 'id'>): boolean => typeof id === 'string'

/** For comparing with ids. */
export const placeOf = ({ id, after = 0 }: Pick<ChatMessageView, 'id' | 'after'>): number =>
  typeof id === 'number' ? id : after + 0.5

/** Stays the same when the server's message takes the place of the pending one. */
export const messageKeyOf = ({ id, senderUid, clientMsgId }: ChatMessageView): string =>
  clientMsgId ? `${senderUid}:${clientMsgId}` : String(id)

export function inDisplayOrder(messages: Iterable<ChatMessageView>): ChatMessageView[] {
  return [...messages].sort((a, b) => placeOf(a) - placeOf(b) || a.createdAt.localeCompare(b.createdAt))
}

export const isFileMessageType = (type: ChatMessageType): type is FileMessageType =>
  FILE_MESSAGE_TYPES.some(each => each === type)

function toMessageType(value: unknown): ChatMessageType {
  const type = toText(value).toLowerCase()
  return Object.hasOwn(PREVIEWS, type) ? (type as ChatMessageType) : 'text'
}

/** Reads a message of the server or of the cache. The files of `known`, the row that it replaces, stay with it. */
export function formatOneMessage(value: unknown, known?: ChatMessageView): ChatMessageView {
  const message = toRecord(value)
  const media = (field: unknown) => coerceMediaValueOrEmpty(parseMediaJsonText(field))
  const pendingId = toText(message.id).startsWith(PENDING_PREFIX) && toText(message.id)
  return {
    id: pendingId || atLeastZero(message.id),
    ...(pendingId && { after: atLeastZero(message.after) }),
    clientMsgId: toText(message.clientMsgId) || (known?.clientMsgId ?? ''),
    senderUid: atLeastZero(message.senderUid),
    senderRole: message.senderRole === 'agent' ? 'agent' : 'user',
    senderNick: toText(message.senderNick),
    senderAvatar: media(message.senderAvatar),
    type: toMessageType(message.type),
    content: toText(message.content),
    imageUrl: media(message.imageMediaRef) || media(message.imageUrl),
    videoThumb: media(message.videoThumb),
    replyTo: normalizeReplyQuote(message.replyTo),
    createdAt: toText(message.createdAt),
    localPreview: toText(message.localPreview) || (known?.localPreview ?? ''),
    localVideoPath: toText(message.localVideoPath) || (known?.localVideoPath ?? ''),
    uploadFailed: message.uploadFailed === true,
  }
}

function normalizeReplyQuote(value: unknown): CsReplyQuote | null {
  const id = atLeastZero(firstPresent(value, 'id', 'replyToId'))
  if (!id) return null
  return {
    id,
    type: toMessageType(toRecord(value).type),
    preview: firstText(value, 'preview') || '[消息]',
    senderRole: firstText(value, 'senderRole', 'sender_role'),
    senderNick: firstText(value, 'senderNick', 'sender_nick'),
  }
}

/** One line that stands for a message: in a quote, a list of conversations, a push. */
export function messagePreviewText(
  { type, content }: Pick<ChatMessage, 'type' | 'content'>,
  locale: AppLocale,
): string {
  const text = type === 'text' ? content.trim() : ''
  if (!text) return PREVIEWS[type][locale === 'en' ? 1 : 0]
  return countCodePoints(text) > PREVIEW_LENGTH ? `${firstCodePoints(text, PREVIEW_LENGTH)}…` : text
}

/** "09:05" today, else "09-11 09:05"; "" for what is no time. */
export function formatChatListTime(value: string | number | null | undefined, now = new Date()): string {
  const time = new Date(value || NaN)
  const day = calendarDateKey(time)
  if (!day) return ''
  const clock = clockTimeOf(time)
  return day === calendarDateKey(now) ? clock : `${day.slice(5)} ${clock}`
}

export function audioDurationLabel(content: string): string {
  return `${Math.max(1, Math.round(atLeastZero(content)))}″`
}

/** A content that is no JSON is the title of a card that leads nowhere. */
export function readMessageCard({ content, imageUrl }: Pick<ChatMessage, 'content' | 'imageUrl'>, locale: AppLocale) {
  let fields: LooseRecord
  try {
    fields = toRecord(JSON.parse(content || '{}'))
  } catch {
    return { title: content, record: null, display: null }
  }
  const type = fields.recordType === 'hub' ? ('hub' as const) : ('institution' as const)
  const id = atLeastZero(fields.recordId)
  const card = toRecord(fields.card)
  const title = toText(fields.title)
  const cover = imageUrl || fields.cover || card.cover
  const kept = { ...card, card: fields.card, type, id, title: title || card.nameZh, priceLine: fields.priceLine, cover }
  return {
    title,
    record: id ? { type, id, sub: toText(fields.recordSub) } : null,
    display: buildInstitutionCardFromRecord(kept, 0, { locale }),
  }
}

/** The English text for English readers when there is one, else the Chinese one. */
export function pickLocalizedReplyText(zh: string | null, en: string | null, locale: AppLocale): string {
  return (locale === 'en' && toText(en)) || toText(zh) || toText(en)
}
