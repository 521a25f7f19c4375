import { shallowRef } from 'vue'
import type { MediaValue } from '@/base/media-ref'
import { t } from '@/locale/lookup'
import { resolveMediaDisplayUrl } from '@/media/cache/display'
import { playAudioSource, type PlaybackOptions } from '@/media/playback/playback'
import { showToast } from '@/phone/layers/feedback'
import { usePlaybackTurn } from './use-playback-turn'

/** A value of the media store, an address or a file, or a function that finds one. */
type Voice = MediaValue | (() => Promise<string>)

/**
 * The voices of a list. A failure shows "播放失败".
 *
 *     const { playingId, toggle } = useVoicePlayer<number>()
 *     <button :class="{ on: playingId === message.id }" @click="toggle(message.id, message.audio)" />
 */
export function useVoicePlayer<Id>() {
  const turn = usePlaybackTurn()
  /** Set from the tap on, while the voice is still being fetched. */
  const playingId = shallowRef<Id | null>(null)

  /** Starts this voice, or stops it when it is the one that plays. */
  async function toggle(id: Id, voice: Voice, options: Pick<PlaybackOptions, 'maxSeconds' | 'onDuration'> = {}) {
    if (playingId.value === id) return turn.stop()
    let stopSound = () => {}
    const isMyTurn = turn.take(() => {
      stopSound()
      playingId.value = null
    })
    if (!isMyTurn()) return
    playingId.value = id
    const source = await (typeof voice === 'function' ? voice() : resolveMediaDisplayUrl(voice)).catch(() => '')
    if (!isMyTurn()) return
    if (source) stopSound = playAudioSource(source, { ...options, onEnded: turn.stop, onError: fail })
    else fail()
  }

  function fail(): void {
    turn.stop()
    showToast(t('instDetail.playFail'))
  }

  return { playingId, toggle, stop: turn.stop }
}
