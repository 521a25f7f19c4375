/** How the list shows each kind of message, and what can be done with it there. */
import type { Component } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import type { ChatMessageType } from '@/model/chat/chat-answers'
import { readMessageCard, type ChatMessageView } from '@/model/chat/chat-messages'
import { openContentRecordDetail } from '@/shell/links/record-pages'
import type { BubbleProps } from './bubble-props'
import CardBubble from './CardBubble.vue'
import MediaBubble from './MediaBubble.vue'
import TextBubble from './TextBubble.vue'
import type { ChatPlayback } from './use-chat-playback'

export interface MessageKind {
  bubble: Component<BubbleProps>
  /** It can be quoted, and quote another one. */
  canQuote: boolean
  /** What a tap does. `all` are the messages that the phone has of its conversation. */
  open?: (message: ChatMessageView, playback: ChatPlayback, all: readonly ChatMessageView[]) => unknown
}

export const MESSAGE_KINDS: Readonly<Record<ChatMessageType, MessageKind>> = {
  text: { bubble: TextBubble, canQuote: true },
  image: {
    bubble: MediaBubble,
    canQuote: true,
    open: (message, playback, all) => playback.previewChatImage(message, all),
  },
  audio: { bubble: MediaBubble, canQuote: true, open: (message, playback) => playback.toggleChatAudio(message) },
  video: { bubble: MediaBubble, canQuote: true, open: (message, playback) => playback.openChatVideo(message) },
  card: {
    bubble: CardBubble,
    canQuote: false,
    open: message => openContentRecordDetail(readMessageCard(message, getAppLocale()).record),
  },
}
