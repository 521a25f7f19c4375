/** Uploads under way. They lie on the disk before anybody has room for them, so there are few of them at a time. */
import { randomUUID } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { statfs } from 'node:fs/promises'
import { join } from 'node:path'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { firstPresent, toRecord } from '@/base/fields'
import { addressOf } from '../core/access'
import { ApiProblem, diskFull } from '../core/problem'
import { MEGABYTE } from '../core/storage-bounds'
import type { FileOwners } from './file-owners'

/** On a full disk nobody can even sign in, so files may not take the last of it. */
const KEPT_FREE = 1024 * MEGABYTE
/** Phones of one family, and guests behind one address. Whoever sends more at once waits for the first ones. */
const MOST_AT_ONCE = { account: 3, guests: 20, asText: 3 }
/** A phone that loses its network doesn't say so. */
const STALLED_MS = 60_000
/** Photos are received even without room for them: some are only read, and some take the place of another one. */
const PHOTO_BYTES = 15 * MEGABYTE

export interface Upload<Fields = unknown> {
  /** Where the file lies until the answer is sent. `media.take` keeps it. */
  readonly path: string
  readonly name: string
  /** The form's other fields: `readInput(upload.fields, ...)`. */
  readonly fields: Fields
}

interface UnderWay {
  readonly caller: string
  /** What it may still take of the disk. */
  bytes: number
  /** It is read and kept before its answer is sent. */
  readonly answered: Promise<void>
}

export class IncomingUploads {
  private readonly underWay = new Set<UnderWay>()

  constructor(
    private readonly folder: string,
    private readonly owners: FileOwners,
  ) {
    // What lies there now was cut off by a crash.
    rmSync(folder, { recursive: true, force: true })
    mkdirSync(folder, { recursive: true })
  }

  async receive<Fields>(
    request: FastifyRequest & { readonly body: Fields },
    reply: FastifyReply,
    maxBytes: number,
    uid = request.user?.id,
  ): Promise<Upload<Fields>> {
    const caller = uid ? `account ${uid}` : addressOf(request)
    const upload = await this.admit(caller, uid ? MOST_AT_ONCE.account : MOST_AT_ONCE.guests, reply)
    const room = uid ? this.owners.roomOf(uid) : null
    const fileSize = Math.min(maxBytes, Math.max(PHOTO_BYTES, room?.left ?? 0))
    upload.bytes = Math.min(fileSize, Number(request.headers['content-length'] ?? Infinity))
    return this.save<Fields>(request, fileSize)
      .catch(error => {
        throw room && fileSize < maxBytes && error.code === 'FST_REQ_FILE_TOO_LARGE' ? room.refusal : error
      })
      .finally(() => (upload.bytes = 0))
  }

  /** Before the body of a picture that comes as text, which lies in the memory until it is answered. */
  async admitText(request: FastifyRequest, reply: FastifyReply): Promise<void> {
    await this.admit(`text ${request.user?.id ?? addressOf(request)}`, MOST_AT_ONCE.asText, reply)
    if (request.raw.destroyed) throw brokenUpload
  }

  /** Waits until few enough others of the caller are under way. */
  private async admit(caller: string, most: number, { raw }: FastifyReply): Promise<UnderWay> {
    const ofCaller = () => [...this.underWay].filter(each => each.caller === caller).map(({ answered }) => answered)
    while (ofCaller().length >= most) await Promise.race(ofCaller())
    const answered = new Promise<void>(end => (raw.destroyed ? end() : raw.once('close', end)))
    const upload = { caller, bytes: 0, answered }
    this.underWay.add(upload)
    void answered.then(() => this.underWay.delete(upload))
    return upload
  }

  private async save<Fields>(request: FastifyRequest, fileSize: number): Promise<Upload<Fields>> {
    const { bavail, bsize } = await statfs(this.folder)
    const promised = [...this.underWay].reduce((sum, each) => sum + each.bytes, 0)
    if (bavail * bsize - promised < KEPT_FREE) throw diskFull()
    const { imageBase64, ...texts } = toRecord(request.body)
    if (typeof imageBase64 === 'string') return this.saveText(request, imageBase64, texts as Fields)
    const { raw } = request
    // Its end was told before anybody listened.
    if (raw.destroyed) throw brokenUpload
    let arrived = -1
    const watch = setInterval(() => {
      if (raw.socket.bytesRead === arrived) raw.destroy()
      arrived = raw.socket.bytesRead
    }, STALLED_MS)
    const limits = { fileSize, files: 1, fields: 50, fieldSize: 100_000 }
    const { files, values } = await request
      .saveRequestFiles({ tmpdir: this.folder, limits })
      .catch(refuseBrokenForm)
      .finally(() => clearInterval(watch))
    const file = files[0]
    if (!file) throw new ApiProblem(400, 'NO_FILE', ['没有收到文件', 'No file came with this'])
    const fields = Object.entries(values).map(([name, part]) => [name, firstPresent(part, 'value')])
    return { path: file.filepath, name: file.filename, fields: Object.fromEntries(fields) as Fields }
  }

  /** From networks that let no form through. */
  private saveText<Fields>(request: FastifyRequest, imageBase64: string, fields: Fields): Upload<Fields> {
    if (request.socket.destroyed) throw brokenUpload
    const path = join(this.folder, randomUUID())
    // Deleted after the answer, as those of forms are.
    request.tmpUploads = [path]
    writeFileSync(path, imageBase64, 'base64')
    return { path, name: '', fields }
  }
}

/** The form parser's own errors carry neither a status nor a system call, as those of the limits and the disk do. */
function refuseBrokenForm(error: Error): never {
  throw 'statusCode' in error || 'syscall' in error ? error : brokenUpload
}

const brokenUpload = new ApiProblem(400, 'BROKEN_UPLOAD', [
  '上传内容不完整，请重试',
  'The upload is incomplete. Please try again',
])
