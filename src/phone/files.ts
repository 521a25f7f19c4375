/**
 * The phone's files. "_doc/…" is the app's own folder, whose files stay until they are deleted; those in
 * "_doc/app_temp/" are cleared at a start after a day. "_www/…" is what the app ships, read-only. Folders come with
 * their files. A path can be shown as it is, `<img src="_doc/a.jpg">`; what is no element takes `fileUrl(path)`.
 *
 * What can fail rejects with a `PhoneFailure`.
 */
import { openTable, type Row, type Table } from './database'
import { PhoneFailure } from './failure'
import { addressOf, extensionOf, localPathOf, typeOfFile } from './file-paths'
import { startWorker } from './worker/connection'

interface StoredFile extends Row {
  data: Blob
  savedAt: number
}

export interface FileEntry {
  path: string
  size: number
}

const TEMPORARY = '_doc/app_temp/'
const SAVED = '_doc/saved/'

/** Gives the path of the new file. */
export function writeTemporaryFile(data: Blob, extension: string): Promise<string> {
  return writeFile(newPath(TEMPORARY, extension), data)
}

/** Creates or replaces the file, and gives its path. */
export async function writeFile(path: string, data: Blob): Promise<string> {
  const key = writablePath('writeFile', path)
  await change('writeFile', [fileOf(key, data)])
  return key
}

/** The `type` of the blob is the one that it was written with, else follows the extension. */
export async function readFile(path: string): Promise<Blob> {
  const data = await find(path)
  if (!data) throw new PhoneFailure(`readFile:fail no such file "${path}"`)
  return data
}

/** Plain Base64, without the head of a data URL. */
export async function readFileBase64(path: string): Promise<string> {
  const data = await readFile(path)
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^.*?,/s, ''))
    reader.onerror = () => reject(new PhoneFailure(`readFile:fail ${reader.error?.message}`))
    reader.readAsDataURL(data)
  })
}

/** Fewer bytes than asked for when the file ends before. */
export async function readFileRange(path: string, offset: number, length: number): Promise<ArrayBuffer> {
  return (await readFile(path)).slice(offset, offset + length).arrayBuffer()
}

/** 0 when there is no such file. */
export async function fileSize(path: string): Promise<number> {
  return (await find(path).catch(() => undefined))?.size ?? 0
}

export async function fileExists(path: string): Promise<boolean> {
  return (await find(path).catch(() => undefined)) !== undefined
}

/** Gives the path of the copy. A file that lies there is replaced. */
export async function copyFile(from: string, to: string): Promise<string> {
  return writeFile(to, await readFile(from))
}

/** Gives the new path. A file that lies there is replaced. */
export async function moveFile(from: string, to: string): Promise<string> {
  const old = writablePath('moveFile', from)
  const key = writablePath('moveFile', to)
  if (key !== old) await change('moveFile', [fileOf(key, await readFile(old))], [old])
  return key
}

/** Moves a temporary file to where it stays, and gives its new path. */
export function keepTemporaryFile(path: string): Promise<string> {
  return moveFile(path, newPath(SAVED, extensionOf(path)))
}

/** Does nothing when there is no such file. */
export async function deleteFile(path: string): Promise<void> {
  await change('deleteFile', [], [writablePath('deleteFile', path)])
}

/** Every file in the folder and in those below it. */
export async function listFiles(folder: string): Promise<FileEntry[]> {
  const rows = await (await files()).all(`${writablePath('listFiles', folder).replace(/\/$/, '')}/`)
  return rows.map(({ key, data }) => ({ path: key, size: data.size }))
}

let table: Promise<Table<StoredFile>> | undefined

function files(): Promise<Table<StoredFile>> {
  table ??= openTable<StoredFile>('tarnwell-files')
  table.catch(() => (table = undefined))
  return table
}

async function find(path: string): Promise<Blob | undefined> {
  const key = localPathOf(path)
  if (!key.startsWith('_www/')) return (await (await files()).get(key))?.data
  const answer = await fetch(addressOf(key))
  return answer.ok ? answer.blob() : undefined
}

function fileOf(key: string, data: Blob): StoredFile {
  const typed = data.type ? data : new Blob([data], { type: typeOfFile(key) })
  return { key, data: typed, savedAt: Date.now() }
}

async function change(operation: string, written: readonly StoredFile[], removed?: readonly string[]): Promise<void> {
  try {
    const [opened] = await Promise.all([files(), startWorker()])
    await opened.change(written, removed)
  } catch (error) {
    throw new PhoneFailure(`${operation}:fail ${error instanceof Error ? error.message : 'not stored'}`)
  }
}

function writablePath(operation: string, path: string): string {
  const key = localPathOf(path)
  if (!key.startsWith('_doc/')) throw new PhoneFailure(`${operation}:fail permission denied "${path}"`)
  return key
}

function newPath(folder: string, extension: string): string {
  // Digits and a to f alone: a kept file must not read like a temporary one ("tmp_").
  const random = Array.from(crypto.getRandomValues(new Uint32Array(2)), part => part.toString(16)).join('')
  return `${folder}${Date.now()}_${random}.${extension || 'bin'}`
}
