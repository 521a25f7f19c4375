/**
 * The phone's key-value store: synchronous for the app, kept in memory and written behind. Values are structured, and
 * what is read or written is always a copy. All windows of the app share it.
 */
import { writeLogLine } from '@/base/log'
import { mapInSteps, parseInSteps, writeInLines } from '@/base/steps'
import { sleepMs } from '@/base/timers'
import { settleLateWrites, writeLate } from '../worker/late-writes'
import { copyValue } from './copy-value'
import { fileOf, LARGE, pack, unpack, valueTable, type StorageChange, type StoredValue } from './value-table'

const memory = new Map<string, unknown>()
/** Values of `memory` that nobody has asked for yet. */
const packed = new Map<string, Blob>()
/** How often each value was changed, by this window or another one. */
const changeCounts = new Map<string, number>()
/** False where the browser keeps nothing; the app lives from memory then. */
let lasting = false
/** Keys whose change the table has not got yet. */
let changed = new Set<string>()
/** Keys whose change it has not confirmed yet. */
const underWay = new Set<ReadonlySet<string>>()
let closing = false
/** Keys whose change the worker has got as well, since the page was closing. */
let late = new Set<string>()
/** Keys whose change the table has refused. They are tried once more when it takes another one. */
let refused = new Set<string>()
/** The table could not be opened. */
let isUnavailable = false
let tellOfFailure = () => {}

/** What one window writes, the others take over. */
let otherWindows: BroadcastChannel | undefined
let endsRun: (key: string, value: unknown) => boolean = () => false

/** Tells of which value from another window this one must start anew, rather than go on with half of it. */
export function startAnewAfter(test: typeof endsRun): void {
  endsRun = test
}

/** `listener` hears of each write that has failed behind the scenes. */
export function onStorageFailure(listener: () => void): void {
  tellOfFailure = listener
}

/** For files that the phone doesn't take. */
export const noteStorageFailure = (): void => tellOfFailure()

/** Runs at the start, before anything reads the storage. */
export async function openStorage(): Promise<void> {
  try {
    otherWindows = new BroadcastChannel('tarnwell-storage')
    otherWindows.onmessage = ({ data }: MessageEvent<StorageChange>) => takeOver(data)
    // Asked before the mark of late writes is looked up, for which the browser makes the page wait.
    const stored = valueTable.all()
    stored.catch(() => {})
    const isOutdated = await settleLateWrites()
    for (const row of await (isOutdated ? valueTable.all() : stored)) remember(row)
    lasting = true
  } catch (error) {
    isUnavailable = true
    writeLogLine('warn', 'storage', 'values last for this run only', error)
  }
  addEventListener('pagehide', () => {
    closing = true
    for (const keys of [...underWay, changed]) finishLate(keys)
  })
  addEventListener('pageshow', () => void comeBack())
}

function remember(row: StoredValue): void {
  if ('packed' in row) packed.set(row.key, row.packed)
  else packed.delete(row.key)
  memory.set(row.key, 'packed' in row ? undefined : row.value)
}

/** What this window is writing itself comes later, and stays. */
function takeOver({ rows, removed }: StorageChange): void {
  const valueOf = (row: StoredValue) => ('packed' in row ? undefined : row.value)
  if (rows.some(row => endsRun(row.key, valueOf(row))) || removed.some(key => endsRun(key, undefined))) {
    otherWindows?.close()
    otherWindows = undefined
    return location.reload()
  }
  const isOwn = (key: string) => [...underWay, changed].some(keys => keys.has(key))
  for (const row of rows) {
    if (isOwn(row.key)) continue
    countChange(row.key)
    remember(row)
  }
  for (const key of removed) {
    if (isOwn(key)) continue
    countChange(key)
    memory.delete(key)
    packed.delete(key)
  }
}

/** The browser had kept the page. What has changed since must outlast what the worker still writes. */
async function comeBack(): Promise<void> {
  closing = false
  if (late.size === 0) return
  const keys = late
  late = new Set()
  underWay.add(keys)
  await settleLateWrites().catch(() => {})
  await save(keys)
}

