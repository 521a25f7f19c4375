import type { MediaValue } from '@/base/media-ref'

export interface VideoRequest {
  /**
   * Addresses or files; when one can't be played, the next is taken. `videoSources(value)` gives those of a value of the
   * media store, and an `async function*` of your own may give a local file at once and look for more later.
   */
  sources: Iterable<string> | AsyncIterable<string>
  poster?: MediaValue | null
  /** Seconds. */
  startAt?: number
  /**
   * "none": it only plays, and a drag across the picture seeks. "bar" adds play, pause and a track; a double tap pauses.
   * "bar-with-rate" adds the speed as well, has no gestures, and a tap beside the picture closes it.
   */
  controls?: 'none' | 'bar' | 'bar-with-rate'
  atEnd?: 'stay' | 'loop' | 'close'
  /** The toast when it can't be played; "播放失败" by default. */
  failureText?: string
  /** After a failure of the player. Without any source it always closes. */
  staysOnFailure?: boolean
}

export interface VideoResult {
  /** "interrupted": its page has left, or something else began to play. */
  ending: 'closed' | 'failed' | 'interrupted'
  /** How far it had played. */
  seconds: number
}
