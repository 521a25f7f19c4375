/** What hears the microphone, by format. */
import { clamp } from '@/base/numbers'
import { sleepMs } from '@/base/timers'
import readerCode from './samples.worklet.js?raw'
import { SAMPLE_RATE, wavFile } from './wav'

/** One recording under way. */
export interface Take {
  /** Ends it and gives the whole of it. */
  finish(): Promise<{ file: Blob; extension: string; duration: number }>
  cancel(): void
}

const AAC = 'audio/mp4;codecs=mp4a.40.2'

export function canRecordAac(): boolean {
  return typeof MediaRecorder !== 'undefined' && MediaRecorder.isTypeSupported(AAC)
}

export function recordAac(microphone: MediaStream): Promise<Take> {
  return recordFile(microphone, { mimeType: AAC, audioBitsPerSecond: 48_000 })
}

async function recordFile(microphone: MediaStream, options?: MediaRecorderOptions): Promise<Take> {
  const recorder = new MediaRecorder(microphone, options)
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  await new Promise<void>((resolve, reject) => {
    recorder.onstart = () => resolve()
    recorder.onerror = reject
    recorder.start()
  })
  const startedAt = performance.now()
  return {
    finish: () =>
      new Promise(resolve => {
        const duration = performance.now() - startedAt
        recorder.onstop = () => resolve({ file: new Blob(parts, { type: 'audio/mp4' }), extension: 'm4a', duration })
        recorder.stop()
      }),
    cancel: () => recorder.state !== 'inactive' && recorder.stop(),
  }
}

/** Wireless loudspeakers take a moment. */
const LOUDSPEAKER_STARTS_MS = 1500
/** On a computer without one, Firefox lets nobody read samples while they come in. */
let lacksLoudspeaker = false

/** `onFrame` gets the samples as bytes while they come in: 16 kHz, mono, signed 16-bit little-endian. */
export async function recordSamples(
  microphone: MediaStream,
  format: 'wav' | 'pcm',
  onFrame: (bytes: ArrayBuffer) => void,
): Promise<Take> {
  if (lacksLoudspeaker) return recordThenRead(microphone, format, onFrame)
  // At the phone's own rate: older versions of Firefox connect no microphone to another one.
  const context = new AudioContext()
  const frames: Int16Array<ArrayBuffer>[] = []
  try {
    await addReader(context)
    const reader = new AudioWorkletNode(context, 'sample-reader', {
      channelCount: 1,
      channelCountMode: 'explicit',
      processorOptions: { sampleRate: SAMPLE_RATE },
    })
    // What is too high for the fewer samples would sound as a wrong, lower tone.
    const muffler = new BiquadFilterNode(context, { type: 'lowpass', frequency: SAMPLE_RATE * 0.45 })
    let onEnd = () => {}
    reader.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer> | null>) => {
      if (!data) return onEnd()
      frames.push(data)
      onFrame(data.slice().buffer)
    }
    // Only what leads to the loudspeaker is kept running. The reader itself stays silent.
    context.createMediaStreamSource(microphone).connect(muffler).connect(reader).connect(context.destination)
    lacksLoudspeaker = await Promise.race([
      context.resume().then(() => false),
      sleepMs(LOUDSPEAKER_STARTS_MS).then(() => true),
    ])
    if (lacksLoudspeaker) {
      void context.close()
      return await recordThenRead(microphone, format, onFrame)
    }
    return {
      async finish() {
        await new Promise<void>(resolve => {
          onEnd = resolve
          reader.port.postMessage('end')
        })
        void context.close()
        const file = format === 'wav' ? wavFile(frames) : new Blob(frames)
        const samples = frames.reduce((sum, frame) => sum + frame.length, 0)
        return { file, extension: format, duration: (samples / SAMPLE_RATE) * 1000 }
      },
      cancel: () => void context.close(),
    }
  } catch (error) {
    void context.close()
    throw error
  }
}

/** All samples come at the end, in one frame. */
async function recordThenRead(...[microphone, format, onFrame]: Parameters<typeof recordSamples>): Promise<Take> {
  const { finish, cancel } = await recordFile(microphone)
  return {
    async finish() {
      const { file, duration } = await finish()
      const context = new OfflineAudioContext(1, 1, SAMPLE_RATE)
      const sound = await context.decodeAudioData(await file.arrayBuffer())
      const samples = Int16Array.from(sound.getChannelData(0), sample => clamp(sample, -1, 1) * 32767)
      onFrame(samples.slice().buffer)
      return { file: format === 'wav' ? wavFile([samples]) : new Blob([samples]), extension: format, duration }
    },
    cancel,
  }
}

async function addReader(context: AudioContext): Promise<void> {
  const url = URL.createObjectURL(new Blob([readerCode], { type: 'text/javascript' }))
  await context.audioWorklet.addModule(url)
  URL.revokeObjectURL(url)
}
