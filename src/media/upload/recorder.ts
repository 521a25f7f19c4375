/** The app's one voice recorder. A new recording ends the one before. */
import { withTimeout } from '@/base/timers'
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { recorder, type RecorderOptions } from '@/phone/capture/recorder'
import type { PhoneFailure } from '@/phone/failure'
import { fileSize } from '@/phone/storage/files'
import { rememberMicPermission } from './mic-permission'

export const RECORD_MAX_MS = 60_000
const START_WAIT_MS = 700
const STOP_WAIT_MS = 4_500
const NOTHING_RECORDED = 'NOTHING_RECORDED'

interface VoiceRecording {
  tempFilePath: string
  durationMs: number
  /** Whole seconds, at least 1. */
  durationSec: number
  startedAt: number
}

interface Take {
  /** Settles as soon as the microphone is heard, or can't be. */
  readonly heard: Promise<unknown>
  /** Settles also when the recording ends by itself: at its longest, or by a phone call. */
  readonly finished: Promise<VoiceRecording>
  readonly callOff: () => void
}

let take: Take | null = null

/**
 * At most a minute. Resolves when the microphone is heard, which takes a busy phone a while: what is said before is not
 * recorded, so no second may be counted for it. What goes wrong is told by `stopRecording`.
 */
export function startRecording(
  durationMs = RECORD_MAX_MS,
  format: RecorderOptions['format'] = 'aac',
): Promise<unknown> {
  cancelRecording()
  take = record({ format, duration: Math.min(durationMs, RECORD_MAX_MS) })
  return take.heard
}

function record(options: RecorderOptions): Take {
  let startedAt = Date.now()
  let callOff = () => {}
  let begin = () => {}
  const begun = new Promise<void>(resolve => (begin = resolve))
  const finished = new Promise<VoiceRecording>((resolve, reject) => {
    recorder.onFrame = null
    recorder.onStart = () => {
      startedAt = Date.now()
      begin()
    }
    recorder.onStop = ({ tempFilePath, duration: durationMs }) =>
      resolve({ tempFilePath, durationMs, durationSec: Math.max(1, Math.round(durationMs / 1000)), startedAt })
    recorder.onError = failure => reject(new Error(wordsOf(failure)))
    callOff = () => reject(nothingRecorded(['录音已结束', 'The recording has ended']))
  })
  const heard = Promise.race([begun, finished])
  heard.catch(() => {})
  recorder.start(options)
  return { heard, finished, callOff }
}

function wordsOf({ errMsg }: PhoneFailure): string {
  if (errMsg === 'MIC_PERMISSION_DENIED') {
    rememberMicPermission(false)
    return localText([
      '未获得麦克风权限，请在系统设置中允许本应用使用麦克风',
      'The microphone is not allowed. Allow it for this app in the phone settings',
    ])
  }
  return /^\w+:fail/.test(errMsg) ? recordingFailed() : errMsg
}

function recordingFailed(): string {
  return localText(['录音失败，请重试', 'Recording failed. Please try again'])
}

/** A recording shorter than `minMs` is refused. */
export async function stopRecording(minMs = 500): Promise<VoiceRecording> {
  const current = take
  if (!current) throw nothingRecorded(['未在录音', 'Nothing is being recorded'])
  try {
    // The microphone may still be opening.
    await withTimeout(current.heard, START_WAIT_MS, () => nothingRecorded(['说话时间太短', 'That was too short']))
    recorder.stop()
    const recording = await withTimeout(
      current.finished,
      STOP_WAIT_MS,
      () => new Error(localText(['停止录音超时，请重试', 'The recording did not end. Please try again'])),
    )
    if (recording.durationMs < minMs) throw new Error(recordingFailed())
    return recording
  } finally {
    if (take === current) cancelRecording()
  }
}

/** For recordings of any length. */
export async function stopRecordingAndVerifyFile(): Promise<VoiceRecording & { fileSize: number }> {
  const recording = await stopRecording(0)
  const size = await fileSize(recording.tempFilePath)
  if (size > 0) return { ...recording, fileSize: size }
  throw new Error(localText(['录音未保存成功，请检查麦克风权限', 'The recording could not be kept. Please try again']))
}

/** Throws away what has been recorded. */
export function cancelRecording(): void {
  if (!take) return
  take.callOff()
  take = null
  recorder.cancel()
}

/** True for the end of a hold that was too short to hold a word: nothing needs to be said about it. */
export function isNothingRecorded(error: unknown): boolean {
  return (error as { code?: unknown } | null)?.code === NOTHING_RECORDED
}

function nothingRecorded(words: MessagePair): Error {
  return Object.assign(new Error(localText(words)), { code: NOTHING_RECORDED })
}
