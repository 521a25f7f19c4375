/** Plays one voice or clip, wherever it lies. */
import { isWebUrl } from '@/base/media-ref'
import { localText } from '@/locale/lookup'
import { createSound } from '@/phone/capture/sound'
import { fileUrl } from '@/phone/storage/files'
import { toAbsoluteMediaUrl } from '../signing/media-urls'

export interface PlaybackOptions {
  /** A longer one counts as ended here. */
  maxSeconds?: number
  /** Its length has become known. */
  onDuration?: (seconds: number) => void
  /** Played to its end. */
  onEnded?: () => void
  onError?: (error: Error) => void
}

/** The address that a player takes; "" for nothing. */
function toPlayableAudioSrc(source: string): string {
  const path = source.trim()
  return isWebUrl(path) ? toAbsoluteMediaUrl(path) : fileUrl(path)
}

/** Starts at once. The function that it gives ends it; neither event follows then. */
export function playAudioSource(source: string, options: PlaybackOptions = {}): () => void {
  const { maxSeconds = Infinity, onDuration, onEnded, onError } = options
  const sound = createSound(toPlayableAudioSrc(source))
  function end(): void {
    sound.release()
    onEnded?.()
  }
  sound.on('canPlay', () => onDuration?.(sound.duration))
  sound.on('timeUpdate', () => sound.playing && sound.currentTime >= maxSeconds && end())
  sound.on('end', end)
  sound.on('error', () => {
    sound.release()
    onError?.(new Error(localText(['无法播放音频', 'This cannot be played'])))
  })
  sound.play()
  return sound.release
}
