import { openLayer } from '@/phone/layers/open-layers'
import FullScreenVideo from './FullScreenVideo.vue'
import { usePlaybackTurn } from './use-playback-turn'
import type { VideoRequest, VideoResult } from './video-request'

/**
 * Videos over the whole screen. The view opens at once, with the poster until a source is found, and the back key
 * closes it.
 *
 *     const { playVideo } = useVideoView()
 *     await playVideo({ sources: videoSources(teacher.introVideo), poster: teacher.avatar, controls: 'bar' })
 */
export function useVideoView() {
  const turn = usePlaybackTurn()

  /** Resolves when the view has closed. */
  async function playVideo(request: VideoRequest): Promise<VideoResult> {
    const interruption = new AbortController()
    const isMyTurn = turn.take(() => interruption.abort())
    let seconds = request.startAt ?? 0
    if (!isMyTurn()) return { ending: 'interrupted', seconds }
    const ending = await openLayer<VideoResult['ending']>(FullScreenVideo, {
      request,
      interruption: interruption.signal,
      onPosition: (now: number) => (seconds = now),
    })
    if (isMyTurn()) turn.stop()
    return { ending: ending ?? 'closed', seconds }
  }

  return { playVideo, closeVideo: turn.stop }
}
