/** How far the interrupted uploads of videos have come, so that they go on within a day, also after a restart. */
import { toRecord, toText } from '@/base/fields'
import { storage } from '@/phone/storage/storage'

export interface ChunkSession {
  convId: number | string
  /** From `fingerprintOf`. Without one an upload can't go on later, since nothing tells its file from another one. */
  contentHash: string
  fileSize: number
  uploadId: string
  uploadedBytes: number
}

type StoredSession = ChunkSession & { savedAt: number }

const STORE_KEY = 'cs_video_chunk_session_v1'
const LIFE_MS = 86_400_000

export function saveChunkUploadSession(session: ChunkSession): void {
  if (!session.uploadId || !session.contentHash) return
  writeSessions({ ...readSessions(), [keyOf(session)]: { ...session, savedAt: Date.now() } })
}

/** The upload of this very file in this very conversation. */
export function findChunkUploadSession(
  convId: number | string,
  contentHash: string,
  fileSize: number,
): ChunkSession | null {
  return readSessions()[keyOf({ convId, contentHash, fileSize })] ?? null
}

export function clearChunkUploadSession(convId: number | string, contentHash: string, fileSize: number): void {
  const { [keyOf({ convId, contentHash, fileSize })]: cleared, ...others } = readSessions()
  if (cleared) writeSessions(others)
}

function keyOf({ convId, contentHash, fileSize }: Pick<ChunkSession, 'convId' | 'contentHash' | 'fileSize'>): string {
  return `${convId}:${contentHash}:${fileSize}`
}

/** Without those that are too old to go on. */
function readSessions(): Record<string, StoredSession> {
  try {
    const stored = toRecord(JSON.parse(toText(storage.get(STORE_KEY)) || '{}')) as Record<string, StoredSession>
    return Object.fromEntries(Object.entries(stored).filter(([, { savedAt }]) => Date.now() - savedAt <= LIFE_MS))
  } catch {
    return {}
  }
}

function writeSessions(sessions: Record<string, StoredSession>): void {
  storage.set(STORE_KEY, JSON.stringify(sessions))
}
