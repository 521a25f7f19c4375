/** Photos and films of phones say where they were taken, mostly at a family's home. Nobody else is to read that. */
import { closeSync, openSync, readFileSync, readSync, renameSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { forgetPlaceInFilm } from './film-places'
import { withoutPlace } from './picture-places'

/** Pixels and sound stay as they came, and so does the file's time. False for what would keep its readers busy. */
export function forgetPlace(path: string): boolean {
  const { atime, mtime, mtimeMs } = statSync(path)
  if (!isPicture(path)) {
    const isDone = forgetPlaceInFilm(path)
    utimesSync(path, atime, mtime)
    return isDone
  }
  const cleaned = withoutPlace(readFileSync(path))
  if (!cleaned) return false
  // A crash must not leave half of it.
  writeFileSync(`${path}.new`, cleaned)
  utimesSync(`${path}.new`, atime, mtime)
  // Meanwhile it may have been deleted, or another one has taken its place.
  if (statSync(path).mtimeMs === mtimeMs) renameSync(`${path}.new`, path)
  return true
}

function isPicture(path: string): boolean {
  const file = openSync(path, 'r')
  const start = Buffer.alloc(4)
  readSync(file, start)
  closeSync(file)
  return /^(\xff\xd8\xff|\x89PNG|RIFF)/.test(start.toString('latin1'))
}
