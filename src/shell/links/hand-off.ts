/**
 * What one page leaves for another that a query can't reach: a tab, a page behind a login. The notes lie in the storage,
 * so they outlive a restart; whoever takes one removes it.
 */
import { appEventBus } from '@/base/event-bus'
import { toNumber, toText } from '@/base/fields'
import { routePathOf, switchTab, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { MSG_HUB_TAB } from '@/session/message-hub'

/** A school or a hub item, with the title of the chat about it. */
interface ChatTarget {
  /** 0 when none was left. */
  id: number
  name: string
}

const INSTITUTION_CHAT = 'pending_institution_cs'
const HUB_CHAT = 'pending_hub_cs'
const PLATFORM_CHAT = 'pending_platform_cs'
const ADVISOR_CHAT = 'pending_affiliate_cs'
const PUSHED_CHAT = 'pending_cs_conversation'
const CHAT_RETURN = 'pending_institution_cs_return'
const REOPEN_DETAIL = 'pending_reopen_inst_detail_id'

const readId = (key: string) => toNumber(storage.get(key)) ?? 0
const readText = (key: string) => toText(storage.get(key))
const isSet = (key: string) => readId(key) === 1

function readTarget(key: string): ChatTarget {
  return { id: readId(`${key}_id`), name: readText(`${key}_name`) }
}

function writeTarget(key: string, { id, name }: ChatTarget): void {
  storage.set(`${key}_id`, id)
  storage.set(`${key}_name`, name.trim())
}

function removeTarget(key: string): void {
  storage.remove(`${key}_id`)
  storage.remove(`${key}_name`)
}

function takeTarget(key: string): ChatTarget {
  const target = readTarget(key)
  if (target.id) removeTarget(key)
  return target
}

// --- chats that wait for the customer-service tab ----------------------------------------------------------------------

/** Opens the chat with the platform. `seed` stands in its input, ready to be sent. */
export function openPlatformCs(name = '', seed = ''): void {
  storage.set(PLATFORM_CHAT, 1)
  storage.set(`${PLATFORM_CHAT}_name`, name.trim())
  storage.set(`${PLATFORM_CHAT}_seed`, seed.trim())
  if (topPage()?.route.path === routePathOf(MSG_HUB_TAB)) appEventBus.emit('OPEN_PENDING_PLATFORM_CS')
  else void switchTab(MSG_HUB_TAB)
}

/** Opens the chat with the promoter who looks after the signed-in person. */
export function openAffiliateCs(seed = ''): void {
  storage.set(ADVISOR_CHAT, 1)
  storage.set(`${ADVISOR_CHAT}_seed`, seed.trim())
  void switchTab(MSG_HUB_TAB)
}

/** Opens the chat about a hub item. Without an id nothing happens. */
export function openHubCs(id: unknown, name = ''): void {
  const hubId = toNumber(id)
  if (!hubId) return
  writeTarget(HUB_CHAT, { id: hubId, name })
  void switchTab(MSG_HUB_TAB)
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

export const takePendingInstitutionCs = (): ChatTarget => takeTarget(INSTITUTION_CHAT)
export const takePendingHubCs = (): ChatTarget => takeTarget(HUB_CHAT)

export function takePendingPlatformCs(): { name: string; seed: string } | null {
  if (!isSet(PLATFORM_CHAT)) return null
  const chat = { name: readText(`${PLATFORM_CHAT}_name`), seed: readText(`${PLATFORM_CHAT}_seed`) }
  for (const part of ['', '_name', '_seed']) storage.remove(PLATFORM_CHAT + part)
  return chat
}

export function takePendingAffiliateCs(): { seed: string } | null {
  if (!isSet(ADVISOR_CHAT)) return null
  const chat = { seed: readText(`${ADVISOR_CHAT}_seed`) }
  for (const part of ['', '_seed']) storage.remove(ADVISOR_CHAT + part)
  return chat
}

/** Whether the customer-service tab opens a chat when it shows next. */
export function hasPendingCs(): boolean {
  return (
    [INSTITUTION_CHAT, HUB_CHAT, PUSHED_CHAT].some(key => readTarget(key).id > 0) ||
    [PLATFORM_CHAT, ADVISOR_CHAT].some(isSet)
  )
}

// --- the way back to a school ------------------------------------------------------------------------------------------

export interface InstitutionReturn {
  /** A page of its own, or the drawer over the home tab. */
  mode: 'page' | 'drawer'
  id: number
}

/** Where the chat with a school was opened from. */
export function peekInstitutionCsReturn(): InstitutionReturn | null {
  const mode = readText(`${CHAT_RETURN}_mode`)
  const id = readId(`${CHAT_RETURN}_id`)
  return id && (mode === 'page' || mode === 'drawer') ? { mode, id } : null
}

export function clearInstitutionCsReturn(): void {
  storage.remove(`${CHAT_RETURN}_mode`)
  storage.remove(`${CHAT_RETURN}_id`)
}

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
