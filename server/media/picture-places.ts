/** A photo without what its camera wrote beside the pixels. Only which side is up stays, and what colours need. */
import { crc32 } from 'node:zlib'

/** Gives nothing for a picture that takes far longer to unfold than its size tells. */
export function withoutPlace(picture: Buffer): Buffer | undefined {
  const start = picture.toString('latin1', 0, 12)
  if (start.startsWith('\xff\xd8\xff')) return cleanJpeg(picture)
  if (start.startsWith('\x89PNG')) return cleanPng(picture)
  return /^RIFF.{4}WEBP/s.test(start) ? cleanWebp(picture) : picture
}

/** What stays moves to the front of the file's own memory, since there may be millions of parts. */
class Kept {
  private length = 0
  private knowsItsSide = false

  constructor(private readonly file: Buffer) {}

  add(from: number, to: number): void {
    this.file.copyWithin(this.length, from, to)
    this.length += Math.min(to, this.file.length) - from
  }

  /** Which side is up, in the place of the notes that tell it. Only the first ones count, and too short ones tell nothing. */
  addSide(from: number, to: number, write: () => Buffer): void {
    if (this.knowsItsSide) return
    this.knowsItsSide = true
    const side = write()
    if (to - from < side.length) return
    side.copy(this.file, this.length)
    this.length += side.length
  }

  get all(): Buffer {
    return this.file.subarray(0, this.length)
  }
}

// --- JPEG ------------------------------------------------------------------------------------------------------------

const [END_OF_IMAGE, START_OF_SCAN, COMMENT] = [0xd9, 0xda, 0xfe]
const EXIF = 'Exif\0\0'

/** A photo that gets sharper as it loads has about ten layers. Each takes as long as the whole picture, and only a few bytes. */
const MAX_LAYERS = 100

/** Other photos and a short film may follow the picture, each with a place of its own. They go with what names them. */
function cleanJpeg(file: Buffer): Buffer | undefined {
  const kept = new Kept(file)
  kept.add(0, 2)
  let layers = 0
  for (let at = nextMark(file, 2), to = at; at < file.length; at = nextMark(file, to)) {
    const mark = file[at + 1]!
    if (mark === END_OF_IMAGE) {
      kept.add(at, at + 2)
      break
    }
    to = at + 2 + (at + 4 <= file.length ? file.readUInt16BE(at + 2) : 0)
    if (mark === START_OF_SCAN) {
      if (++layers > MAX_LAYERS) return undefined
      to = nextMark(file, to)
    }
    const name = file.toString('latin1', at + 4, at + 16)
    const isNote = (mark >= 0xe0 && mark <= 0xef) || mark === COMMENT
    if (!isNote || /^(JFIF\0|ICC_PROFILE|Adobe)/.test(name)) kept.add(at, to)
    else if (name.startsWith(EXIF)) kept.addSide(at, to, () => jpegSegment(onlyOrientation(file.subarray(at + 10, to))))
  }
  return kept.all
}

/** Where the next part begins. Marks without a length belong to the pixels, or mean nothing. */
function nextMark(file: Buffer, from: number): number {
  for (let at = file.indexOf(0xff, from); at >= 0; at = file.indexOf(0xff, at + 1)) {
    const mark = file[at + 1] ?? 0
    if (mark >= 0xc0 && mark !== 0xff && !(mark >= 0xd0 && mark <= 0xd8)) return at
  }
  return file.length
}

function jpegSegment(tiff: Buffer): Buffer {
  const segment = Buffer.concat([Buffer.from(`\xff\xe1\0\0${EXIF}`, 'latin1'), tiff])
  segment.writeUInt16BE(segment.length - 2, 2)
  return segment
}

/** "Exif" is a small TIFF file. */
function onlyOrientation(tiff: Buffer): Buffer {
  const kept = Buffer.from('MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\0\0\0\0\0\0\0', 'latin1')
  kept.writeUInt16BE(orientationIn(tiff), 18)
  return kept
}

function orientationIn(tiff: Buffer): number {
  const isLittle = tiff.toString('latin1', 0, 2) === 'II'
  const short = (at: number) => (at + 2 > tiff.length ? 0 : isLittle ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at))
  const first = tiff.length < 8 ? 0 : isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4)
  for (let entry = first + 2, left = short(first); left > 0 && entry + 12 <= tiff.length; entry += 12, left--) {
    if (short(entry) === 0x0112) return short(entry + 8)
  }
  return 1
}

// --- PNG and WebP ----------------------------------------------------------------------------------------------------

const PNG_PIXELS = /^(IDAT|fcTL|fdAT)$/
/** What tells of the picture's size, colours and movement, each once. */
const PNG_HEAD = /^(IHDR|PLTE|IEND|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|sBIT|bKGD|pHYs|acTL)$/

function cleanPng(file: Buffer): Buffer {
  const kept = new Kept(file)
  kept.add(0, 8)
  const seen = new Set<string>()
  for (let at = 8, to = at; at + 12 <= file.length && !seen.has('IEND'); at = to) {
    to = at + 12 + file.readUInt32BE(at)
    const name = file.toString('latin1', at + 4, at + 8)
    if (name === 'eXIf') kept.addSide(at, to, () => pngChunk(name, onlyOrientation(file.subarray(at + 8, to - 4))))
    const isHead = PNG_HEAD.test(name) && !seen.has(name)
    if (isHead) seen.add(name)
    if (isHead || PNG_PIXELS.test(name)) kept.add(at, to)
  }
  return kept.all
}

function pngChunk(name: string, content: Buffer): Buffer {
  const chunk = Buffer.concat([Buffer.alloc(4), Buffer.from(name), content, Buffer.alloc(4)])
  chunk.writeUInt32BE(content.length, 0)
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), chunk.length - 4)
  return chunk
}

function webpChunk(name: string, content: Buffer): Buffer {
  const head = Buffer.from(`${name}\0\0\0\0`)
  head.writeUInt32LE(content.length, 4)
  return Buffer.concat([head, content])
}

/** Five minutes of a moving picture. Whoever unfolds it begins from the first frame for each of them. */
const MAX_FRAMES = 10_000

function cleanWebp(file: Buffer): Buffer | undefined {
  const kept = new Kept(file)
  kept.add(0, 12)
  let frames = 0
  for (let at = 12, to = at; at + 8 <= file.length; at = to) {
    const length = file.readUInt32LE(at + 4)
    to = at + 8 + length + (length % 2)
    const name = file.toString('latin1', at, at + 4)
    if (name === 'ANMF' && ++frames > MAX_FRAMES) return undefined
    if (/^(VP8[ LX]|ALPH|ANIM|ANMF|ICCP)$/.test(name)) kept.add(at, to)
    else if (name === 'EXIF') {
      const content = file.subarray(at + 8, to)
      const tiff = content.toString('latin1', 0, 6) === EXIF ? content.subarray(6) : content
      kept.addSide(at, to, () => webpChunk(name, onlyOrientation(tiff)))
    }
  }
  const cleaned = kept.all
  cleaned.writeUInt32LE(cleaned.length - 8, 4)
  // The first chunk says whether there is an XMP text.
  if (cleaned.toString('latin1', 12, 16) === 'VP8X') cleaned[20]! &= ~4
  return cleaned
}
