/** What hears the microphone, by format. */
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

export async function recordAac(microphone: MediaStream): Promise<Take> {
  const recorder = new MediaRecorder(microphone, { mimeType: AAC, audioBitsPerSecond: 48_000 })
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

/** `onFrame` gets the samples as bytes while they come in: 16 kHz, mono, signed 16-bit little-endian. */
export async function recordSamples(
  microphone: MediaStream,
  format: 'wav' | 'pcm',
  onFrame: (bytes: ArrayBuffer) => void,
): Promise<Take> {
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
    await context.resume()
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

async function addReader(context: AudioContext): Promise<void> {
  const url = URL.createObjectURL(new Blob([readerCode], { type: 'text/javascript' }))
  await context.audioWorklet.addModule(url)
  URL.revokeObjectURL(url)
}
