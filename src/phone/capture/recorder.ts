/**
 * The phone's one recorder. Each event has one handler: setting it replaces the one before.
 *
 *     recorder.onStop = ({ tempFilePath, duration }) => send(tempFilePath, duration)
 *     recorder.start({ format: 'wav' })
 *
 * A new start drops a recording that is still running or ending; nothing more is heard of that one.
 */
import { writeLogLine } from '@/base/log'
import { PhoneFailure } from '../failure'
import { writeTemporaryFile } from '../storage/files'
import { closeDevice, openMicrophone } from './media-devices'
import { mediaText } from './media-texts'
import { canRecordAac, recordAac, recordSamples, type Take } from './recording/take'

export interface RecorderOptions {
  /**
   * "wav" and "pcm" are 16 kHz mono, 16 bit, and report frames. "aac" becomes a WAV file where the browser has no AAC,
   * since every phone plays that. "mp3" fails.
   */
  format?: 'wav' | 'pcm' | 'aac' | 'mp3'
  /** Milliseconds after which it stops by itself; 60,000 by default. */
  duration?: number
}

export interface Recording {
  tempFilePath: string
  /** Milliseconds. */
  duration: number
}

export interface Recorder {
  /** The microphone is heard from now on. */
  onStart: (() => void) | null
  /** Samples as bytes, some eight times a second. */
  onFrame: ((bytes: ArrayBuffer) => void) | null
  onStop: ((recording: Recording) => void) | null
  /** "MIC_PERMISSION_DENIED" after a refusal. Also when a phone call or a lost microphone ended the recording. */
  onError: ((failure: PhoneFailure) => void) | null
  /** Throws at once for a format that can't be recorded. */
  start(options?: RecorderOptions): void
  /** Calls off a recording that has not started yet: no event follows then. */
  stop(): void
  /** Throws the recording away; no event follows. */
  cancel(): void
}

interface Session {
  microphone?: MediaStream
  take?: Take
  limit?: ReturnType<typeof setTimeout>
  ending?: true
}

/** Callers take smaller values for seconds. */
const SHORTEST_MS = 300

let current: Session | null = null

export const recorder: Recorder = {
  onStart: null,
  onFrame: null,
  onStop: null,
  onError: null,

  start({ format = 'wav', duration = 60_000 } = {}) {
    if (format === 'mp3') throw new PhoneFailure('startRecord:fail format not supported')
    drop()
    const session: Session = {}
    current = session
    run(session, format, duration).catch(error => fail(session, error))
  },

  stop() {
    const session = current
    if (!session?.take) return drop()
    if (session.ending) return
    session.ending = true
    finish(session, session.take).catch(error => fail(session, error))
  },

  cancel: drop,
}

async function run(session: Session, format: 'wav' | 'pcm' | 'aac', duration: number): Promise<void> {
  const microphone = await openMicrophone()
  if (session !== current) return closeDevice(microphone)
  session.microphone = microphone
  const [track] = microphone.getAudioTracks()
  track!.onended = track!.onmute = () => fail(session, new PhoneFailure(mediaText('interrupted')))
  const take =
    format === 'aac' && canRecordAac()
      ? await recordAac(microphone)
      : await recordSamples(microphone, format === 'pcm' ? 'pcm' : 'wav', bytes => {
          if (session === current) recorder.onFrame?.(bytes)
        })
  if (session !== current) return take.cancel()
  session.take = take
  session.limit = setTimeout(() => recorder.stop(), duration)
  recorder.onStart?.()
}

async function finish(session: Session, take: Take): Promise<void> {
  const { file, extension, duration } = await take.finish()
  release(session)
  const tempFilePath = await writeTemporaryFile(file, extension)
  if (session !== current) return
  current = null
  recorder.onStop?.({ tempFilePath, duration: Math.max(SHORTEST_MS, Math.round(duration)) })
}

function fail(session: Session, error: unknown): void {
  if (session !== current) return
  drop()
  if (error instanceof PhoneFailure) return recorder.onError?.(error)
  writeLogLine('warn', 'recorder', 'failed', error)
  recorder.onError?.(new PhoneFailure(mediaText('noMicrophone')))
}

function drop(): void {
  const session = current
  current = null
  if (!session) return
  if (!session.ending) session.take?.cancel()
  release(session)
}

function release(session: Session): void {
  clearTimeout(session.limit)
  if (session.microphone) closeDevice(session.microphone)
  session.microphone = undefined
}
