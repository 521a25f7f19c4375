/** What the chat hands to its full-screen pictures. */
import { reactive } from 'vue'

interface PreviewState {
  /** The preview is open, or about to be. */
  open: boolean
  /** The page takes it when it loads. */
  payload: { urls: string[]; index: number } | null
}

export const chatImagePreviewState = reactive<PreviewState>({ open: false, payload: null })

export function resetChatImagePreviewState(): void {
  Object.assign(chatImagePreviewState, { open: false, payload: null })
}
