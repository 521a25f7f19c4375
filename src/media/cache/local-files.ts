/** Local files whose paths are kept longer than a moment: in drafts, in messages that wait to be sent. */
import { localText } from '@/locale/lookup'
import { localPathOf } from '@/phone/storage/file-paths'
import { deleteFile, fileExists, keepTemporaryFile, listFiles } from '@/phone/storage/files'
import { storage } from '@/phone/storage/storage'
import { clearMediaDiskCache } from './disk-cache'

/** False for what the phone may clear at any time: picked files, recordings, smaller copies. */
function isPersistentLocalPath(path: string): boolean {
  return path.trim() !== '' && !localPathOf(path).startsWith('_doc/app_temp/')
}

/** Moves a temporary file to where it stays. Gives its new path, or `path` when there is nothing to move. */
export async function persistTempFile(path: string): Promise<string> {
  return isPersistentLocalPath(path) ? path : keepTemporaryFile(path).catch(() => path)
}

export async function removeTempFile(path: string): Promise<void> {
  await deleteFile(path).catch(() => {})
}

/** For a deleted account: nothing says whose a file is, but what others still need is named in what is stored of them. */
export async function deleteUnnamedFiles(): Promise<void> {
  clearMediaDiskCache()
  const files = await listFiles()
  const stored = JSON.stringify(storage.keys().map(key => storage.get(key)))
  for (const { path } of files) if (!stored.includes(path)) await removeTempFile(path)
}

export async function findExistingLocalAudioPath(path: string): Promise<string> {
  if (await fileExists(path)) return path
  throw new Error(localText(['录音文件不存在，请重新录制', 'The recording is gone. Please record it again']))
}
