/**
 * The phone's files. "_doc/…" is the app's own folder, whose files stay until they are deleted; those in
 * "_doc/app_temp/" are cleared at a start after a day. "_www/…" is what the app ships, read-only. Folders come with
 * their files. A path can be shown as it is, `<img src="_doc/a.jpg">`; what is no element takes `fileUrl(path)`.
 *
 * What can fail rejects with a `PhoneFailure`.
 */
import { PhoneFailure } from '../failure'
import { addressOf, extensionOf, localPathOf, typeOfFile } from './file-paths'
import { fileTable, type StoredFile } from './file-table'
import { correctSources, showByObjectUrls, showFiles } from './file-urls'
import { noteStorageFailure } from './storage'

export { fileUrl } from './file-urls'

export interface FileEntry {
  path: string
  size: number
}

const TEMPORARY = '_doc/app_temp/'
const SAVED = '_doc/saved/'
const TEMPORARY_MS = 86_400_000
/** The start has better things to do than to tidy up. */
const CALM_START_MS = 10_000

/** Temporary files that a full phone, or one that stores nothing, doesn't take. They last for this run. */
const unstored = new Map<string, StoredFile>()

/** Runs at the start, and nothing needs to wait for it. */
export function startFiles(): void {
  correctSources()
  setTimeout(() => void clearTemporaryFiles().catch(() => {}), CALM_START_MS)
}

async function clearTemporaryFiles(): Promise<void> {
  const files = await fileTable.all(TEMPORARY)
  for (const { key, savedAt } of files) if (savedAt < Date.now() - TEMPORARY_MS) await deleteFile(key)
}

/** Gives the path of the new file. A copy can be fetched again, so nobody has to know when there is no room for it. */
export async function writeTemporaryFile(data: Blob, extension: string, { isCopy = false } = {}): Promise<string> {
  const file = fileOf(newPath(TEMPORARY, extension), data)
  await change('writeFile', [file]).catch(() => {
    unstored.set(file.key, file)
    showByObjectUrls([file])
    if (!isCopy) noteStorageFailure()
  })
  return file.key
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

/** 0 when there is no such file. */
export async function fileSize(path: string): Promise<number> {
  return (await find(path))?.size ?? 0
}

export async function fileExists(path: string): Promise<boolean> {
  return (await find(path)) !== undefined
}

/** Gives the path of the copy. A file that lies there is replaced. */
export async function copyFile(from: string, to: string): Promise<string> {
  return writeFile(to, await readFile(from))
}

/** Gives the new path. A file that lies there is replaced. */
async function moveFile(from: string, to: string): Promise<string> {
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
  const key = writablePath('deleteFile', path)
  if (unstored.delete(key)) showByObjectUrls([], [key])
  else await change('deleteFile', [], [key])
}

/** Every file in the folder and in those below it. */
export async function listFiles(folder = '_doc'): Promise<FileEntry[]> {
  const files = await fileTable.all(localPathOf(`${folder}/*`).replace(/\/*\*$/, '/'))
  return files.map(({ key, data }) => ({ path: key, size: data.size }))
}

/** Nothing as well when the phone can't read it. */
async function find(path: string): Promise<Blob | undefined> {
  const key = localPathOf(path)
  try {
    if (!key.startsWith('_www/')) return (unstored.get(key) ?? (await fileTable.get(key)))?.data
    const answer = await fetch(addressOf(key))
    return answer.ok ? await answer.blob() : undefined
  } catch {
    return undefined
  }
}

function fileOf(key: string, data: Blob): StoredFile {
  const typed = data.type ? data : new Blob([data], { type: typeOfFile(key) })
  return { key, data: typed, savedAt: Date.now() }
}

async function change(operation: string, written: readonly StoredFile[], removed?: readonly string[]): Promise<void> {
  try {
    await fileTable.change(written, removed)
    await showFiles(written, removed)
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
