/** Everything that the composer can set off, each bound to the conversation that is shown at that moment. */
import { computed, ref, watch } from 'vue'
import { getAppLocale, translateMessage } from '@/locale/lookup'
import { isMediaPickCancelled, pickImageFromCamera, rejectMediaPick } from '@/media/upload/pick'
import { messagePreviewText, placeOf, type ChatMessageView } from '@/model/chat/chat-messages'
import { chooseMedia } from '@/phone/capture/pickers'
import { showToast } from '@/phone/layers/feedback'
import type { ContentRecord } from '@/records/favorites/content-record'
import { wordsOf } from '@/ui/use-action'
import type { ChatPanelProps } from '../panel-props'
import type { Conversation } from '../use-conversation'
import type { Outgoing, PendingQuote } from './outgoing'
import { csVoiceUploadAndSend, sendFileAgain, uploadAndSend, uploadAndSendVideo } from './send-files'
import { sendBrowseCard, sendDraft, sendSmartReply, sendTextContent } from './send-words'

const CS_IMAGE_BATCH_MAX = 3
const VIDEO_MAX_SECONDS = 60

export type Sending = ReturnType<typeof useSending>

/** `onSend` runs when something is set off. */
export function useSending(props: ChatPanelProps, conversation: Conversation, onSend: () => void) {
  const { store, visit } = conversation
  const quote = ref<PendingQuote | null>(null)
  const pendingQuote = computed(() => (quote.value?.isSent ? null : quote.value))

  /** What is typed before the conversation is known. */
  const earlyText = ref('')
  const inputText = computed({
    get: () => store.value?.draft.text.value ?? earlyText.value,
    set: text => ((store.value?.draft.text ?? earlyText).value = text),
  })
  watch(
    visit,
    () => {
      quote.value = null
      earlyText.value = ''
    },
    { flush: 'sync' },
  )
  watch(store, found => {
    if (found && earlyText.value) found.draft.text.value = earlyText.value
    earlyText.value = ''
  })

  function setPendingQuote(message: ChatMessageView): void {
    quote.value = { id: placeOf(message), preview: messagePreviewText(message, getAppLocale()), isSent: false }
  }

  function outgoingNow(): Outgoing | null {
    return store.value && !props.readOnly
      ? { store: store.value, asAgent: Boolean(props.asAgent), quote: pendingQuote.value }
      : null
  }

  /** Waits for a conversation that is still being found. */
  async function outgoingSoon(): Promise<Outgoing | null> {
    return outgoingNow() ?? ((await conversation.ensureConvForSend()) && outgoingNow())
  }

  async function send<T>(outgoing: Outgoing | null, work: (outgoing: Outgoing) => Promise<T>): Promise<T | undefined> {
    if (!outgoing) return undefined
    if (outgoing.store === store.value) onSend()
    const result = await work(outgoing)
    void conversation.markRead()
    return result
  }

  async function sendText(): Promise<void> {
    const outgoing = await outgoingSoon()
    // Asked after the wait, since an earlier tap may have sent the text meanwhile.
    if (inputText.value.trim()) await send(outgoing, sendDraft)
  }

  async function pickAndSend(source: 'camera' | 'album'): Promise<void> {
    const destination = outgoingSoon()
    try {
      const files =
        source === 'camera'
          ? [{ kind: 'image', path: await pickImageFromCamera() } as const]
          : await chooseMedia({ count: CS_IMAGE_BATCH_MAX, maxSeconds: VIDEO_MAX_SECONDS }).catch(error =>
              rejectMediaPick(error),
            )
      for (const file of files) {
        await send(await destination, outgoing =>
          file.kind === 'video'
            ? uploadAndSendVideo(outgoing, file.path, file.thumbnail)
            : uploadAndSend(outgoing, file.path),
        )
      }
    } catch (error) {
      if (!isMediaPickCancelled(error)) showToast(wordsOf(error) || translateMessage('chat.selectFailed'))
    }
  }

  return {
    inputText,
    pendingQuote,
    setPendingQuote,
    clearPendingQuote: () => void (quote.value = null),
    pickAndSend,
    sendText,
    sendTextContent: async (text: string) => send(await outgoingSoon(), outgoing => sendTextContent(outgoing, text)),
    sendBrowseCard: (record: ContentRecord) => send(outgoingNow(), outgoing => sendBrowseCard(outgoing, record)),
    sendSmartReply: (id: number) => send(outgoingNow(), outgoing => sendSmartReply(outgoing, id)),
    sendVoice: async (path: string, seconds: number) =>
      send(await outgoingSoon(), outgoing => csVoiceUploadAndSend(outgoing, path, seconds)),
    sendFileAgain: (message: ChatMessageView) => send(outgoingNow(), outgoing => sendFileAgain(outgoing, message)),
  }
}
