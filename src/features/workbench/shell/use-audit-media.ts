import { watch } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { previewPictures } from '@/media/playback/preview-pictures'
import { videoSources } from '@/media/playback/video-sources'
import { coverBackKey, usePageTimers } from '@/phone/pages'
import { useVideoView } from '@/ui/media/use-video-view'
import { useVoicePlayer } from '@/ui/media/use-voice-player'

export interface ReviewFiles {
  images: readonly MediaValue[]
  videos: readonly MediaValue[]
  audioUrl: MediaValue
  audioDurationSec: number
}

/** The voices, videos and pictures of all panels. */
export function useAuditMedia() {
  const { playingId, toggle, stop } = useVoicePlayer<string>()
  const video = useVideoView()
  const { later } = usePageTimers()
  let stopWatchdog = () => {}

  /** A voice that stalls would otherwise be marked as playing for ever. */
  function stopAfter(seconds: number): void {
    stopWatchdog()
    if (Number.isFinite(seconds)) stopWatchdog = later(stop, Math.max(6000, (seconds || 3) * 1000 + 2500))
  }

  watch(
    playingId,
    (id, _, onCleanup) => {
      // Also over a sheet, the back key first ends the voice.
      if (id !== null) onCleanup(coverBackKey(stop))
      else stopWatchdog()
    },
    { flush: 'sync' },
  )

  function toggleVoice(id: string, voice: MediaValue, seconds = 0): void {
    void toggle(id, voice, { onDuration: stopAfter })
    if (playingId.value === id) stopAfter(seconds)
  }

  function playVideo(clip: MediaValue): void {
    void video.playVideo({ sources: videoSources(clip), controls: 'bar-with-rate', failureText: '视频播放失败' })
  }

  /** For `<ReviewMediaGrid v-bind>`. `change` is given what a tap on a "×" leaves. */
  function mediaGridOf(id: string, files: ReviewFiles, change: (left: Partial<ReviewFiles>) => void) {
    const { images, videos, audioUrl, audioDurationSec } = files
    const without = (list: readonly MediaValue[], index: number) => list.filter((_, at) => at !== index)
    return {
      images,
      videos,
      audioUrl,
      audioSeconds: audioDurationSec,
      audioPlaying: playingId.value === id,
      onImageTap: (index: number): unknown => previewPictures(images, index),
      onVideoTap: (index: number) => playVideo(videos[index]!),
      onAudioTap: () => toggleVoice(id, audioUrl, audioDurationSec),
      onRemoveImage: (index: number) => change({ images: without(images, index) }),
      onRemoveVideo: (index: number) => change({ videos: without(videos, index) }),
      onRemoveAudio() {
        if (playingId.value === id) stop()
        change({ audioUrl: '', audioDurationSec: 0 })
      },
    }
  }

  /** True when a voice was playing. */
  function stopMedia(): boolean {
    const wasPlaying = playingId.value !== null
    stop()
    video.closeVideo()
    return wasPlaying
  }

  return { playingId, toggleVoice, playVideo, mediaGridOf, stopMedia }
}
