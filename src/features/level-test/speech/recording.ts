/** Records one spoken word, as bare samples: that is what the judge takes, and a browser makes no mp3. */
import { LONGEST_RECORDING_MS, pcmRmsLevel, SILENCE_LEVEL } from '@/model/level-test/results/loudness'
import { recorder } from '@/phone/capture/recorder'

const SHORTEST_RECORDING_MS = 800
/** Wireless earphones take seconds to open their microphone. */
const START_WITHIN_MS = 5000
const LONG_SILENCE_MS = 900
const FEWEST_BYTES = 1600

interface RecordingListeners {
  onLevel?: (level: number) => void
  /** For every silent frame, once it has been silent for a while. */
  onSilence?: () => void
}

let current: { stop(): void; abandon(): void } | undefined

function joinFrames(frames: readonly Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(frames.reduce((sum, frame) => sum + frame.length, 0))
  let at = 0
  for (const frame of frames) {
    bytes.set(frame, at)
    at += frame.length
  }
  return bytes
}

/** Runs until `stopSpeakingRecording`. A failure's message is a code, such as "RECORD_SILENT". */
export function recordSpeakingAnswer({ onLevel, onSilence }: RecordingListeners = {}): Promise<Uint8Array> {
  current?.abandon()
  return new Promise((resolve, reject) => {
    const frames: Uint8Array[] = []
    let startedAt: number | undefined
    let silentSince: number | undefined
    const abandon = () => fail('RECORD_TOO_SHORT')
    const watchdog = setTimeout(abandon, START_WITHIN_MS)

    function end(): void {
      clearTimeout(watchdog)
      current = undefined
      recorder.cancel()
      recorder.onStart = recorder.onFrame = recorder.onStop = recorder.onError = null
    }

    function fail(code: string): void {
      end()
      reject(new Error(code))
    }

    recorder.onStart = () => {
      startedAt = Date.now()
      clearTimeout(watchdog)
    }
    recorder.onFrame = buffer => {
      const frame = new Uint8Array(buffer)
      const level = pcmRmsLevel(frame)
      frames.push(frame)
      onLevel?.(level)
      if (level >= SILENCE_LEVEL) silentSince = undefined
      else if (Date.now() - (silentSince ??= Date.now()) >= LONG_SILENCE_MS) onSilence?.()
    }
    recorder.onStop = ({ duration }) => {
      const bytes = joinFrames(frames)
      const length = startedAt === undefined ? duration : Date.now() - startedAt
      if (length < SHORTEST_RECORDING_MS) return fail('RECORD_TOO_SHORT')
      if (bytes.length < FEWEST_BYTES) return fail('RECORD_EMPTY')
      if (pcmRmsLevel(bytes) < SILENCE_LEVEL) return fail('RECORD_SILENT')
      end()
      resolve(bytes)
    }
    recorder.onError = failure => fail(failure.errMsg || 'RECORD_ERROR')

    current = {
      abandon,
      stop: () => (startedAt === undefined ? abandon() : recorder.stop()),
    }
    recorder.start({ format: 'pcm', duration: LONGEST_RECORDING_MS })
  })
}

/** The outcome arrives through `recordSpeakingAnswer`. */
export function stopSpeakingRecording(): void {
  current?.stop()
}
