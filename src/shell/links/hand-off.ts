/**
 * What one page leaves for another that a query can't reach: a tab, a page behind a login. The notes lie in the storage,
 * so they outlive a restart; whoever takes one removes it.
 */
import { appEventBus } from '@/base/event-bus'
import { toNumber, toText } from '@/base/fields'
import type { ConversationKind } from '@/model/chat/chat-answers'
import { PLATFORM_DESK, PROMOTER_DESK, type Desk } from '@/model/chat/desk'
import { routePathOf, switchTab, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { MSG_HUB_TAB } from '@/session/message-hub'

const PUSHED_CHAT = 'pending_cs_conversation'
const REOPEN_DETAIL = 'pending_reopen_inst_detail_id'

const readId = (key: string) => toNumber(storage.get(key)) ?? 0
const readText = (key: string) => toText(storage.get(key))

// --- chats that wait for the customer-service tab ----------------------------------------------------------------------

export interface PendingChat {
  desk: Desk
  /** The title of the chat; "" for that of its kind. */
  name: string
  /** Stands in the composer, ready to be sent. */
  seed: string
}

/** The first that waits is taken. */
const CHAT_KINDS = ['hub', 'platform', 'affiliate'] as const

const hasSubject = (kind: ConversationKind) => kind === 'hub'
/** The id of the subject lies there, or 1 where there is none. */
const markOf = (kind: ConversationKind) => (hasSubject(kind) ? `pending_${kind}_cs_id` : `pending_${kind}_cs`)
const isWaiting = (kind: ConversationKind) => readId(markOf(kind)) > 0

function openChat({ kind, subjectId }: Desk, name: string, seed = ''): void {
  storage.set(markOf(kind), subjectId || 1)
  storage.set(`pending_${kind}_cs_name`, name.trim())
  storage.set(`pending_${kind}_cs_seed`, seed.trim())
  if (topPage()?.route.path === routePathOf(MSG_HUB_TAB)) appEventBus.emit('OPEN_PENDING_PLATFORM_CS')
  else void switchTab(MSG_HUB_TAB)
}

export const openPlatformCs = (name = '', seed = ''): void => openChat(PLATFORM_DESK, name, seed)
export const openAffiliateCs = (seed = ''): void => openChat(PROMOTER_DESK, '', seed)

/** Without an id nothing happens. */
export function openHubCs(id: unknown, name = ''): void {
  const subjectId = toNumber(id)
  if (subjectId) openChat({ kind: 'hub', subjectId }, name)
}

export function takePendingChat(): PendingChat | null {
  const kind = CHAT_KINDS.find(isWaiting)
  if (!kind) return null
  const [mark, name, seed] = [markOf(kind), `pending_${kind}_cs_name`, `pending_${kind}_cs_seed`]
  const subjectId = hasSubject(kind) ? readId(mark) : 0
  const chat = { desk: { kind, subjectId }, name: readText(name), seed: readText(seed) }
  for (const key of [mark, name, seed]) storage.remove(key)
  return chat
}

export interface PendingConversation {
  conversationId: number
  /** The school that it is with; else 0. */
  institutionId: number
}

/** Opens the conversation that a tapped notice is about, for its family or for its agent. */
export function openConversation({ conversationId, institutionId }: PendingConversation): void {
  storage.set(`${PUSHED_CHAT}_id`, conversationId)
  storage.set(`${PUSHED_CHAT}_institution_id`, institutionId)
  if (topPage()?.route.path === routePathOf(MSG_HUB_TAB)) appEventBus.emit('OPEN_PENDING_CONVERSATION')
  else void switchTab(MSG_HUB_TAB)
}

export function takePendingConversation(): PendingConversation | null {
  const chat = { conversationId: readId(`${PUSHED_CHAT}_id`), institutionId: readId(`${PUSHED_CHAT}_institution_id`) }
  for (const part of ['_id', '_institution_id']) storage.remove(PUSHED_CHAT + part)
  return chat.conversationId ? chat : null
}

/** Whether the customer-service tab opens a chat when it shows next. */
export const hasPendingCs = (): boolean => CHAT_KINDS.some(isWaiting) || readId(`${PUSHED_CHAT}_id`) > 0

// --- the way back to a school ------------------------------------------------------------------------------------------

/** The home tab opens the school's drawer again when it shows next. */
export function setPendingReopenInstDetail(id: unknown): void {
  const institutionId = toNumber(id)
  if (institutionId) storage.set(REOPEN_DETAIL, institutionId)
}

/** 0 when none waits. */
export function takePendingReopenInstDetail(): number {
  const id = readId(REOPEN_DETAIL)
  storage.remove(REOPEN_DETAIL)
  return id
}
