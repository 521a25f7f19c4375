/** Texts, cards and smart replies. They show once the server has them. None of these rejects. */
import type { LooseRecord } from '@/base/fields'
import { translateMessage } from '@/locale/lookup'
import { newClientMsgId } from '@/model/chat/chat-messages'
import { buildInstitutionCardFromRecord } from '@/model/institution/home/home-card'
import { showToast } from '@/phone/layers/feedback'
import { sendCsMessage, sendCsSmartReply } from '@/records/chat/chat-calls'
import type { ContentRecord } from '@/records/favorites/content-record'
import { contentRecordTypeLabel } from '@/records/favorites/record-categories'
import { wordsOf } from '@/ui/use-action'
import { applySendResponse, hasArrived, replyToIdOf, tellBusy, type Outgoing } from './outgoing'

const tellFailure = (error: unknown) => showToast(wordsOf(error) || translateMessage('chat.sendFailed'))

/** True when it was sent. */
function post(outgoing: Outgoing, fields: LooseRecord, clientMsgId = newClientMsgId()): Promise<boolean> {
  const { store, asAgent } = outgoing
  return store.inLine(async () => {
    if (!store.isLive()) return false
    try {
      const message = { ...fields, asAgent, clientMsgId, replyToId: replyToIdOf(outgoing) }
      return applySendResponse(outgoing, await sendCsMessage(store.id, message))
    } catch (error) {
      if (hasArrived(outgoing, clientMsgId)) return true
      tellFailure(error)
      return false
    }
  })
}

export function sendTextContent(outgoing: Outgoing, content: string): Promise<boolean> {
  return post(outgoing, { content })
}

/** What stands in the composer. It goes back there when it can't be sent. */
export async function sendDraft(outgoing: Outgoing): Promise<boolean> {
  const { draft } = outgoing.store
  const typed = draft.take()
  const isSent = await post(outgoing, { content: typed.content }, typed.clientMsgId)
  if (!isSent) draft.giveBack(typed)
  return isSent
}

export function sendBrowseCard(outgoing: Outgoing, record: ContentRecord): Promise<boolean> {
  const card = buildInstitutionCardFromRecord(record, 0, { locale: 'zh-Hans' })
  const tuition = card?.tuitionLabel && card.tuitionAmount && `${card.tuitionLabel} ${card.tuitionAmount}`
  return post(
    { ...outgoing, quote: null },
    {
      type: 'card',
      cover: card?.cover || record.cover,
      title: card?.nameZh || record.title,
      priceLine: record.priceLine || tuition || record.subtitle || contentRecordTypeLabel(record),
      recordType: record.type,
      recordId: record.id,
      recordSub: record.type === 'hub' ? record.sub : '',
      card,
    },
  )
}

export function sendSmartReply({ store }: Outgoing, smartReplyId: number): Promise<void> {
  return store
    .inLine(async () => {
      const answer = await sendCsSmartReply(store.id, smartReplyId)
      if (answer.busy) return tellBusy(answer, translateMessage('chat.agentBusyShort'))
      store.applyMessages([answer.userMessage, answer.agentMessage])
      store.state.isClosed = false
    })
    .catch(tellFailure)
}
