/** What a tap on a picture, a voice or a video does. The sender's own copy comes before the server's. */
import { isPhoneFile, parseMediaRefOrKey } from '@/base/media-ref'
import { findDisplaySource, resolveMediaDisplayUrl } from '@/media/cache/display'
import {
  chatImagePreviewState,
  resetChatImagePreviewState,
  type ChatPicture,
} from '@/media/playback/chat-image-preview'
import { videoSources } from '@/media/playback/video-sources'
import type { ChatMessageView } from '@/model/chat/chat-messages'
import { pushPage } from '@/phone/pages'
import { fileExists } from '@/phone/storage/files'
import { useVideoView } from '@/ui/media/use-video-view'
import { useVoicePlayer } from '@/ui/media/use-voice-player'

const isThere = async (path: string) => isPhoneFile(path) && (await fileExists(path))

/** "" when it can't be had. */
export async function resolveChatMediaSrc({ localPreview, imageUrl }: ChatMessageView): Promise<string> {
  if (await isThere(localPreview)) return localPreview
  return resolveMediaDisplayUrl(imageUrl, { deferDiskCache: true }).catch(() => '')
}

/** The bubble's own picture opens at once, also without network. */
async function findPicture({ localPreview, imageUrl }: ChatMessageView): Promise<ChatPicture> {
  if (await isThere(localPreview)) return { source: localPreview, full: localPreview }
  const ref = parseMediaRefOrKey(imageUrl)
  return { source: ref ? findDisplaySource(ref, 'gallery').source : '', full: imageUrl }
}

async function* chatVideoSources({ localVideoPath, imageUrl }: ChatMessageView) {
  if (await isThere(localVideoPath)) yield localVideoPath
  if (imageUrl) yield* videoSources(imageUrl)
}

export type ChatPlayback = ReturnType<typeof useChatPlayback>

export function useChatPlayback() {
  const voices = useVoicePlayer<ChatMessageView['id']>()
  const { playVideo } = useVideoView()

  async function previewChatImage(tapped: ChatMessageView, all: readonly ChatMessageView[]): Promise<void> {
    if (chatImagePreviewState.open) return
    chatImagePreviewState.open = true
    const images = all.filter(({ type }) => type === 'image')
    let isOpened = false
    try {
      const pictures = await Promise.all(images.map(findPicture))
      chatImagePreviewState.payload = { pictures, index: images.indexOf(tapped) }
      isOpened = (await pushPage('/subPkg/chat-image-preview/chat-image-preview')) !== null
    } finally {
      if (!isOpened) resetChatImagePreviewState()
    }
  }

  return {
    playingAudioId: voices.playingId,
    toggleChatAudio: (message: ChatMessageView) => voices.toggle(message.id, () => resolveChatMediaSrc(message)),
    openChatVideo: (message: ChatMessageView) =>
      playVideo({
        sources: chatVideoSources(message),
        poster: message.videoThumb || message.localPreview,
        controls: 'bar-with-rate',
      }),
    previewChatImage,
  }
}
