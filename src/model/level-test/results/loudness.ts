/** Recordings of a spoken word are 16 kHz mono, signed 16-bit little-endian. */
export const PCM_BYTES_PER_MS = 32
export const LONGEST_RECORDING_MS = 60_000

/** A little below 1 % of the full scale. */
export const SILENCE_LEVEL = 280

/** The root mean square of the samples. */
export function pcmRmsLevel(bytes: Uint8Array): number {
  const samples = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const count = Math.floor(bytes.length / 2)
  let sum = 0
  for (let at = 0; at < count; at++) sum += samples.getInt16(at * 2, true) ** 2
  return count && Math.sqrt(sum / count)
}
