/** Keeps the shown conversation current: a socket, a poll behind it, and the mark of what has been read. */
import { ref, watch, type Ref } from 'vue'
import type { CsMessagePage } from '@/model/chat/chat-answers'
import { isPending, placeOf, type ChatMessageView } from '@/model/chat/chat-messages'
import { markCsConversationRead } from '@/records/chat/chat-calls'
import { connectConversationSocket } from '@/records/chat/chat-sockets'
import type { ConversationStore } from '@/records/chat/conversation-store'
import { clearChatLocalCaches } from '@/records/chat/local-chats'
import { refreshNotificationSummary } from '@/shell/push/notices'

const POLL_MS = { withSocket: 6000, alone: 2500 }

export interface ChatEvents {
  onRead(): void
  onIncoming(): void
}

interface LiveOptions {
  store: Readonly<Ref<ConversationStore | null>>
  isActive: Readonly<Ref<boolean>>
  asAgent: () => boolean
  /** What an auditor has seen still waits for an answer. */
  marksRead: () => boolean
  events: ChatEvents
  onPoll: () => unknown
}

export function useLiveUpdates({ store, isActive, asAgent, marksRead, events, onPoll }: LiveOptions) {
  const isConnected = ref(false)
  const ownRole = () => (asAgent() ? 'agent' : 'user')

  /** A mark that fails is set again after the next poll. */
  async function markRead(): Promise<void> {
    const shown = store.value
    if (!shown || !isActive.value || !marksRead()) return
    const mark = `${ownRole()}LastReadMsgId` as const
    const newest = shown.cache.messages.findLast(message => !isPending(message) && message.senderRole !== ownRole())
    if (!newest || placeOf(newest) <= shown.cache[mark]) return
    try {
      await markCsConversationRead(shown.id, placeOf(newest), asAgent())
    } catch {
      return
    }
    shown.noteRead(mark, placeOf(newest))
    void refreshNotificationSummary()
    events.onRead()
  }

  function afterMerge(merged: ConversationStore, added: readonly ChatMessageView[]): void {
    if (merged !== store.value) return
    // A phone that opens a conversation for the first time gets what was read long ago, too.
    const readUpTo = merged.cache[`${ownRole()}LastReadMsgId`]
    if (added.some(message => message.senderRole !== ownRole() && placeOf(message) > readUpTo)) events.onIncoming()
    void markRead()
  }

  async function catchUp(wanted: ConversationStore): Promise<CsMessagePage> {
    const { page, added } = await wanted.catchUp(asAgent())
    afterMerge(wanted, added)
    return page
  }

  watch(
    [store, isActive],
    ([shown, active], _, onCleanup) => {
      isConnected.value = false
      if (!shown || !active) return
      const socket = connectConversationSocket({
        conversationId: shown.id,
        asAgent: asAgent(),
        onMessage: message => afterMerge(shown, shown.applyMessages([message])),
        onCleared: clearChatLocalCaches,
        onConnected() {
          isConnected.value = true
          onPoll()
        },
        onDisconnected: () => (isConnected.value = false),
      })
      onCleanup(socket.close)
    },
    { immediate: true },
  )

  watch(
    [isActive, isConnected],
    ([active, connected], _, onCleanup) => {
      if (!active) return
      const timer = setInterval(onPoll, connected ? POLL_MS.withSocket : POLL_MS.alone)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )

  return { catchUp, markRead }
}
