import { defineCollection } from '../core/documents'
import type { Texts } from '../core/problem'

/** `type` says what it is about, and with it where a tap leads: "system", "institution_audit", ... */
export type NoticePayload = Readonly<Record<string, unknown>> & { readonly type: string }

/** What the platform has told one person. */
interface SystemMessage {
  uid: number
  title: Texts
  body: Texts
  payload: NoticePayload
  isRead: boolean
  createdAt: number
}

export const SystemMessages = defineCollection<SystemMessage>('system-messages', ['uid'])

/** A phone with the app, and the session that receives its pushes there. */
interface PushPhone {
  clientId: string
  uid: number
  sessionId: number
  speaksEnglish: boolean
}

export const PushPhones = defineCollection<PushPhone>('push-phones', ['clientId', 'uid', 'sessionId'])
