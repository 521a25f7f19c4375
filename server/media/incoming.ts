/** Uploads under way. They lie on the disk before anybody has room for them, so there are few of them at a time. */
import { mkdirSync, rmSync } from 'node:fs'
import { statfs } from 'node:fs/promises'
import type { FastifyRequest } from 'fastify'
import { firstPresent } from '@/base/fields'
import { addressOf } from '../core/access'
import { ApiProblem, diskFull } from '../core/problem'
import { MEGABYTE } from '../core/storage-bounds'
import type { FileOwners } from './file-owners'

/** On a full disk nobody can even sign in, so files may not take the last of it. */
const KEPT_FREE = 1024 * MEGABYTE
/** Phones of one family, and guests behind one address. Whoever sends more at once waits for the first ones. */
const MOST_AT_ONCE = { account: 3, guests: 20 }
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
  readonly bytes: number
  readonly ended: Promise<unknown>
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
    maxBytes: number,
    uid = request.user?.id,
  ): Promise<Upload<Fields>> {
    const caller = uid ? `account ${uid}` : addressOf(request)
    const most = uid ? MOST_AT_ONCE.account : MOST_AT_ONCE.guests
    const ofCaller = () => [...this.underWay].filter(each => each.caller === caller).map(({ ended }) => ended)
    while (ofCaller().length >= most) await Promise.race(ofCaller())

    const room = uid ? this.owners.roomOf(uid) : null
    const fileSize = Math.min(maxBytes, Math.max(PHOTO_BYTES, room?.left ?? 0))
    const bytes = Math.min(fileSize, Number(request.headers['content-length'] ?? Infinity))
    const receiving = this.save<Fields>(request, fileSize).catch(error => {
      throw room && fileSize < maxBytes && error.code === 'FST_REQ_FILE_TOO_LARGE' ? room.refusal : error
    })
    const upload = { caller, bytes, ended: receiving.catch(() => {}) }
    this.underWay.add(upload)
    return receiving.finally(() => this.underWay.delete(upload))
  }

  private async save<Fields>(request: FastifyRequest, fileSize: number): Promise<Upload<Fields>> {
    const { bavail, bsize } = await statfs(this.folder)
    const promised = [...this.underWay].reduce((sum, each) => sum + each.bytes, 0)
    if (bavail * bsize - promised < KEPT_FREE) throw diskFull()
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
}

/** The form parser's own errors carry neither a status nor a system call, as those of the limits and the disk do. */
function refuseBrokenForm(error: Error): never {
  throw 'statusCode' in error || 'syscall' in error ? error : brokenUpload
}

const brokenUpload = new ApiProblem(400, 'BROKEN_UPLOAD', [
  '上传内容不完整，请重试',
  'The upload is incomplete. Please try again',
])
