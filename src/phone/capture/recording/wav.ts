import { wavHeader } from '@/base/wav'

export const SAMPLE_RATE = 16_000

/** A WAV file of 16-bit mono samples. */
export function wavFile(frames: readonly Int16Array<ArrayBuffer>[]): Blob {
  const bytes = frames.reduce((sum, frame) => sum + frame.byteLength, 0)
  return new Blob([wavHeader(bytes, SAMPLE_RATE), ...frames], { type: 'audio/wav' })
}
