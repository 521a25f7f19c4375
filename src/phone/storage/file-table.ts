/** Where the files lie, for the page and for the worker. */
import { tableNamed, type Row } from './database'

export interface StoredFile extends Row {
  data: Blob
  savedAt: number
}

/** A private window of WebKit refuses Blobs, but takes their bytes. */
interface FileAsBytes extends Row {
  bytes: ArrayBuffer
  type: string
  savedAt: number
}

const table = tableNamed<StoredFile | FileAsBytes>('tarnwell-files')

export const fileTable = {
  async get(key: string): Promise<StoredFile | undefined> {
    const row = await table.get(key)
    return row && asFile(row)
  },
  /** The files whose paths begin with `prefix`. */
  async all(prefix?: string): Promise<StoredFile[]> {
    return (await table.all(prefix)).map(asFile)
  },
  async change(files: readonly StoredFile[], removed?: readonly string[]): Promise<void> {
    try {
      await table.change(files, removed)
    } catch (error) {
      if (error instanceof DOMException && error.name === 'QuotaExceededError') throw error
      await table.change(await Promise.all(files.map(asBytes)), removed)
    }
  },
}

function asFile(row: StoredFile | FileAsBytes): StoredFile {
  return 'data' in row ? row : { key: row.key, data: new Blob([row.bytes], { type: row.type }), savedAt: row.savedAt }
}

async function asBytes({ key, data, savedAt }: StoredFile): Promise<FileAsBytes> {
  return { key, bytes: await data.arrayBuffer(), type: data.type, savedAt }
}
