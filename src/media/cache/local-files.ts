/** Local files whose paths are kept longer than a moment: in drafts, in messages that wait to be sent. */
import { localText } from '@/locale/lookup'
import { localPathOf } from '@/phone/storage/file-paths'
import { deleteFile, fileExists, keepTemporaryFile } from '@/phone/storage/files'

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

export async function findExistingLocalAudioPath(path: string): Promise<string> {
  if (await fileExists(path)) return path
  throw new Error(localText(['录音文件不存在，请重新录制', 'The recording is gone. Please record it again']))
}
