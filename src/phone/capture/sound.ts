/** Plays one sound after another, a player for each: voices, speech, clips. Nothing of it shows on the screen. */
import { EventBus } from '@/base/event-bus'
import { PhoneFailure } from '../failure'
import { fileUrl } from '../storage/file-urls'
import { returnSoundPlayer, takeSoundPlayer } from './sound-players'

interface SoundEvents {
  /** Enough has arrived to start; the duration is known. */
  canPlay: void
  play: void
  pause: void
  timeUpdate: void
  /** `stop` was called, or `release` on a sound that had begun. */
  stop: void
  /** Played to its end. */
  end: void
  /** Nothing more will be heard. The code "NEEDS_TOUCH" means: only a person's touch may start it. */
  error: PhoneFailure
}

interface SoundOptions {
  /** 1 by default; 1.5 is faster. */
  rate?: number
  /** 0 to 1. */
  volume?: number
}

export interface Sound {
  on<K extends keyof SoundEvents>(event: K, listener: (payload: SoundEvents[K]) => void): () => void
  play(): void
  pause(): void
  /** Back to the start. */
  stop(): void
  seek(seconds: number): void
  /** Ends it for good; another sound takes its player. */
  release(): void
  readonly playing: boolean
  /** Seconds; 0 until it is known. */
  readonly duration: number
  readonly currentTime: number
}

/** Takes the path of a file or a web address. It loads at once and waits for `play`. */
export function createSound(source: string, { rate = 1, volume = 1 }: SoundOptions = {}): Sound {
  const events = new EventBus<SoundEvents>()
  const audio = takeSoundPlayer()
  let isReleased = false
  /** From the first `play` until it has ended, failed or been stopped. */
  let begun = false

  function fail(errMsg: string, code?: string): void {
    begun = false
    events.emit('error', new PhoneFailure(`audio:fail ${errMsg}`, code))
  }

  function stop(): void {
    audio.pause()
    if (audio.readyState > 0) audio.currentTime = 0
    if (!begun) return
    begun = false
    events.emit('stop')
  }

  audio.oncanplay = () => {
    audio.oncanplay = null
    events.emit('canPlay')
  }
  audio.onplay = () => events.emit('play')
  audio.onpause = () => begun && !audio.ended && events.emit('pause')
  audio.ontimeupdate = () => events.emit('timeUpdate')
  audio.onended = () => {
    begun = false
    events.emit('end')
  }
  audio.onerror = () => fail(audio.error?.message || 'not a sound for this phone')
  audio.preload = 'auto'
  audio.defaultPlaybackRate = rate
  audio.volume = volume
  audio.src = fileUrl(source)

  return {
    on: (event, listener) => events.on(event, listener),
    play() {
      begun = true
      audio.play().catch(({ name, message }: DOMException) => {
        // A pause or stop in between is no failure, and what the player has told itself is not told again.
        if (!begun || name === 'AbortError') return
        if (name === 'NotAllowedError') fail('must be started by a touch', 'NEEDS_TOUCH')
        else fail(message)
      })
    },
    pause: () => audio.pause(),
    stop,
    seek: seconds => void (audio.currentTime = seconds),
    release() {
      if (isReleased) return
      stop()
      isReleased = true
      audio.oncanplay = audio.onplay = audio.onpause = audio.ontimeupdate = audio.onended = audio.onerror = null
      audio.removeAttribute('src')
      audio.load()
      returnSoundPlayer(audio)
    },
    get playing() {
      return begun && !audio.paused
    },
    get duration() {
      return Number.isFinite(audio.duration) ? audio.duration : 0
    },
    get currentTime() {
      return audio.currentTime
    },
  }
}
