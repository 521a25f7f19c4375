/** What the chat hands to its full-screen pictures. */
import { reactive } from 'vue'
import type { MediaValue } from '@/base/media-ref'

export interface ChatPicture {
  /** What this phone can show at once; "" when it has nothing. */
  readonly source: string
  /** The picture in its full size. */
  readonly full: MediaValue
}

interface PreviewState {
  /** The preview is open, or about to be. */
  open: boolean
  /** The page takes it when it loads. */
  payload: { pictures: readonly ChatPicture[]; index: number } | null
}

export const chatImagePreviewState = reactive<PreviewState>({ open: false, payload: null })

export function resetChatImagePreviewState(): void {
  Object.assign(chatImagePreviewState, { open: false, payload: null })
}