export const storage = {
  /** Reads a large value ahead, so that `get` needn't hold up the app for it. */
  async open(key: string): Promise<void> {
    const file = packed.get(key)
    const value = await file
      ?.text()
      .then(JSON.parse)
      .catch(() => undefined)
    if (value === undefined || packed.get(key) !== file) return
    memory.set(key, value)
    packed.delete(key)
  },
  /** As `get`, but taps are answered while a long list is read that `setList` has written. */
  async read(key: string): Promise<unknown> {
    const file = packed.get(key)
    const value = file && (await parseInSteps(file).catch(() => undefined))
    return value !== undefined && packed.get(key) === file ? value : storage.get(key)
  },
  /** As `set` for a record that has this list, but taps are answered while it is written. */
  async setList(key: string, record: object, list: readonly object[]): Promise<void> {
    const changes = storage.countChanges(key)
    const encoder = new TextEncoder()
    const items = await mapInSteps(list, item => encoder.encode(JSON.stringify(item)))
    const file = fileOf(...writeInLines(record, items))
    // What was set meanwhile is newer.
    if (storage.countChanges(key) !== changes) return
    if (file.size <= LARGE) return void storage.set(key, { ...record, list })
    memory.set(key, undefined)
    packed.set(key, file)
    countChange(key)
    keep(key)
  },
  get<T = unknown>(key: string): T | undefined {
    if (packed.has(key)) openPacked(key)
    return copyValue(memory.get(key)) as T | undefined
  },
  /** False when the value can't be stored at all. One that may not outlast this run is told of by `onStorageFailure`. */
  set(key: string, value: unknown): boolean {
    try {
      memory.set(key, copyValue(value))
    } catch {
      return false
    }
    packed.delete(key)
    countChange(key)
    keep(key)
    return true
  },
  remove(key: string): void {
    countChange(key)
    packed.delete(key)
    if (memory.delete(key)) keep(key)
  },
  /** Since the app started, those of its other windows included. */
  countChanges: (key: string): number => changeCounts.get(key) ?? 0,
  keys(): string[] {
    return [...memory.keys()]
  },
}

function countChange(key: string): void {
  changeCounts.set(key, storage.countChanges(key) + 1)
}

function openPacked(key: string): void {
  try {
    memory.set(key, unpack(packed.get(key)!))
  } catch (error) {
    writeLogLine('warn', 'storage', `"${key}" can't be read any more`, error)
  }
  packed.delete(key)
}

/** What changes in one go is written in one go. */
function keep(key: string): void {
  if (changed.size === 0) queueMicrotask(flush)
  changed.add(key)
}

function flush(): void {
  const keys = changed
  changed = new Set()
  void save(keys).then(noteOutcome)
  if (closing) finishLate(keys)
}

function noteOutcome(failedKeys: readonly string[]): void {
  for (const key of failedKeys) refused.add(key)
  if (failedKeys.length > 0) tellOfFailure()
  else if (refused.size > 0) {
    void save(refused)
    refused = new Set()
  }
}

/** Gives the keys that could not be written. */
async function save(keys: ReadonlySet<string>, mayPack = true): Promise<string[]> {
  if (!lasting) return isUnavailable ? [...keys] : []
  underWay.add(keys)
  if (!mayPack) for (const key of keys) if (packed.has(key)) openPacked(key)
  try {
    const change = mayPack ? await packLarge(changeOf(keys)) : changeOf(keys)
    otherWindows?.postMessage(change)
    await valueTable.change(change.rows, change.removed)
    return []
  } catch (error) {
    // One value that is too large for the phone must not take the others with it.
    if (keys.size > 1) return (await Promise.all([...keys].map(key => save(new Set([key]))))).flat()
    // Some browsers keep no files in a private window.
    if (mayPack) return await save(keys, false)
    writeLogLine('warn', 'storage', `"${[...keys].join()}" lasts for this run only`, error)
    return [...keys]
  } finally {
    underWay.delete(keys)
  }
}

/**
 * A large value costs the page several times as much to write as its text. Even making the text holds it up, so taps are
 * answered between two of them. What has changed again meanwhile is left to the write that follows.
 */
async function packLarge({ rows, removed }: StorageChange): Promise<StorageChange> {
  const changes = new Map(rows.map(({ key }) => [key, storage.countChanges(key)]))
  const written: StoredValue[] = []
  for (const row of rows) {
    const packed = pack(row)
    written.push(packed ?? row)
    if (packed && row !== rows.at(-1)) await sleepMs(0)
  }
  return {
    rows: written.filter(({ key }) => storage.countChanges(key) === changes.get(key)),
    removed: removed.filter(key => !memory.has(key)),
  }
}

function finishLate(keys: ReadonlySet<string>): void {
  if (!lasting || keys.size === 0) return
  for (const key of keys) late.add(key)
  writeLate(changeOf(keys))
}

function rowOf(key: string): StoredValue {
  const file = packed.get(key)
  return file ? { key, packed: file } : { key, value: memory.get(key) }
}

function changeOf(keys: ReadonlySet<string>): StorageChange {
  const all = [...keys]
  return {
    rows: all.filter(key => memory.has(key)).map(rowOf),
    removed: all.filter(key => !memory.has(key)),
  }
}
