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

/** Not every server sends each field, or the record at all: `standIns` take the place of what is missing or empty. */
export function withStandIns<T extends object>(standIns: Partial<T>, record?: T): T {
  const given = Object.entries(record ?? {}).filter(([, value]) => (value ?? '') !== '')
  return { ...standIns, ...Object.fromEntries(given) } as T
}

export const fetchCsAgents = () => send(listAgents)
export const removeCsAgent = (uid: number) => send(removeAgent, { uid })

export const saveCsSlot = (id: number | null, slot: Omit<CsScheduleSlot, 'id'>) =>
  id ? send(changeDutySlot, { id, ...slot }) : send(addDutySlot, slot)

export const createCsQuickReply = (reply: Omit<PlatformQuickReply, 'id'>) => send(addQuickReply, reply)
export const createCsSmartReply = (texts: SmartReplyTexts) => send(addSmartReply, texts)
