/** Smaller copies of pictures: made when they are first asked for, then kept beside them. */
import { mkdir, rename, stat, utimes } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { scaleToFit } from '@/base/picture-size'
import { oneAtATime } from '../core/one-at-a-time'
import { MAX_PIXELS } from './file-kinds'

/** Pixels of the longer side, but of a long picture. */
const SIDES = { list: 480, gallery: 960 }

type ThumbnailKind = keyof typeof SIDES

/** Larger pictures take turns, since each may need hundreds of megabytes while it is unfolded. */
const LARGE_PIXELS = 8_000_000
const inTurn = oneAtATime()
/** The others go two at a time: Node.js has four threads for all such work, and every file and answer needs one of them. */
const smallInTurn = [oneAtATime(), oneAtATime()]

const underWay = new Map<string, Promise<void>>()

function keyOf(key: string, kind: ThumbnailKind): string {
  return `thumbnails/${kind}/${key}.webp`
}

export function thumbnailKeysOf(key: string): string[] {
  return [keyOf(key, 'list'), keyOf(key, 'gallery')]
}

/** Gives the key of the copy; for what is no picture, the key itself. */
export async function thumbnailOf(folder: string, key: string, kind: ThumbnailKind): Promise<string> {
  const copy = keyOf(key, kind)
  const path = join(folder, copy)
  const making = underWay.get(path) ?? make(join(folder, key), path, SIDES[kind]).finally(() => underWay.delete(path))
  underWay.set(path, making)
  return making.then(
    () => copy,
    () => key,
  )
}

async function make(picture: string, path: string, side: number): Promise<void> {
  const { mtime } = await stat(picture)
  // The copy carries the time of its picture, so that a replaced picture gets a new one.
  if ((await stat(path).catch(() => null))?.mtime.getTime() === mtime.getTime()) return
  await mkdir(dirname(path), { recursive: true })
  const { width, height } = await sharp(picture, { limitInputPixels: false }).metadata()
  const longer = Math.max(1, Math.round(Math.max(width, height) * scaleToFit(width, height, { longestSide: side })))
  const smaller = { width: longer, height: longer, fit: 'inside' } as const
  const shrink = () =>
    sharp(picture, { limitInputPixels: MAX_PIXELS }).autoOrient().resize(smaller).webp().toFile(`${path}.new`)
  await (width * height > LARGE_PIXELS ? inTurn : smallInTurn.reverse()[0]!)(shrink)
  await utimes(`${path}.new`, mtime, mtime)
  await rename(`${path}.new`, path)
}
