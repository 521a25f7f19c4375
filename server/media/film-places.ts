/**
 * Takes out of a film what its camera wrote beside picture and sound. That is written over in its place, since a film
 * knows by their positions where its pictures lie. What was cut off in the middle is finished by doing it again.
 */
import { closeSync, fstatSync, openSync, readSync, writeSync } from 'node:fs'

/** Reads and writes. An hour of pictures and sound takes less than half of them, and a file made to take more holds up others. */
const MOST_STEPS = 1_000_000
const tooManySteps = new Error('This film has too many parts')

/** Tells whether it could be done. */
export function forgetPlaceInFilm(path: string): boolean {
  const film = new Film(path)
  try {
    const start = film.read(0, 12)
    if (start.readUInt32BE(0) === EBML) cleanWebm(film)
    else if (/^(ftyp|moov|mdat|wide|free)$/.test(start.toString('latin1', 4, 8))) cleanBoxes(film, film.size)
    return true
  } catch (error) {
    if (error === tooManySteps) return false
    throw error
  } finally {
    film.close()
  }
}

class Film {
  readonly size: number
  private readonly file: number
  private stepsLeft = MOST_STEPS
  private erasable: number

  constructor(path: string) {
    this.file = openSync(path, 'r+')
    this.size = this.erasable = fstatSync(this.file).size
  }

  /** Zeros stand for what lies behind the end. */
  read(at: number, length: number): Buffer {
    this.countStep()
    const buffer = Buffer.alloc(length)
    if (at < this.size) readSync(this.file, buffer, 0, length, at)
    return buffer
  }

  write(at: number, bytes: Buffer): void {
    this.countStep()
    writeSync(this.file, bytes, 0, bytes.length, at)
  }

  /** All together no more than the film has: a broken one may name the same bytes again and again. */
  erase(from: number, to: number): void {
    const end = Math.min(to, this.size, from + this.erasable)
    this.erasable -= Math.max(0, end - from)
    for (let at = from; at < end; at += 1_000_000) this.write(at, Buffer.alloc(Math.min(1_000_000, end - at)))
  }

  close(): void {
    closeSync(this.file)
  }

  private countStep(): void {
    if (this.stepsLeft-- === 0) throw tooManySteps
  }
}

// --- MP4 and MOV -----------------------------------------------------------------------------------------------------

/** A length, a name of four letters, and what it holds: often more boxes. */
interface Box {
  readonly name: string
  readonly at: number
  readonly from: number
  readonly to: number
}

const FILM_ITSELF = /^(ftyp|styp|moov|mdat|moof|mfra|sidx|free|skip|wide)$/
const HOLDS_BOXES = /^(moov|moov trak|moov trak mdia|moov trak mdia minf|moof|moof traf)$/
const DESCRIPTION = /^(udta|meta|uuid)$/
/** Of a table that tells where samples lie: four million of them, where a long film has some thousands. */
const MOST_TABLE_BYTES = 16_000_000

function* boxesIn(film: Film, from: number, to: number): Generator<Box> {
  for (let at = from; at + 8 <= to;) {
    const head = film.read(at, 16)
    const length = head.readUInt32BE(0)
    const isLong = length === 1
    const end = length === 0 ? to : at + (isLong ? Number(head.readBigUInt64BE(8)) : length)
    const box = { name: head.toString('latin1', 4, 8), at, from: at + (isLong ? 16 : 8), to: end }
    if (end < box.from || end > to) return
    yield box
    at = end
  }
}

/** `within`: the names of the boxes that these lie in. */
function cleanBoxes(film: Film, to: number, from = 0, within = ''): void {
  for (const box of boxesIn(film, from, to)) {
    const path = `${within} ${box.name}`.trim()
    const isTrackOfNotes = path === 'moov trak' && !/^(vide|soun|auxv|)$/.test(handlerOf(film, box))
    if (isTrackOfNotes) eraseSamples(film, box)
    if (isTrackOfNotes || DESCRIPTION.test(box.name) || (!within && !FILM_ITSELF.test(box.name))) {
      film.erase(box.from, box.to)
      // Players skip a box of this name.
      film.write(box.at + 4, Buffer.from('free'))
    } else if (HOLDS_BOXES.test(path)) cleanBoxes(film, box.to, box.from, path)
  }
}

