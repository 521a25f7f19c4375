/** Everything that the composer can set off, each bound to the conversation that is shown at that moment. */
import { computed, ref, shallowRef, watch } from 'vue'
import { putInFront } from '@/base/text'
import { getAppLocale, t } from '@/locale/lookup'
import { CHAT_IMAGE_MAX_BYTES, checkImageFileSize } from '@/media/upload/image-size'
import { isMediaPickCancelled, pickImageFromCamera, rejectMediaPick } from '@/media/upload/pick'
import type { CsReplyQuote } from '@/model/chat/chat-answers'
import { messagePreviewText, placeOf, type ChatMessageView } from '@/model/chat/chat-messages'
import { chooseMedia, type PickedVideo } from '@/phone/capture/pickers'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { sendCsSmartReply } from '@/records/chat/chat-calls'
import type { ConversationStore } from '@/records/chat/conversation-store'
import type { ContentRecord } from '@/records/favorites/content-record'
import { wordsOf } from '@/ui/use-action'
import { MESSAGE_KINDS } from '../list/message-kinds'
import type { ChatPanelProps } from '../panel-props'
import type { Conversation } from '../use-conversation'
import { browseCardContent } from './browse-card'
import { deliver, dropUnsent, resumeInterrupted, setOff, tellBusy } from './outbox'

const CS_IMAGE_BATCH_MAX = 3
const VIDEO_MAX_SECONDS = 60
const CS_VIDEO_MAX_BYTES = 52_428_800

export type Sending = ReturnType<typeof useSending>

interface SetOff {
  /** True when the server has it. */
  arrival: Promise<boolean>
}

/** `onSend` runs when something is set off. */
export function useSending(props: ChatPanelProps, conversation: Conversation, onSend: () => void) {
  const { store, visit, syncs, failure } = conversation
  /** The next message carries it. */
  const pendingQuote = shallowRef<CsReplyQuote | null>(null)

  /** What is typed before the conversation is known. */
  const earlyText = ref('')
  const inputText = computed({
    get: () => store.value?.draft.value ?? earlyText.value,
    set: text => ((store.value?.draft ?? earlyText).value = text),
  })
  watch(
    visit,
    () => {
      pendingQuote.value = null
      earlyText.value = ''
    },
    { flush: 'sync' },
  )
  watch(store, found => {
    if (found && earlyText.value) found.draft.value = putInFront(earlyText.value, found.draft.value)
    earlyText.value = ''
  })
  watch(syncs, () => store.value && !props.readOnly && resumeInterrupted(store.value))

  function setPendingQuote(message: ChatMessageView): void {
    const { type, senderRole, senderNick } = message
    const preview = messagePreviewText(message, getAppLocale())
    pendingQuote.value = { id: placeOf(message), type, preview, senderRole, senderNick }
  }

  /** Waits for a conversation that is still being found. */
  async function findDestination(): Promise<ConversationStore | null> {
    return props.readOnly ? null : (store.value ?? conversation.ensureConvForSend())
  }

  /** Null when there is no conversation to send it to, which has then been told. */
  function send(
    destination: ConversationStore | null,
    fields: Partial<ChatMessageView> & Pick<ChatMessageView, 'type'>,
  ): SetOff | null {
    if (!destination) {
      showToast(failure.value || t('chat.sendFailed'))
      return null
    }
    const isShown = destination === store.value
    const replyTo = isShown && MESSAGE_KINDS[fields.type].canQuote ? pendingQuote.value : null
    if (replyTo) pendingQuote.value = null
    const arrival = setOff(destination, Boolean(props.asAgent), { ...fields, replyTo })
    if (isShown) onSend()
    void arrival.then(conversation.markRead)
    return { arrival }
  }

  async function sendText(): Promise<void> {
    const destination = await findDestination()
    // Asked after the wait, since an earlier tap may have sent the text meanwhile.
    const content = inputText.value.trim()
    if (!content) return
    if (destination) destination.draft.value = ''
    send(destination, { type: 'text', content })
  }

  async function pickAndSend(source: 'camera' | 'album'): Promise<void> {
    const finding = findDestination()

    async function sendImage(path: string): Promise<void> {
      const isSmallEnough = await checkImageFileSize(path, CHAT_IMAGE_MAX_BYTES).then(
        () => true,
        error => void showToast(wordsOf(error)),
      )
      if (isSmallEnough) send(await finding, { type: 'image', localPreview: path })
    }

    async function sendVideo({ path, size, thumbnail }: PickedVideo): Promise<void> {
      if (size > CS_VIDEO_MAX_BYTES) showToast(t('chat.videoSizeLimit'))
      else send(await finding, { type: 'video', localVideoPath: path, localPreview: thumbnail })
    }

    try {
      if (source === 'camera') return await sendImage(await pickImageFromCamera())
      await chooseMedia({
        count: CS_IMAGE_BATCH_MAX,
        maxSeconds: VIDEO_MAX_SECONDS,
        onKept: file => (file.kind === 'video' ? sendVideo(file) : sendImage(file.path)),
      }).catch(error => rejectMediaPick(error))
    } catch (error) {
      if (!isMediaPickCancelled(error)) showToast(wordsOf(error) || t('chat.selectFailed'))
    }
  }

  /** The question and its answer come together, and show once the server has made them. */
  async function sendSmartReply(id: number): Promise<void> {
    const asked = store.value
    if (!asked) return
    onSend()
    await asked
      .inLine(async () => {
        const answer = await sendCsSmartReply(asked.id, id)
        if (answer.busy) return tellBusy(answer, t('chat.agentBusyShort'))
        asked.applyMessages([answer.userMessage, answer.agentMessage])
        asked.state.isClosed = false
      })
      .catch(error => showToast(wordsOf(error) || t('chat.sendFailed')))
    void conversation.markRead()
  }

  async function deleteUnsent(message: ChatMessageView): Promise<void> {
    const shown = store.value
    const isSure = await showDialog({
      title: t('chat.deleteUnsent'),
      confirmText: t('common.delete'),
      isHarmful: true,
    })
    if (isSure && shown && !shown.uploads.has(message.id)) dropUnsent(shown, message)
  }

  const sendTextContent = async (content: string) => send(await findDestination(), { type: 'text', content })

  return {
    inputText,
    pendingQuote,
    setPendingQuote,
    clearPendingQuote: () => void (pendingQuote.value = null),
    pickAndSend,
    sendText,
    sendTextContent,
    sendBrowseCard: async (record: ContentRecord) =>
      send(await findDestination(), { type: 'card', content: browseCardContent(record) }),
    sendSmartReply,
    sendVoice: async (path: string, seconds: number) =>
      send(await findDestination(), {
        type: 'audio',
        localPreview: path,
        content: String(Math.max(1, Math.round(seconds))),
      }),
    sendAgain: (message: ChatMessageView) => store.value && deliver(store.value, message.clientMsgId),
    deleteUnsent,
  }
}
