/** The administration of the platform's customer service. */
import type { CsScheduleSlot, PlatformQuickReply, SmartReplyTexts } from '@/model/chat/settings-answers'
import {
  addDutySlot,
  addQuickReply,
  addSmartReply,
  changeDutySlot,
  listAgents,
  removeAgent,
} from '@/model/chat/settings-calls'
import { send } from '@/session/auth-request'

export const fetchCsAgents = () => send(listAgents)
export const removeCsAgent = (uid: number) => send(removeAgent, { uid })

export const saveCsSlot = (id: number | null, slot: Omit<CsScheduleSlot, 'id'>) =>
  id ? send(changeDutySlot, { id, ...slot }) : send(addDutySlot, slot)

export const createCsQuickReply = (reply: Omit<PlatformQuickReply, 'id'>) => send(addQuickReply, reply)
export const createCsSmartReply = (texts: SmartReplyTexts) => send(addSmartReply, texts)
