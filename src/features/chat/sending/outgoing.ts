/** What every way of sending shares. */
import type { LooseRecord } from '@/base/fields'
import { translateMessage } from '@/locale/lookup'
import type { CsBusy, CsSendResult } from '@/model/chat/chat-answers'
import { showToast } from '@/phone/layers/feedback'
import type { ConversationStore } from '@/records/chat/conversation-store'

export interface PendingQuote {
  readonly id: number
  readonly preview: string
  /** A message has carried it, so the next one doesn't. */
  isSent: boolean
}

/** Where a message goes. It is settled when the person sets it off, whatever the panel shows by the time it is sent. */
export interface Outgoing {
  readonly store: ConversationStore
  readonly asAgent: boolean
  readonly quote: PendingQuote | null
}

export const replyToIdOf = ({ quote }: Outgoing): number | undefined => (quote && !quote.isSent ? quote.id : undefined)

export function tellBusy({ message }: CsBusy, fallback = translateMessage('chat.agentBusy')): void {
  showToast(message || fallback)
}

/** True when the server has stored the message. Throws for an answer that says neither. */
export function applySendResponse({ store, quote }: Outgoing, response: CsSendResult | LooseRecord): boolean {
  const answer = response as CsSendResult
  if (answer.busy) {
    tellBusy(answer)
    return false
  }
  const isStored = answer.message?.id || (response as LooseRecord).imageUrl
  if (!isStored) throw new Error('')
  // An older server only names the picture that it has stored. Its message then comes with the next poll.
  store.applyMessages([answer.message, answer.welcome].filter(Boolean))
  store.state.isClosed = false
  if (quote) quote.isSent = true
  return true
}

/** The socket or a poll has brought the message, although the answer to its request was lost. */
export function hasArrived({ store }: Outgoing, clientMsgId: string): boolean {
  return store.cache.messages.some(message => message.clientMsgId === clientMsgId && typeof message.id === 'number')
}
