import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto'
import { appendFileSync, mkdirSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname, extname, join, relative, sep } from 'node:path'
import type { FastifyReply, FastifyRequest, onRequestAsyncHookHandler } from 'fastify'
import { firstText } from '@/base/fields'
import { normalizeMediaVariant, type MediaVariant } from '@/base/media-ref'
import type { Documents } from '../core/documents'
import { forbidden, notFound } from '../core/problem'
import { secretFor } from '../core/secrets'
import { FileOwners, uploadsIn } from './file-owners'
import { IncomingUploads, type Upload } from './incoming'
import { forgetStoredPlaces } from './stored-places'
import { thumbnailKeysOf, thumbnailOf } from './thumbnails'

const SIGNED_SECONDS = 3600
/** Within so many seconds a file has one address, so that a browser that has it by then needs no second one. */
const SAME_SECONDS = 600

/** Such keys are never signed: a route that knows the reader answers with the file itself. */
function isPrivateKey(key: string): boolean {
  return /^private\//i.test(key)
}

/** What was sent in a chat is for its readers, and a smaller copy comes only with the address of its picture. */
export function isPublicKey(key: string): boolean {
  return !/^(private|thumbnails|chat)\//i.test(key)
}

/** Pictures, voices and videos in a folder, each under a key such as "reviews/3f2a….jpg". */
export class MediaStore {
  private readonly secret: string
  private readonly incoming: IncomingUploads
  private readonly owners: FileOwners

  constructor(
    private readonly folder: string,
    private readonly db: Documents,
  ) {
    this.secret = secretFor('media', db)
    this.owners = new FileOwners(db)
    this.incoming = new IncomingUploads(join(folder, '.incoming'), this.owners)
  }

  /**
   * Reads a form with one file, or a picture that comes as text. A larger file is refused. `cleanFile` says what it is.
   * `uid`: whose it is, when something else than a session says so.
   */
  receive<Fields>(
    request: FastifyRequest & { readonly body: Fields },
    reply: FastifyReply,
    { maxBytes, uid }: { readonly maxBytes: number; readonly uid?: number },
  ): Promise<Upload<Fields>> {
    return this.incoming.receive(request, reply, maxBytes, uid)
  }

  /** For routes that take pictures as text: few of them at a time. */
  readonly admitText: onRequestAsyncHookHandler = (request, reply) => this.incoming.admitText(request, reply)

  /** A key that nobody can guess. `fileName` gives the extension, and thereby the type that readers get. */
  newKey(folder: string, fileName: string): string {
    const extension = extname(fileName).toLowerCase()
    return `${folder}/${randomUUID()}${/^\.\w{1,8}$/.test(extension) ? extension : ''}`
  }

  /** For the server's own files. */
  put(key: string, content: Uint8Array): void {
    writeFileSync(this.prepare(key), content)
  }

  /**
   * Takes over the file of an upload that went through `cleanFile`: nothing is left at `path`. It counts against the room
   * of the account `uid`, and is refused when that is full.
   */
  take(key: string, path: string, uid: number): void {
    // A file that came piece by piece was counted already, under the name that it had until now.
    this.owners.forget(relative(this.folder, path).replaceAll(sep, '/'))
    this.owners.charge(key, uid, statSync(path).size)
    renameSync(path, this.prepare(key))
  }

  /** Once for each database. */
  forgetStoredPlaces(): Promise<void> {
    return forgetStoredPlaces(this.folder, this.db)
  }

  append(key: string, piece: Uint8Array, uid: number): void {
    const path = this.prepare(key)
    this.owners.charge(key, uid, (statSync(path, { throwIfNoEntry: false })?.size ?? 0) + piece.length)
    appendFileSync(path, piece)
  }

  /** The version for a record's reference (ms); 0 when there is no such file. */
  updatedAt(key: string): number {
    return statSync(this.pathOf(key), { throwIfNoEntry: false })?.mtime.getTime() ?? 0
  }

  isUploadOf(uid: number, key: string): boolean {
    return this.owners.ownerOf(key) === uid
  }

