/** Who uploaded which file: an account has only so much room, and its files go with it. */
import { Users, type User } from '../account/records'
import { defineCollection, type Collection, type Documents } from '../core/documents'
import { ApiProblem } from '../core/problem'
import { MEGABYTE, storageFull } from '../core/storage-bounds'

interface OwnedFile {
  key: string
  uid: number
  bytes: number
  /** Taken out of a record: it is still to be seen whether another one names it. */
  isRemoved?: boolean
}

const OwnedFiles = defineCollection<OwnedFile>('owned-files', ['key', 'uid', 'isRemoved'])

const ROOM = { unproven: 10 * MEGABYTE, family: 2000 * MEGABYTE, staff: 20_000 * MEGABYTE }
/** Tiny files count as this much, which bounds their number. */
const LEAST_BYTES = 100_000
/** The account is gone. */
const NOBODY = 0
const UUID = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/g
/** It begins only where a word does: else a long text would be read anew from each letter. */
const UPLOADED_KEY = new RegExp(`(?<![\\w-])([\\w-]+/){1,8}${UUID.source}\\.\\w+`, 'g')

/** The uploads that a record names, by key, reference or address. */
export function uploadsIn(record: unknown): Set<string> {
  const found = JSON.stringify(record ?? null).match(UPLOADED_KEY) ?? []
  return new Set(found.map(name => name.replace(/^.*uploads\//, '')))
}

export class FileOwners {
  private readonly files: Collection<OwnedFile>

  constructor(private readonly db: Documents) {
    this.files = db.collection(OwnedFiles)
  }

  /** Counts the file at its new size, or refuses it when the account has no room for that. */
  charge(key: string, uid: number, bytes: number): void {
    this.db.transaction(() => {
      this.forget(key)
      this.files.insert({ key, uid, bytes: Math.max(bytes, LEAST_BYTES) })
      const { left, refusal } = this.roomOf(uid)
      if (left < 0) throw refusal
    })
  }

  /** The bytes that the account may still add, and what to say when they are too few. */
  roomOf(uid: number): { readonly left: number; readonly refusal: ApiProblem } {
    const user = this.db.collection(Users).get(uid)
    const room = user ? wholeRoomOf(user) : 0
    const refusal = room === ROOM.unproven ? proveNumberFirst : storageFull()
    return { left: room - this.files.sum('bytes', { uid }), refusal }
  }

  ownerOf(key: string): number | undefined {
    return this.files.first({ key })?.uid
  }

  forget(key: string): void {
    this.files.delete({ key })
  }

  noteRemoved(keys: readonly string[]): void {
    for (const key of keys) {
      const owned = this.files.first({ key })
      if (owned) this.files.update(owned.id, file => (file.isRemoved = true))
      else this.files.insert({ key, uid: NOBODY, bytes: 0, isRemoved: true })
    }
  }

  removedKeys(): string[] {
    return this.files.find({ isRemoved: true }).map(({ key }) => key)
  }

  noteNamed(keys: readonly string[]): void {
    this.files.delete({ key: keys, uid: NOBODY })
    for (const { id } of this.files.find({ key: keys })) this.files.update(id, file => (file.isRemoved = false))
  }

  /** The keys of the account's files that no record names. */
  findUnused(uid: number): Promise<string[]> {
    return this.unnamedAmong(this.files.find({ uid }).map(({ key }) => key))
  }

  /** Those that no record names. It takes seconds, in which others are answered. */
  async unnamedAmong(keys: readonly string[]): Promise<string[]> {
    if (!keys.length) return []
    // Records hold a file as a key, a reference or an address. The random part of its name is in all three.
    const uuids = keys.flatMap(key => key.match(UUID) ?? [])
    const named = await this.db.findMentioned(uuids, OwnedFiles)
    return keys.filter(key => !key.match(UUID)?.some(name => named.has(name)))
  }

  forgetAllOf(uid: number): void {
    this.files.delete({ uid })
  }
}

function wholeRoomOf({ role, isCsAgent, isSportCsAgent, phoneVerifySource }: User): number {
  if (role !== 'user' || isCsAgent || isSportCsAgent) return ROOM.staff
  return phoneVerifySource ? ROOM.family : ROOM.unproven
}

const proveNumberFirst = new ApiProblem(413, 'STORAGE_FULL', [
  '上传空间已满，验证手机号后可继续上传',
  'You have no room left for uploads. Verify your phone number to get more',
])
