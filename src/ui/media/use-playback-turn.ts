/** One voice or video plays at a time in the whole app, and only while its page is in front. */
import { inject, onScopeDispose, provide, watch, type InjectionKey, type Ref } from 'vue'
import { usePage } from '@/phone/pages'

const IS_SHOWN: InjectionKey<Readonly<Ref<boolean>>> = Symbol('playback is shown')

let playing: { stop: () => void } | null = null

/** For a part of a page that comes and goes, as a school over the home list: what plays in it ends when it leaves. */
export function playOnlyWhile(isShown: Readonly<Ref<boolean>>): void {
  provide(IS_SHOWN, isShown)
}

/** The ground of `useVoicePlayer` and `useVideoView`, and of any other player. */
export function usePlaybackTurn() {
  const { look } = usePage()
  const isShown = inject(IS_SHOWN, null)
  const mayPlay = () => look.front && (isShown?.value ?? true)
  let mine: typeof playing = null

  function stop(): void {
    if (mine === playing) stopPlayback()
  }

  /** Stops whatever plays. Gives whether the turn still lasts, to be asked after every wait; `onStop` runs once. */
  function take(onStop: () => void): () => boolean {
    stopPlayback()
    const turn = (playing = mine = { stop: onStop })
    if (!mayPlay()) stop()
    return () => playing === turn
  }

  watch(mayPlay, may => may || stop())
  onScopeDispose(stop)

  return { take, stop }
}

/** Silence, for instance before a recording. */
export function stopPlayback(): void {
  const turn = playing
  playing = null
  turn?.stop()
}
