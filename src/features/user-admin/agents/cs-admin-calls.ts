/** The administration of the platform's customer service. */
import type { ApiRequest } from '@/api/request'
import type { CsPlatformDefaults } from '@/model/chat/chat-answers'
import type {
  CsAgentAnswer,
  CsAgentsAnswer,
  CsDefaultsAnswer,
  CsScheduleAnswer,
  CsScheduleSlot,
  CsSlotAnswer,
  CsSmartRepliesAnswer,
  CsSmartReplyAnswer,
  PlatformQuickRepliesAnswer,
  PlatformQuickReply,
  SmartReplyTexts,
} from '@/model/chat/settings-answers'
import { authApiRequest } from '@/session/auth-request'

function call<Answer>(method: ApiRequest['method'], path: string, data?: object) {
  return authApiRequest<Answer>({ method, path: `/admin/cs/${path}`, data: data && { ...data } })
}

export const fetchCsAgents = () => call<CsAgentsAnswer>('GET', 'agents')
export const addCsAgent = (uid: number) => call<CsAgentsAnswer>('POST', 'agents', { uid })
export const removeCsAgent = (uid: number) => call<CsAgentsAnswer>('DELETE', `agents/${uid}`)
export const saveCsAgentName = (uid: number, displayNickName: string) =>
  call<CsAgentAnswer>('PATCH', `agents/${uid}/profile`, { displayNickName })

export const fetchCsSchedule = () => call<CsScheduleAnswer>('GET', 'schedule')
export const saveCsSlot = (id: number | null, slot: Omit<CsScheduleSlot, 'id'>) =>
  id ? call<CsSlotAnswer>('PATCH', `schedule/${id}`, slot) : call<CsSlotAnswer>('POST', 'schedule', slot)
export const deleteCsSlot = (id: number) => call<CsScheduleAnswer>('DELETE', `schedule/${id}`)

export const putCsDefaults = (defaults: CsPlatformDefaults) => call<CsDefaultsAnswer>('PUT', 'defaults', defaults)

/** Every call about quick replies answers with all categories. */
async function quickReplyCall(method: ApiRequest['method'], path = '', data?: object) {
  return (await call<PlatformQuickRepliesAnswer>(method, `quick-replies${path}`, data)).categories
}

export const fetchCsQuickReplies = () => quickReplyCall('GET')
export const createCsCategory = (title: string) => quickReplyCall('POST', '/categories', { title })
export const deleteCsCategory = (id: number) => quickReplyCall('DELETE', `/categories/${id}`)
export const reorderCsCategories = (orderedIds: number[]) =>
  quickReplyCall('PUT', '/categories/reorder', { orderedIds })
export const createCsQuickReply = (reply: Omit<PlatformQuickReply, 'id'>) => quickReplyCall('POST', '', reply)
export const updateCsQuickReply = (id: number, texts: Pick<PlatformQuickReply, 'content' | 'contentEn'>) =>
  quickReplyCall('PATCH', `/${id}`, texts)
export const deleteCsQuickReply = (id: number) => quickReplyCall('DELETE', `/${id}`)
export const reorderCsQuickReplies = (categoryId: number, orderedIds: number[]) =>
  quickReplyCall('PUT', '/reorder', { categoryId, orderedIds })

export const fetchCsSmartReplies = () => call<CsSmartRepliesAnswer>('GET', 'smart-replies')
export const createCsSmartReply = (texts: SmartReplyTexts) => call<CsSmartReplyAnswer>('POST', 'smart-replies', texts)
export const updateCsSmartReply = (id: number, texts: SmartReplyTexts) =>
  call<CsSmartReplyAnswer>('PUT', `smart-replies/${id}`, texts)
export const deleteCsSmartReply = (id: number) => call<unknown>('DELETE', `smart-replies/${id}`)
