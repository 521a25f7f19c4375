/** Long work in steps, between which the phone answers a finger. */
import { sleepMs } from './timers'

/** A frame. */
const STEP_MS = 16
/** Fewer items are no long work. */
const SHORT_LIST = 50
/** A piece of text that a slow phone reads in a few milliseconds. */
const PIECE_BYTES = 100_000

/** When the present step has begun. One for all, since several works may follow one another. */
let begunAt = 0

const isRestDue = () => performance.now() - begunAt >= STEP_MS

async function rest(): Promise<void> {
  await sleepMs(0)
  begunAt = performance.now()
}

/** What `work` makes of each item. */
export async function mapInSteps<T, R>(items: readonly T[], work: (item: T) => R): Promise<R[]> {
  if (items.length < SHORT_LIST) return items.map(item => work(item))
  const results: R[] = []
  for (const item of items) {
    if (isRestDue()) await rest()
    results.push(work(item))
  }
  return results
}

/**
 * The pieces of JSON of `record` with a long list at its end: an item a line, for `parseInSteps`. The items are JSON
 * already, as texts or as their bytes.
 */
export function writeInLines<T>(record: object, items: readonly T[]): (string | T)[] {
  const start = JSON.stringify({ ...record, list: [] }).slice(0, -2)
  return [start, ...items.flatMap((item, at) => [at > 0 ? ',\n' : '\n', item]), '\n]}']
}

/** Reads any JSON. What `writeInLines` has written doesn't hold up the phone. */
export async function parseInSteps(file: Blob): Promise<unknown> {
  const lines = await linesOf(file)
  const [first] = lines
  if (!first!.endsWith('"list":[') || lines.at(-1) !== ']}') return JSON.parse(lines.join('\n'))
  const items = lines.slice(1, -1).filter(Boolean)
  const list = await mapInSteps(items, line => JSON.parse(line.replace(/,$/, '')) as unknown)
  return { ...(JSON.parse(`${first}]}`) as object), list }
}

/** Piece by piece: a browser takes long to make one text of a large file. */
async function linesOf(file: Blob): Promise<string[]> {
  const reader = file.stream().getReader()
  const decoder = new TextDecoder()
  const lines = ['']
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    for (let start = 0; start < part.value.length; start += PIECE_BYTES) {
      const text = decoder.decode(part.value.subarray(start, start + PIECE_BYTES), { stream: true })
      const [end, ...next] = text.split('\n')
      lines[lines.length - 1] += end!
      lines.push(...next)
      if (file.size > PIECE_BYTES && isRestDue()) await rest()
    }
  }
  return lines
}