function findBox(film: Film, within: Box, ...[name, ...inner]: readonly string[]): Box | undefined {
  for (const box of boxesIn(film, within.from, within.to)) {
    if (box.name === name) return inner.length ? findBox(film, box, ...inner) : box
  }
  return undefined
}

function handlerOf(film: Film, track: Box): string {
  const handler = findBox(film, track, 'mdia', 'hdlr')
  return handler ? film.read(handler.from + 8, 4).toString('latin1') : ''
}

/** Sports cameras and drones write down where they are all the time, in a track beside picture and sound. */
function eraseSamples(film: Film, track: Box): void {
  const tables = findBox(film, track, 'mdia', 'minf', 'stbl')
  const table = (name: string) => {
    const box = tables && findBox(film, tables, name)
    return box ? film.read(box.from, Math.min(box.to - box.from, MOST_TABLE_BYTES)) : Buffer.alloc(0)
  }
  const [sizes, runs, near, far] = ['stsz', 'stsc', 'stco', 'co64'].map(table) as [Buffer, Buffer, Buffer, Buffer]
  const numberIn = (from: Buffer, at: number) => (at + 4 <= from.length ? from.readUInt32BE(at) : 0)
  const sameSize = numberIn(sizes, 4)

  let [sample, run] = [0, 8]
  // A table may say that it has more than there is.
  const count = Math.min(numberIn(near, 4) || numberIn(far, 4), Math.max(near.length / 4, far.length / 8))
  for (let chunk = 0; chunk < count; chunk++) {
    const from = near.length
      ? numberIn(near, 8 + 4 * chunk)
      : numberIn(far, 8 + 8 * chunk) * 2 ** 32 + numberIn(far, 12 + 8 * chunk)
    // From the chunk that a run names on, each has so many samples.
    if (numberIn(runs, run + 12) === chunk + 1) run += 12
    const next = sample + numberIn(runs, run + 4)
    let length = sameSize * (next - sample)
    const last = sameSize ? 0 : Math.min(next, sizes.length / 4)
    for (; sample < last; sample++) length += numberIn(sizes, 12 + 4 * sample)
    sample = next
    film.erase(from, from + length)
  }
}

// --- WebM ------------------------------------------------------------------------------------------------------------

const [EBML, SEGMENT, CLUSTER, TAGS, ATTACHMENTS] = [0x1a45dfa3, 0x18538067, 0x1f43b675, 0x1254c367, 0x1941a469]

function cleanWebm(film: Film): void {
  for (let at = 0; at < film.size;) {
    const head = film.read(at, 12)
    const idLength = Math.clz32(head[0]!) - 23
    const lengthLength = Math.clz32(head[idLength] ?? 0) - 23
    if (idLength > 4 || lengthLength > 8) return
    const id = head.readUIntBE(0, idLength)
    const from = at + idLength + lengthLength
    const length = Number(
      BigInt.asUintN(7 * lengthLength, head.readBigUInt64BE(idLength) >> BigInt(64 - 8 * lengthLength)),
    )
    // A film that was recorded live doesn't know how long these are.
    const isOpen = id === SEGMENT || (id === CLUSTER && length === 2 ** (7 * lengthLength) - 1)
    const to = isOpen ? from : from + length
    if ((id === TAGS || id === ATTACHMENTS) && to - at >= 9 && to <= film.size) {
      // An empty element, with its length in eight bytes.
      const empty = Buffer.alloc(9)
      empty.writeBigUInt64BE(BigInt(to - at - 9) + 2n ** 56n, 1)
      empty[0] = 0xec
      film.erase(at + 9, to)
      film.write(at, empty)
    }
    at = to
  }
}
