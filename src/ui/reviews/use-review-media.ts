import { reactive } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { previewPictures } from '@/media/playback/preview-pictures'
import { videoSources } from '@/media/playback/video-sources'
import { useVideoView } from '../media/use-video-view'
import { useVoicePlayer } from '../media/use-voice-player'
import type { VideoRequest } from '../media/video-request'

interface ReviewMedia {
  id: number | string
  videos: readonly MediaValue[]
  images: readonly MediaValue[]
  audioUrl: MediaValue
  audioDurationSec: number
}

function publicVideoOptions(): Omit<VideoRequest, 'sources'> {
  return { failureText: t('instDetail.videoNotPlayable'), staysOnFailure: true }
}

/** Plays and shows what reviews bring along: `<ReviewMediaGrid v-bind="mediaGridOf(review)" />`. */
export function useReviewMedia(videoOptions = publicVideoOptions) {
  const voice = useVoicePlayer<ReviewMedia['id']>()
  const { playVideo } = useVideoView()
  /** Older reviews don't say how long their voice is; it is known once it has been played. */
  const measuredSeconds = reactive(new Map<ReviewMedia['id'], number>())

  function mediaGridOf({ id, videos, images, audioUrl, audioDurationSec }: ReviewMedia) {
    return {
      videos,
      images,
      audioUrl,
      audioPlaying: voice.playingId.value === id,
      audioSeconds: audioDurationSec || measuredSeconds.get(id),
      onVideoTap: (index: number) => void playVideo({ sources: videoSources(videos[index]!), ...videoOptions() }),
      onImageTap: (index: number) => previewPictures(images, index),
      onAudioTap: () => voice.toggle(id, audioUrl, { onDuration: seconds => measuredSeconds.set(id, seconds) }),
    }
  }

  return { mediaGridOf, stopVoice: voice.stop, playingId: voice.playingId }
}
