/** Files that this phone has sent into chats: its own copies, and which of them the server has already. */
import { toRecord } from '@/base/fields'
import type { UploadFingerprint } from '@/media/upload/chunked-video'
import type { FileMessageType } from '@/model/chat/chat-answers'
import { extensionOf } from '@/phone/storage/file-paths'
import { copyFile } from '@/phone/storage/files'
import { storage } from '@/phone/storage/storage'
import { checkCsMediaExists } from './chat-calls'
import { CHAT_SENT_DIR, chatClearings, SENT_MEDIA_KEY } from './local-chats'

const LIFE_MS = 604_800_000
const MOST_ENTRIES = 60

interface SentMediaReuseEntry {
  mediaKey: string
  savedAt: number
}

/** Gives the path of a copy that outlasts temporary files; `path` itself when none can be made. */
export async function persistChatSentMedia(
  messageId: string,
  path: string,
  slot: 'image' | 'audio' | 'video' | 'thumb',
) {
  if (!path || path.includes(CHAT_SENT_DIR)) return path
  const name = `${messageId.replace(/[^\w-]/g, '_').slice(0, 64)}_${slot}.${extensionOf(path) || 'bin'}`
  return copyFile(path, `${CHAT_SENT_DIR}/${name}`).catch(() => path)
}

const keyOf = (kind: string, { hash, size }: UploadFingerprint) => `${kind}:${hash}:${size}`

/** Without those that are too old. */
function readEntries(): Map<string, SentMediaReuseEntry> {
  const stored = toRecord(toRecord(storage.get(SENT_MEDIA_KEY)).entries) as Record<string, SentMediaReuseEntry>
  return new Map(Object.entries(stored).filter(([, entry]) => entry?.mediaKey && Date.now() - entry.savedAt <= LIFE_MS))
}

function writeEntries(entries: Map<string, SentMediaReuseEntry>): void {
  const newest = [...entries].sort(([, a], [, b]) => b.savedAt - a.savedAt).slice(0, MOST_ENTRIES)
  storage.set(SENT_MEDIA_KEY, { entries: Object.fromEntries(newest) })
}

export function rememberSentMedia(kind: string, file: UploadFingerprint, mediaKey: string): void {
  if (mediaKey) writeEntries(readEntries().set(keyOf(kind, file), { mediaKey, savedAt: Date.now() }))
}

export function forgetSentMedia(kind: string, file: UploadFingerprint): void {
  const entries = readEntries()
  if (entries.delete(keyOf(kind, file))) writeEntries(entries)
}

/** The key under which the server has this file; "" when it has to be uploaded. */
export async function findReusableMedia(kind: FileMessageType, file: UploadFingerprint): Promise<string> {
  const known = readEntries().get(keyOf(kind, file))
  if (known) return known.mediaKey
  const clearings = chatClearings.value
  const answer = await checkCsMediaExists({ contentHash: file.hash, fileSize: file.size, type: kind }).catch(() => null)
  const mediaKey = (answer?.exists && answer.mediaKey) || ''
  if (clearings === chatClearings.value) rememberSentMedia(kind, file, mediaKey)
  return mediaKey
}
