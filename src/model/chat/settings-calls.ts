/** Who answers families, when, and with which words ready-made. */
import { call, type NoFields } from '@/base/calls'
import type { InLocale } from './calls'
import type { AgentQuickRepliesAnswer, CsPlatformDefaults, CsServiceHours, SmartRepliesAnswer } from './chat-answers'
import type { AffiliateCsConfig, CsConfig } from './cs-config'
import type {
  AffiliateCsSettingsAnswer,
  CsAgentAnswer,
  CsAgentsAnswer,
  CsDefaultsAnswer,
  CsScheduleAnswer,
  CsScheduleSlot,
  CsSettingsAnswer,
  CsSlotAnswer,
  CsSmartRepliesAnswer,
  CsSmartReplyAnswer,
  PlatformQuickRepliesAnswer,
  PlatformQuickReply,
  SmartReplyTexts,
} from './settings-answers'

interface OfRecord {
  id: number
}

// --- what the chat offers ready-made -----------------------------------------------------------------------------------

export const readServiceHours = call<InLocale, CsServiceHours>('GET', '/cs/service-hours')
export const listSmartQuestions = call<InLocale, SmartRepliesAnswer>('GET', '/cs/smart-replies')

export type QuickReplyCalls<Whose> = ReturnType<typeof quickRepliesAt<Whose>>

function quickRepliesAt<Whose = NoFields>(path: string) {
  return {
    list: call<Whose & InLocale, AgentQuickRepliesAnswer>('GET', path),
    countUse: call<Whose & { replyId: number | string } & InLocale>('POST', `${path}/:replyId/use`),
  }
}

export const platformQuickReplies = quickRepliesAt('/cs/agent/quick-replies')
export const schoolQuickReplies = quickRepliesAt<OfRecord>('/cs/institution/:id/agent/quick-replies')
export const promoterQuickReplies = quickRepliesAt('/cs/affiliate/agent/quick-replies')

// --- desks of schools, sport hubs and promoters ------------------------------------------------------------------------

function deskSettingsAt(path: string) {
  return {
    read: call<OfRecord & InLocale, CsSettingsAnswer>('GET', path),
    save: call<OfRecord & { csConfig: CsConfig } & InLocale, CsSettingsAnswer>('PATCH', path),
  }
}

export type DeskSettingsCalls = ReturnType<typeof deskSettingsAt>

export const schoolDeskSettings = deskSettingsAt('/merchant/institutions/:id/cs-config')
export const hubDeskSettings = deskSettingsAt('/cs/sport/hub/:id/cs-config')

export const readPromoterSettings = call<InLocale, AffiliateCsSettingsAnswer>('GET', '/cs/affiliate/agent/cs-config')
export const savePromoterSettings = call<{ csConfig: AffiliateCsConfig }, AffiliateCsSettingsAnswer>(
  'PATCH',
  '/cs/affiliate/agent/cs-config',
)

// --- the platform's agents ---------------------------------------------------------------------------------------------

export const listAgents = call<NoFields, CsAgentsAnswer>('GET', '/admin/cs/agents')
export const addAgent = call<{ uid: number }, CsAgentsAnswer>('POST', '/admin/cs/agents')
export const removeAgent = call<{ uid: number }, CsAgentsAnswer>('DELETE', '/admin/cs/agents/:uid')
export const renameAgent = call<{ uid: number; displayNickName: string }, CsAgentAnswer>(
  'PATCH',
  '/admin/cs/agents/:uid/profile',
)
/** A form with the picture as its file, as is that of the defaults. */
export const uploadAgentAvatar = call<{ uid: number }, CsAgentAnswer>('POST', '/admin/cs/agents/:uid/avatar')

export const readDutySchedule = call<NoFields, CsScheduleAnswer>('GET', '/admin/cs/schedule')
export const addDutySlot = call<Omit<CsScheduleSlot, 'id'>, CsSlotAnswer>('POST', '/admin/cs/schedule')
export const changeDutySlot = call<CsScheduleSlot, CsSlotAnswer>('PATCH', '/admin/cs/schedule/:id')
export const deleteDutySlot = call<OfRecord, CsScheduleAnswer>('DELETE', '/admin/cs/schedule/:id')

export const readAgentDefaults = call<NoFields, CsDefaultsAnswer>('GET', '/admin/cs/defaults')
export const saveAgentDefaults = call<CsPlatformDefaults, CsDefaultsAnswer>('PUT', '/admin/cs/defaults')
export const uploadDefaultAvatar = call<NoFields, CsDefaultsAnswer>('POST', '/admin/cs/defaults/avatar')

// --- the platform's quick replies and smart replies --------------------------------------------------------------------

type QuickReplyTexts = Pick<PlatformQuickReply, 'content' | 'contentEn'>

/** Each change of the quick replies answers with all of them. */
export const listQuickReplies = call<NoFields, PlatformQuickRepliesAnswer>('GET', '/admin/cs/quick-replies')
export const addQuickReplyCategory = call<{ title: string }, PlatformQuickRepliesAnswer>(
  'POST',
  '/admin/cs/quick-replies/categories',
)
export const deleteQuickReplyCategory = call<OfRecord, PlatformQuickRepliesAnswer>(
  'DELETE',
  '/admin/cs/quick-replies/categories/:id',
)
export const reorderQuickReplyCategories = call<{ orderedIds: number[] }, PlatformQuickRepliesAnswer>(
  'PUT',
  '/admin/cs/quick-replies/categories/reorder',
)
export const addQuickReply = call<{ categoryId: number } & QuickReplyTexts, PlatformQuickRepliesAnswer>(
  'POST',
  '/admin/cs/quick-replies',
)
export const changeQuickReply = call<OfRecord & QuickReplyTexts, PlatformQuickRepliesAnswer>(
  'PATCH',
  '/admin/cs/quick-replies/:id',
)
export const deleteQuickReply = call<OfRecord, PlatformQuickRepliesAnswer>('DELETE', '/admin/cs/quick-replies/:id')
export const reorderQuickReplies = call<{ categoryId: number; orderedIds: number[] }, PlatformQuickRepliesAnswer>(
  'PUT',
  '/admin/cs/quick-replies/reorder',
)

export const listSmartReplies = call<NoFields, CsSmartRepliesAnswer>('GET', '/admin/cs/smart-replies')
export const addSmartReply = call<SmartReplyTexts, CsSmartReplyAnswer>('POST', '/admin/cs/smart-replies')
export const changeSmartReply = call<OfRecord & SmartReplyTexts, CsSmartReplyAnswer>(
  'PUT',
  '/admin/cs/smart-replies/:id',
)
export const deleteSmartReply = call<OfRecord>('DELETE', '/admin/cs/smart-replies/:id')
