import type { ChatMessageView } from '@/model/chat/chat-messages'
import type { UploadProgress } from '@/records/chat/conversation-store'

/** What every bubble is given. */
export interface BubbleProps {
  message: ChatMessageView
  isPlaying: boolean
  upload?: UploadProgress
}
