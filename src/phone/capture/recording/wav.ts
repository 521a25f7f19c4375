export const SAMPLE_RATE = 16_000

/** A WAV file of 16-bit mono samples. */
export function wavFile(frames: readonly Int16Array<ArrayBuffer>[]): Blob {
  const bytes = frames.reduce((sum, frame) => sum + frame.byteLength, 0)
  return new Blob([wavHeader(bytes), ...frames], { type: 'audio/wav' })
}

function wavHeader(bytes: number): ArrayBuffer {
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, value: string) => [...value].forEach((c, i) => header.setUint8(at + i, c.charCodeAt(0)))
  text(0, 'RIFF')
  header.setUint32(4, 36 + bytes, true)
  text(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, SAMPLE_RATE, true)
  header.setUint32(28, SAMPLE_RATE * 2, true)
  header.setUint16(32, 2, true)
  header.setUint16(34, 16, true)
  text(36, 'data')
  header.setUint32(40, bytes, true)
  return header.buffer
}
