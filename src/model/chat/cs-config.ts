/** What the agent of a school, of a sport hub or a promoter has set for the chats that they answer. */
import { atLeastZero, isRecord, toList, toNumber, toRecord, toText } from '@/base/fields'
import { WEEKDAY_TABLE, type Weekday } from '../calendar/business-hours'
import { normalizeClockTime } from '../calendar/clock-time'
import { CHAT_TEXT_MAX_LENGTH } from './chat-messages'

export const CS_NAME_MAX_LENGTH = 64
export const CS_WELCOME_MAX_LENGTH = 512

export interface QuickReplyItem {
  id: string
  content: string
  contentEn: string
  sortOrder: number
}

export interface QuickReplyCategory {
  id: string
  title: string
  sortOrder: number
  replies: QuickReplyItem[]
}

export interface QuickReplyUsage {
  count: number
  lastUsedAt: string | null
}

export interface QuickReplyBundle {
  categories: QuickReplyCategory[]
  customReplies: QuickReplyItem[]
  /** By the id of the reply; the server counts. */
  usage: Record<string, QuickReplyUsage>
}

export type CsDaySchedule = { mode: 'online'; startTime: string; endTime: string } | { mode: 'rest' }

export interface CsConfig {
  enabled: boolean
  agentUid: number | null
  /** Null stands for the name and the cover of the school or the hub. */
  displayNickName: string | null
  displayAvatarUrl: string | null
  welcomeMessage: string | null
  welcomeMessageEn: string | null
  quickReplies: QuickReplyBundle
  days: Record<Weekday, CsDaySchedule>
}

export interface AffiliateCsConfig {
  welcomeMessage: string
  welcomeMessageEn: string
  /** A conversation in which nobody has written for so many days is closed. */
  idleCloseDays: number
  quickReplies: QuickReplyBundle
}

export function makeQuickReplyId(prefix = 'qr'): string {
  return `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 9)}`
}

/** Missing ids are made anew with each call: normalise once after loading, and keep the result. */
export function normalizeQuickReplyBundle(value: unknown): QuickReplyBundle {
  const { categories, customReplies, usage } = toRecord(value)
  const uses = Object.entries(toRecord(usage))
    .filter(([id]) => id)
    .map(([id, use]) => [id, normalizeUsage(use)] as const)
  return {
    categories: toList(categories).flatMap((each, position) => normalizeQuickReplyCategory(each, position) ?? []),
    customReplies: normalizeItems(customReplies),
    usage: Object.fromEntries(uses),
  }
}

function normalizeUsage(value: unknown): QuickReplyUsage {
  const { count, lastUsedAt } = toRecord(value)
  return { count: atLeastZero(count), lastUsedAt: toText(lastUsedAt) || null }
}

const normalizeItems = (list: unknown) =>
  toList(list).flatMap((each, position) => normalizeQuickReplyItem(each, position) ?? [])

function normalizeQuickReplyCategory(value: unknown, position: number): QuickReplyCategory | null {
  const { id, title, sortOrder, replies } = toRecord(value)
  if (!toText(title)) return null
  return {
    id: toText(id || '') || makeQuickReplyId('c'),
    title: toText(title).slice(0, CS_NAME_MAX_LENGTH),
    sortOrder: toNumber(sortOrder) || position + 1,
    replies: normalizeItems(replies),
  }
}

function normalizeQuickReplyItem(value: unknown, position = 0): QuickReplyItem | null {
  const { id, content, contentEn, sortOrder } = toRecord(value)
  if (!toText(content) && !toText(contentEn)) return null
  return {
    id: toText(id || '') || makeQuickReplyId('r'),
    content: toText(content).slice(0, CHAT_TEXT_MAX_LENGTH),
    contentEn: toText(contentEn).slice(0, CHAT_TEXT_MAX_LENGTH),
    sortOrder: toNumber(sortOrder) || position + 1,
  }
}

export function defaultCsDaySchedule(mode = 'rest'): CsDaySchedule {
  return mode === 'online' ? { mode, startTime: '09:00', endTime: '18:00' } : { mode: 'rest' }
}

function weekOf(dayOf: (key: Weekday) => CsDaySchedule): CsConfig['days'] {
  return Object.fromEntries(WEEKDAY_TABLE.map(({ key }) => [key, dayOf(key)])) as CsConfig['days']
}

export function defaultCsConfig(agentUid: unknown = null): CsConfig {
  const days = weekOf(key => defaultCsDaySchedule(key === 'sat' || key === 'sun' ? 'rest' : 'online'))
  return { ...normalizeCsConfig({}, agentUid), days }
}

function normalizeDay(value: unknown): CsDaySchedule {
  const { mode, startTime, endTime } = toRecord(value)
  if (mode !== 'online') return { mode: 'rest' }
  return { mode, startTime: normalizeClockTime(startTime) || '09:00', endTime: normalizeClockTime(endTime) || '18:00' }
}

/** A record without days has seven rest days; only what is no record at all gets the default week. */
export function normalizeCsConfig(value: unknown, fallbackAgentUid: unknown = null): CsConfig {
  if (!isRecord(value)) return defaultCsConfig(fallbackAgentUid)
  const cut = (text: unknown, max = Infinity) => toText(text).slice(0, max) || null
  return {
    enabled: value.enabled !== false,
    agentUid: toNumber((value.agentUid ?? '') === '' ? fallbackAgentUid : value.agentUid) || null,
    displayNickName: cut(value.displayNickName, CS_NAME_MAX_LENGTH),
    displayAvatarUrl: cut(value.displayAvatarUrl),
    welcomeMessage: cut(value.welcomeMessage, CS_WELCOME_MAX_LENGTH),
    welcomeMessageEn: cut(value.welcomeMessageEn, CS_WELCOME_MAX_LENGTH),
    quickReplies: normalizeQuickReplyBundle(value.quickReplies),
    days: weekOf(key => normalizeDay(toRecord(value.days)[key] ?? value[key])),
  }
}

/** The welcome texts stay as they were typed. */
export function normalizeAffiliateCsConfig(value: unknown): AffiliateCsConfig {
  const { welcomeMessage, welcomeMessageEn, idleCloseDays, quickReplies } = toRecord(value)
  const typed = (text: unknown) => (typeof text === 'string' ? text.slice(0, CS_WELCOME_MAX_LENGTH) : '')
  return {
    welcomeMessage: typed(welcomeMessage),
    welcomeMessageEn: typed(welcomeMessageEn),
    idleCloseDays: Math.max(1, toNumber(idleCloseDays) || 7),
    quickReplies: normalizeQuickReplyBundle(quickReplies),
  }
}
