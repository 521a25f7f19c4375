import { reactive } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { localText } from '@/locale/lookup'
import { previewPictures } from '@/media/playback/preview-pictures'
import { videoSources } from '@/media/playback/video-sources'
import type { ReviewRecord } from '@/model/reviews/reviews'
import { useVideoView } from '../media/use-video-view'
import { useVoicePlayer } from '../media/use-voice-player'

type ReviewMedia = Pick<ReviewRecord, 'id' | 'videos' | 'images' | 'audioUrl' | 'audioDurationSec'>

/** Plays and shows what reviews bring along: `<ReviewMediaGrid v-bind="mediaGridOf(review)" />`. */
export function useReviewMedia() {
  const voice = useVoicePlayer<ReviewRecord['id']>()
  const { playVideo } = useVideoView()
  /** Older reviews don't say how long their voice is; it is known once it has been played. */
  const measuredSeconds = reactive(new Map<ReviewRecord['id'], number>())

  function previewReviewVideo(video: MediaValue): void {
    const failureText = localText(['无法播放视频', 'This video cannot be played'])
    void playVideo({ sources: videoSources(video), failureText, staysOnFailure: true })
  }

  function mediaGridOf({ id, videos, images, audioUrl, audioDurationSec }: ReviewMedia) {
    return {
      videos,
      images,
      audioUrl,
      audioPlaying: voice.playingId.value === id,
      audioSeconds: audioDurationSec || measuredSeconds.get(id),
      onVideoTap: (index: number) => previewReviewVideo(videos[index]!),
      onImageTap: (index: number) => previewPictures(images, index),
      onAudioTap: () => voice.toggle(id, audioUrl, { onDuration: seconds => measuredSeconds.set(id, seconds) }),
    }
  }

  return { mediaGridOf, stopVoice: voice.stop, playingId: voice.playingId }
}
