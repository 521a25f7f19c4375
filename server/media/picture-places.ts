/** A photo without what its camera wrote beside the pixels. Only which side is up stays, and what colours need. */
import { crc32 } from 'node:zlib'
import { ApiProblem } from '../core/problem'

export function withoutPlace(picture: Buffer): Buffer {
  const start = picture.toString('latin1', 0, 12)
  if (start.startsWith('\xff\xd8\xff')) return cleanJpeg(picture)
  if (start.startsWith('\x89PNG')) return cleanPng(picture)
  return /^RIFF.{4}WEBP/s.test(start) ? cleanWebp(picture) : picture
}

/** A real picture has some hundreds. Whoever makes one of millions must not hold up the server. */
const MOST_PARTS = 20_000

function refuseTooMany(parts: readonly Buffer[]): void {
  if (parts.length > MOST_PARTS)
    throw new ApiProblem(400, 'NOT_AN_IMAGE', ['请选择图片（JPG、PNG 或 WebP）', 'Choose a picture (JPG, PNG or WebP)'])
}

// --- JPEG ------------------------------------------------------------------------------------------------------------

const [END_OF_IMAGE, START_OF_SCAN, COMMENT] = [0xd9, 0xda, 0xfe]
const EXIF = 'Exif\0\0'

/** Other photos and a short film may follow the picture, each with a place of its own. They go with what names them. */
function cleanJpeg(file: Buffer): Buffer {
  const kept = [file.subarray(0, 2)]
  let at = 2
  while (at + 4 <= file.length && file[at] === 0xff) {
    refuseTooMany(kept)
    const mark = file[at + 1]!
    if (mark === END_OF_IMAGE) return Buffer.concat([...kept, file.subarray(at, at + 2)])
    if (mark === 0xff) {
      // Any number of these may stand before a mark.
      at++
      continue
    }
    const end = at + 2 + file.readUInt16BE(at + 2)
    if (end < at + 4 || end > file.length) break
    const next = mark === START_OF_SCAN ? endOfScan(file, end) : end
    kept.push(cleanSegment(mark, file.subarray(at, next)))
    at = next
  }
  return Buffer.concat([...kept, file.subarray(at)])
}

function cleanSegment(mark: number, segment: Buffer): Buffer {
  const isNote = (mark >= 0xe0 && mark <= 0xef) || mark === COMMENT
  const name = segment.toString('latin1', 4, 16)
  if (!isNote || /^(JFIF\0|ICC_PROFILE|Adobe)/.test(name)) return segment
  if (!name.startsWith(EXIF)) return Buffer.alloc(0)
  const exif = Buffer.concat([Buffer.from(`\xff\xe1\0\0${EXIF}`, 'latin1'), onlyOrientation(segment.subarray(10))])
  exif.writeUInt16BE(exif.length - 2, 2)
  return exif
}

function endOfScan(file: Buffer, from: number): number {
  for (let at = file.indexOf(0xff, from); at >= 0; at = file.indexOf(0xff, at + 1)) {
    const next = file[at + 1] ?? 0
    const isOfScan = next === 0 || (next >= 0xd0 && next <= 0xd7)
    if (!isOfScan) return at
  }
  return file.length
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

/** Those with a capital are the picture itself; the others are its colours, its size and its movement. */
const PNG_CHUNKS = /^([A-Z]|tRNS|gAMA|cHRM|sRGB|iCCP|cICP|sBIT|bKGD|pHYs|acTL|fcTL|fdAT)/

function cleanPng(file: Buffer): Buffer {
  const kept = [file.subarray(0, 8)]
  let at = 8
  while (at + 12 <= file.length) {
    refuseTooMany(kept)
    const end = at + 12 + file.readUInt32BE(at)
    const name = file.toString('latin1', at + 4, at + 8)
    if (PNG_CHUNKS.test(name)) kept.push(file.subarray(at, end))
    else if (name === 'eXIf') kept.push(pngChunk(name, onlyOrientation(file.subarray(at + 8, end - 4))))
    at = end
    if (name === 'IEND') break
  }
  return Buffer.concat(kept)
}

function pngChunk(name: string, content: Buffer): Buffer {
  const chunk = Buffer.concat([Buffer.alloc(4), Buffer.from(name), content, Buffer.alloc(4)])
  chunk.writeUInt32BE(content.length, 0)
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), chunk.length - 4)
  return chunk
}

function cleanWebp(file: Buffer): Buffer {
  const kept: Buffer[] = [file.subarray(0, 12)]
  for (let at = 12; at + 8 <= file.length;) {
    refuseTooMany(kept)
    const length = file.readUInt32LE(at + 4)
    const end = at + 8 + length + (length % 2)
    const name = file.toString('latin1', at, at + 4)
    if (/^(VP8[ LX]|ALPH|ANIM|ANMF|ICCP)$/.test(name)) kept.push(file.subarray(at, end))
    else if (name === 'EXIF') {
      const content = file.subarray(at + 8, end)
      const exif = onlyOrientation(content.toString('latin1', 0, 6) === EXIF ? content.subarray(6) : content)
      kept.push(Buffer.from('EXIF\0\0\0\0'), exif)
      kept.at(-2)!.writeUInt32LE(exif.length, 4)
    }
    at = end
  }
  const cleaned = Buffer.concat(kept)
  cleaned.writeUInt32LE(cleaned.length - 8, 4)
  // The first chunk says whether there is an XMP text.
  if (cleaned.toString('latin1', 12, 16) === 'VP8X') cleaned[20]! &= ~4
  return cleaned
}