  delete(key: string): void {
    for (const each of [key, ...thumbnailKeysOf(key)]) rmSync(this.pathOf(each), { force: true })
    this.owners.forget(key)
  }

  /** What was taken out of a record is gone for those too who have kept its address, unless another record shows it. */
  deleteRemovedFiles(before: unknown, after?: unknown): void {
    const left = uploadsIn(after)
    const removed = [...uploadsIn(before)].filter(key => !left.has(key))
    this.owners.noteRemoved(removed)
    if (removed.length) this.finishRemovals()
  }

  /** Also those that the last run of the server had no time for. */
  finishRemovals(): void {
    const removed = this.owners.removedKeys()
    this.owners
      .unnamedAmong(removed)
      .then(unnamed => {
        for (const key of unnamed) this.delete(key)
        this.owners.noteNamed(removed.filter(key => !unnamed.includes(key)))
      })
      .catch(error => console.error('[server] removed files are still there; trying again in an hour', error))
  }

  /** For a deleted account: of its uploads only those stay that a record still shows, such as a review. */
  async deleteUnusedFilesOf(uid: number): Promise<void> {
    for (const key of await this.owners.findUnused(uid)) this.delete(key)
    this.owners.forgetAllOf(uid)
  }

  /** An address by which everybody can read the file, or a smaller copy, until it expires (unix seconds). */
  sign(key: string, request: FastifyRequest, variant: MediaVariant = 'full'): { url: string; expiresAt: number } {
    if (isPrivateKey(key)) throw forbidden()
    const expiresAt = Math.ceil((Date.now() / 1000 + SIGNED_SECONDS) / SAME_SECONDS) * SAME_SECONDS
    const query = `variant=${variant}&Expires=${expiresAt}&Signature=${this.signatureOf(key, variant, expiresAt)}`
    const path = key.split('/').map(encodeURIComponent).join('/')
    return { url: `${request.protocol}://${request.host}/uploads/${path}?${query}`, expiresAt }
  }

  /** Gives the key of the file that a signed address stands for. One that was changed or has expired is refused. */
  async verify(key: string, { query }: FastifyRequest): Promise<string> {
    const expiresAt = Number(firstText(query, 'Expires'))
    const variant = normalizeMediaVariant(firstText(query, 'variant'))
    const given = Buffer.from(firstText(query, 'Signature'))
    const expected = Buffer.from(this.signatureOf(key, variant, expiresAt))
    const isRight = given.length === expected.length && timingSafeEqual(given, expected)
    if (!isRight || !(expiresAt > Date.now() / 1000)) throw forbidden()
    this.pathOf(key)
    return variant === 'full' ? key : thumbnailOf(this.folder, key, variant)
  }

  /** Answers with the file, in parts where the player asks for them. Who may read it is for the caller to check. */
  send(key: string, reply: FastifyReply): FastifyReply {
    this.pathOf(key)
    // An uploaded page or drawing must not run scripts beside the app.
    reply.headers({ 'content-security-policy': "sandbox; default-src 'none'; style-src 'unsafe-inline'" })
    // The next account on the same phone asks for its own file by the same private path.
    const caching = isPrivateKey(key) ? 'no-store' : `private, max-age=${SIGNED_SECONDS}`
    reply.headers({ 'x-content-type-options': 'nosniff', 'cache-control': caching })
    return reply.sendFile(key, this.folder, { cacheControl: false })
  }

  /** Where the file of a key lies or will lie, for what grows piece by piece. */
  prepare(key: string): string {
    const path = this.pathOf(key)
    mkdirSync(dirname(path), { recursive: true })
    return path
  }

  private pathOf(key: string): string {
    if (!/^[^./\\\0][^/\\\0]*(\/[^./\\\0][^/\\\0]*)*$/.test(key)) throw notFound()
    return join(this.folder, key)
  }

  private signatureOf(key: string, variant: MediaVariant, expiresAt: number): string {
    return createHmac('sha256', this.secret).update(`${expiresAt} ${variant} ${key}`).digest('base64url')
  }
}
