/** Opens the chat that another page or a tapped notice has asked for. The first request that is found wins. */
import { t } from '@/locale/lookup'
import { PROMOTER_DESK } from '@/model/chat/desk'
import { showToast } from '@/phone/layers/feedback'
import { fetchAffiliateCsConversation } from '@/records/chat/chat-calls'
import { takePendingChat, takePendingConversation, type PendingConversation } from '@/shell/links/hand-off'
import { wordsOf } from '@/ui/use-action'
import type { MessageHub } from './message-hub'
import type { UserChatTarget } from './threads/use-user-chat'
import { goLogin } from './viewer'

export async function openPendingChat(hub: MessageHub): Promise<void> {
  const chat = takePendingChat()
  if (chat?.desk.kind === 'affiliate') return hub.viewer.uid ? openAdvisorChat(hub, chat.seed) : goLogin()
  if (chat) return openChat(hub, chat, chat.seed)
  const conversation = takePendingConversation()
  if (conversation && hub.viewer.uid) return openConversation(hub, conversation)
}

function makeRoom({ sections, search, agentChat, userChat }: MessageHub): void {
  sections.setMsgHubSection('cs')
  search.isActive.value = false
  agentChat.collapse()
  userChat.collapse()
}

async function openChat(hub: MessageHub, target: UserChatTarget, seed = ''): Promise<void> {
  if (!hub.viewer.uid) return
  makeRoom(hub)
  await hub.userChat.open(target, seed)
}

async function openAdvisorChat(hub: MessageHub, seed: string): Promise<void> {
  try {
    const { conversation, agentDisplay } = await fetchAffiliateCsConversation()
    if (!conversation?.id) return showToast(t('msg.affiliateCsUnavailable'))
    const name = agentDisplay?.nickName ?? ''
    await openChat(hub, { desk: PROMOTER_DESK, conversationId: conversation.id, name }, seed)
  } catch (error) {
    showToast(wordsOf(error) || t('msg.affiliateCsUnavailable'))
  }
}

/** A notice doesn't say on which side its reader stands: that is seen by the list that holds the conversation. */
async function openConversation(
  hub: MessageHub,
  { conversationId, institutionId }: PendingConversation,
): Promise<void> {
  const { threads, inbox, affiliate, userChat, agentChat } = hub
  const findThread = () => threads.threads.value.find(thread => thread.conversationId === conversationId)
  if (!findThread()) await threads.refresh()
  const thread = findThread()
  if (thread) {
    makeRoom(hub)
    return userChat.openUserThread(thread)
  }
  await Promise.all([inbox.showInstitution(institutionId), affiliate.refreshAffiliateCsRole()])
  const entry = [...inbox.entries.value, ...affiliate.entries.value].find(({ id }) => id === conversationId)
  // No platform agent answers for a school, but one may have asked it as a parent, and has no threads here.
  if (!entry && hub.viewer.isPlatformAgent && institutionId) {
    return openChat(hub, { desk: { kind: 'institution', subjectId: institutionId }, conversationId, name: '' })
  }
  // A platform agent may stand on a status tab that doesn't list it.
  if (!entry && !hub.viewer.isPlatformAgent) return
  makeRoom(hub)
  agentChat.openAgentChat(entry ?? { id: conversationId })
}
