/** What the chat asks about conversations. The person's language goes along. */
import { atLeastZero, toRecord, toText } from '@/base/fields'
import { getAppLocale } from '@/locale/lookup'
import {
  askSmartQuestion,
  findHubConversation,
  findPlatformConversation,
  findPromoterConversation,
  findSchoolConversation,
  findSentFile,
  listMessageDates,
  listMessages,
  markConversationRead,
  readConversation,
  searchMessages,
  unblockConversation,
  type CsPageQuery,
} from '@/model/chat/calls'
import type { CsMessageDate, CsSearchAnswer, FileMessageType } from '@/model/chat/chat-answers'
import type { Desk } from '@/model/chat/desk'
import {
  listSmartQuestions,
  platformQuickReplies,
  promoterQuickReplies,
  readAgentDefaults,
  readServiceHours,
  schoolQuickReplies,
} from '@/model/chat/settings-calls'
import { send } from '@/session/auth-request'

const inLocale = () => ({ locale: getAppLocale() })
const side = (asAgent: boolean) => ({ asAgent: asAgent ? 1 : 0 }) as const
/** The server tells days apart as this phone does. */
const utcOffset = () => -new Date().getTimezoneOffset()

// --- conversations -----------------------------------------------------------------------------------------------------

export const fetchMyCsConversation = () => send(findPlatformConversation, inLocale())
export const fetchInstitutionCsConversation = (id: number) => send(findSchoolConversation, { id, ...inLocale() })
export const fetchHubCsConversation = (id: number) => send(findHubConversation, { id, ...inLocale() })
export const fetchAffiliateCsConversation = () => send(findPromoterConversation, inLocale())

export function fetchCsConversation(id: number, asAgent = false) {
  return send(readConversation, { id, ...side(asAgent), ...inLocale() })
}

export function markCsConversationRead(id: number, lastMessageId: number, asAgent: boolean) {
  return send(markConversationRead, { id, lastMessageId, asAgent, ...inLocale() })
}

export const unblockCsConversation = (id: number) => send(unblockConversation, { id, ...inLocale() })

// --- messages ----------------------------------------------------------------------------------------------------------

export function fetchCsMessages(
  id: number,
  { asAgent = false, afterId, beforeId, date }: CsPageQuery & { asAgent?: boolean } = {},
) {
  return send(listMessages, {
    id,
    ...side(asAgent),
    afterId: afterId || undefined,
    beforeId: beforeId || undefined,
    ...(date && { date, utcOffset: utcOffset() }),
    ...inLocale(),
  })
}

/** Some servers only name the days. */
export async function fetchCsMessageDates(id: number, asAgent: boolean): Promise<CsMessageDate[]> {
  const { dates } = await send(listMessageDates, { id, ...side(asAgent), utcOffset: utcOffset(), ...inLocale() })
  return dates.map((day: unknown) => {
    const { date = day, firstId } = toRecord(day)
    return { date: toText(date).slice(0, 10), firstId: atLeastZero(firstId) }
  })
}

export async function searchCsMessages(id: number, query: string, asAgent = false): Promise<CsSearchAnswer> {
  const q = query.trim()
  if (!id || !q) return { list: [] }
  return send(searchMessages, { id, ...side(asAgent), q, ...inLocale() })
}

export const sendCsSmartReply = (id: number, smartReplyId: number) =>
  send(askSmartQuestion, { id, smartReplyId, ...inLocale() })

export function checkCsMediaExists(file: { contentHash: string; fileSize: number; type: FileMessageType }) {
  return send(findSentFile, { ...file, ...inLocale() })
}

// --- what the panel offers ready-made ----------------------------------------------------------------------------------

export const fetchCsServiceHours = () => send(readServiceHours, inLocale())
export const fetchCsSmartReplies = () => send(listSmartQuestions, inLocale())

export function fetchCsAgentQuickReplies({ kind, subjectId: id }: Desk) {
  if (kind === 'institution') return send(schoolQuickReplies.list, { id, ...inLocale() })
  return send((kind === 'affiliate' ? promoterQuickReplies : platformQuickReplies).list, inLocale())
}

export function recordQuickReplyUse({ kind, subjectId: id }: Desk, replyId: number | string) {
  const use = { replyId, ...inLocale() }
  if (kind === 'institution') return send(schoolQuickReplies.countUse, { id, ...use })
  return send((kind === 'affiliate' ? promoterQuickReplies : platformQuickReplies).countUse, use)
}

// --- administration ----------------------------------------------------------------------------------------------------

export const fetchCsDefaults = () => send(readAgentDefaults)
