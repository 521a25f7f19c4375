/** Drives the video element of the full-screen view through its sources. */
import { onBeforeUnmount, onMounted, reactive, type ShallowRef } from 'vue'
import { clamp } from '@/base/numbers'
import { fileUrl } from '@/phone/storage/files'
import type { VideoRequest } from './video-request'

/** A position this close to the start is not worth a seek. */
const START_SECONDS = 0.05

export function useVideoPlayback(
  video: Readonly<ShallowRef<HTMLVideoElement | null>>,
  request: VideoRequest,
  onFailure: (hadSource: boolean) => void,
) {
  const state = reactive({
    source: '',
    phase: 'loading' as 'loading' | 'playing' | 'paused' | 'buffering' | 'failed',
    loadedPercent: 0,
    seconds: request.startAt ?? 0,
    duration: 0,
  })
  const sources = (async function* () {
    // The same address again would not make the element load, or fail, a second time.
    for await (const source of request.sources) if (source && fileUrl(source) !== state.source) yield fileUrl(source)
  })()
  let isClosed = false

  async function takeNextSource(): Promise<void> {
    state.phase = 'loading'
    const { value } = await sources.next().catch(() => ({ value: undefined }))
    if (isClosed) return
    if (value) Object.assign(state, { source: value, loadedPercent: 5 })
    else {
      state.phase = 'failed'
      onFailure(state.source !== '')
    }
  }

  function play(): void {
    // Some phones start a video with sound only from a touch; the play button then shows.
    video.value?.play().catch(({ name }: DOMException) => name === 'NotAllowedError' && (state.phase = 'paused'))
  }

  function seek(seconds: number): void {
    if (video.value && state.duration > 0) video.value.currentTime = state.seconds = clamp(seconds, 0, state.duration)
  }

  function noteDuration(): void {
    const duration = video.value?.duration ?? 0
    state.duration = Number.isFinite(duration) ? duration : 0
  }

  const listeners = {
    durationchange: noteDuration,
    loadedmetadata() {
      noteDuration()
      state.loadedPercent = Math.max(state.loadedPercent, 30)
      if (state.seconds > START_SECONDS) seek(state.seconds)
      play()
    },
    progress() {
      const buffered = video.value?.buffered
      if (!buffered?.length || !state.duration) return
      state.loadedPercent = clamp(Math.round((100 * buffered.end(buffered.length - 1)) / state.duration), 0, 100)
    },
    timeupdate: () => video.value?.readyState && (state.seconds = video.value.currentTime),
    playing: () => (state.phase = 'playing'),
    pause: () => video.value?.error || (state.phase = 'paused'),
    waiting: () => state.phase !== 'loading' && (state.phase = 'buffering'),
    error: takeNextSource,
  }

  // Still within the touch that has opened the view: from then on Safari lets this element start by itself.
  onMounted(() => video.value?.load())
  // The element stays on screen while the view fades out.
  onBeforeUnmount(() => {
    isClosed = true
    video.value?.pause()
  })
  void takeNextSource()

  return { state, listeners, seek, toggle: () => (video.value?.paused ? play() : video.value?.pause()) }
}
