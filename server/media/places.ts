/** Photos and films of phones say where they were taken, mostly at a family's home. Nobody else is to read that. */
import { closeSync, openSync, readFileSync, readSync, renameSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { defineSetting, type Documents } from '../core/documents'
import { forgetPlaceInFilm } from './film-places'
import { withoutPlace } from './picture-places'

/** Pixels and sound stay as they came. */
export function forgetPlace(path: string): void {
  if (!isPicture(path)) return forgetPlaceInFilm(path)
  const picture = readFileSync(path)
  const cleaned = withoutPlace(picture)
  if (cleaned.equals(picture)) return
  // A crash must not leave half of it.
  writeFileSync(`${path}.new`, cleaned)
  renameSync(`${path}.new`, path)
}

function isPicture(path: string): boolean {
  const file = openSync(path, 'r')
  const start = Buffer.alloc(4)
  readSync(file, start)
  closeSync(file)
  return /^(\xff\xd8\xff|\x89PNG|RIFF)/.test(start.toString('latin1'))
}

const StoredPlaces = defineSetting('stored-places', { areForgotten: false })

/** Earlier versions kept each upload as it came. */
export async function forgetStoredPlaces(folder: string, db: Documents): Promise<void> {
  if (db.read(StoredPlaces).areForgotten) return
  for (const file of await readdir(folder, { recursive: true, withFileTypes: true })) {
    const path = join(file.parentPath, file.name)
    const before = file.isFile() && statSync(path, { throwIfNoEntry: false })
    if (!before) continue
    forgetPlace(path)
    // Records and smaller copies know their file by its time.
    utimesSync(path, before.atime, before.mtime)
    await setImmediate()
  }
  db.write(StoredPlaces, { areForgotten: true })
}
