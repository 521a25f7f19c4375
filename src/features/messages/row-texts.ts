/** The small texts of the rows and chips. */
import { calendarDateKey, clockTimeOf, shortMomentOf } from '@/base/dates'
import { firstCodePoints } from '@/base/text'
import { getAppLocale, t } from '@/locale/lookup'
import type { ConversationKind } from '@/model/chat/chat-answers'
import { messagePreviewText } from '@/model/chat/chat-messages'
import type { FoundMessage } from './search/use-message-search'

const WEEKDAYS = [
  'msg.weekSun',
  'msg.weekMon',
  'msg.weekTue',
  'msg.weekWed',
  'msg.weekThu',
  'msg.weekFri',
  'msg.weekSat',
] as const

const twoDigits = (part: number) => String(part).padStart(2, '0')

export function shorten(text: string, max: number): string {
  const kept = firstCodePoints(text, max)
  return kept === text ? text : `${kept}…`
}

export const customerName = (nickName = ''): string => nickName.trim() || t('common.user')

export const KIND_TONES: Readonly<Record<ConversationKind, string>> = {
  platform: '',
  institution: 'good',
  hub: 'travel',
  affiliate: 'warm',
}

export function threadKindLabel(kind: ConversationKind): string {
  switch (kind) {
    case 'platform':
      return t('msg.platformService')
    case 'hub':
      return t('sportCs.defaultTitle')
    case 'institution':
      return t('msg.institutionService')
    case 'affiliate':
      return t('msg.affiliateAdvisor')
  }
}

export function formatBlockRemain(until: string | null, now: number): string {
  if (!until) return ''
  const minutes = Math.ceil((Date.parse(until) - now) / 60_000)
  if (!(minutes > 0)) return t('msg.unblockSoon')
  return t('msg.unblockInTime', { h: Math.floor(minutes / 60), m: twoDigits(minutes % 60) })
}

/** "09:05" today, else "3/7 09:05". */
export function formatNoticeTime(value: string | number, now = new Date()): string {
  const time = new Date(value)
  return calendarDateKey(time) === calendarDateKey(now) ? clockTimeOf(time) : shortMomentOf(value)
}

/** "09:05 周三" */
export function formatSearchMsgTime(value: string): string {
  const time = new Date(value || NaN)
  const weekday = WEEKDAYS[time.getDay()]
  return weekday ? `${clockTimeOf(time)} ${t(weekday)}` : ''
}

/** Whom the conversation of a hit is with. */
export function searchResultFace({ chat, chatAvatar, userNickName, userAvatarUrl }: FoundMessage) {
  if (!chat) return { name: customerName(userNickName), avatar: userAvatarUrl }
  return { name: chat.name || threadKindLabel(chat.desk.kind), avatar: chatAvatar }
}

function foundWords(hit: FoundMessage): string {
  const preview = hit.preview.trim()
  if (preview) return preview
  if (hit.type === 'image') return t('msg.previewImage')
  return hit.type === 'card' ? t('msg.previewCard') : messagePreviewText(hit, getAppLocale())
}

export function searchResultPreview(hit: FoundMessage): string {
  const text = foundWords(hit)
  return hit.chat && hit.senderRole !== 'agent' ? t('msg.ownWords', { text }) : text
}
