import SparkMD5 from 'spark-md5'

const EDGE_BYTES = 524_288

/**
 * Names a file by its size and its two ends, so that a long video is told apart as quickly as a short one:
 * "v1:<md5>:<size>". Both the phone and the server name a file like this.
 */
export async function fingerprintOf(
  size: number,
  read: (from: number, to: number) => Promise<ArrayBuffer>,
): Promise<string> {
  const edge = Math.min(EDGE_BYTES, size)
  const digest = new SparkMD5.ArrayBuffer()
    .append(await read(0, edge))
    .append(await read(size - edge, size))
    .append(new TextEncoder().encode(String(size)).buffer)
    .end()
  return `v1:${digest}:${size}`
}
