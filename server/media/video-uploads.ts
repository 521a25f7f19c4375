/** Long videos arrive piece by piece, and may take a day for it. */
import { readFileSync, statSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { fingerprintOf } from '@/base/file-fingerprint'
import type { Caller } from '../core/background'
import { defineCollection, type Collection, type Documents, type Stored } from '../core/documents'
import { DAY_MS } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { cleanFile } from './file-kinds'
import type { MediaStore } from './media'

export const CHUNK_BYTES = 1_048_576

interface VideoUpload {
  conversationId: number
  uid: number
  contentHash: string
  fileSize: number
  replyToId: number | null
  /** It has arrived as its phone has announced it. Cleaning changes that. */
  isWhole?: boolean
  /** The message that came of it. */
  messageId: number | null
  createdAt: number
}

interface CleanVideo {
  readonly path: string
  readonly extension: string
}

const Uploads = defineCollection<VideoUpload>('video-uploads', ['createdAt'])

export class VideoUploads {
  private readonly uploads: Collection<VideoUpload>
  private readonly completing = new Map<number, Promise<CleanVideo>>()

  constructor(
    db: Documents,
    private readonly media: MediaStore,
  ) {
    this.uploads = db.collection(Uploads)
  }

  /** Only the person who began it goes on with it. */
  find(id: number, uid: number): Stored<VideoUpload> | undefined {
    return this.uploads.first({ id, uid })
  }

  begin(upload: Omit<VideoUpload, 'messageId' | 'createdAt'>): Stored<VideoUpload> {
    for (const old of this.uploads.find({ createdAt: { lt: Date.now() - 2 * DAY_MS } })) this.drop(old)
    return this.uploads.insert({ ...upload, messageId: null, createdAt: Date.now() })
  }

  /** What lies on the disk is what has arrived, also after a crash in the middle of a piece. */
  receivedBytes({ id, fileSize, messageId }: Stored<VideoUpload>): number {
    if (messageId !== null) return fileSize
    return statSync(this.pathOf(id), { throwIfNoEntry: false })?.size ?? 0
  }

  append(upload: Stored<VideoUpload>, offset: number, chunkPath: string): number {
    const receivedBytes = this.receivedBytes(upload)
    if (offset !== receivedBytes) {
      const texts = ['视频分片顺序有误，请重试', 'A piece of the video is out of order. Please try again'] as const
      throw new ApiProblem(409, 'CHUNK_ORDER', texts, { receivedBytes })
    }
    const chunk = readFileSync(chunkPath)
    if (offset + chunk.length > upload.fileSize) throw uploadLost()
    this.media.append(keyOf(upload.id), chunk, upload.uid)
    return offset + chunk.length
  }

  /**
   * The whole video, without the place where it was made. One that is not what its phone announced has to come again. A
   * phone that asks twice gets the same.
   */
  complete(upload: Stored<VideoUpload>, caller: Caller): Promise<CleanVideo> {
    const completing = this.completing.get(upload.id) ?? this.clean(upload, caller)
    this.completing.set(upload.id, completing)
    return completing.finally(() => this.completing.delete(upload.id))
  }

  private async clean(upload: Stored<VideoUpload>, caller: Caller): Promise<CleanVideo> {
    const path = this.pathOf(upload.id)
    const isWhole =
      this.receivedBytes(upload) === upload.fileSize &&
      (upload.isWhole || !upload.contentHash || (await fingerprintOfFile(path)) === upload.contentHash)
    if (!isWhole) {
      this.drop(upload)
      throw uploadLost()
    }
    this.uploads.update(upload.id, each => (each.isWhole = true))
    return { path, extension: await cleanFile(path, 'video', caller) }
  }

  /** Its phone may not hear of the message, and ask for it again. */
  remember({ id }: Stored<VideoUpload>, messageId: number): void {
    this.uploads.update(id, upload => (upload.messageId = messageId))
  }

  drop({ id }: Stored<VideoUpload>): void {
    this.media.delete(keyOf(id))
    this.uploads.delete({ id })
  }

  private pathOf(id: number): string {
    return this.media.prepare(keyOf(id))
  }
}

function keyOf(id: number): string {
  return `private/video-uploads/${id}`
}

export function uploadLost(): ApiProblem {
  return new ApiProblem(410, 'UPLOAD_SESSION', ['上传会话已失效，请重试', 'This upload has expired. Please try again'])
}

export async function fingerprintOfFile(path: string): Promise<string> {
  const file = await open(path)
  try {
    const { size } = await file.stat()
    return await fingerprintOf(size, async (from, to) => {
      const bytes = new Uint8Array(to - from)
      await file.read(bytes, 0, bytes.length, from)
      return bytes.buffer
    })
  } finally {
    await file.close()
  }
}
