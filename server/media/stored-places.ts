import { statSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { defineSetting, type Documents } from '../core/documents'
import { ApiProblem } from '../core/problem'
import { forgetPlaceIn } from './file-kinds'

const StoredPlaces = defineSetting('stored-places', { areForgotten: false })

/** Earlier versions kept each upload as it came. A file that can't be read doesn't keep the others from it. */
export async function forgetStoredPlaces(folder: string, db: Documents): Promise<void> {
  if (db.read(StoredPlaces).areForgotten) return
  let areForgotten = true
  for (const file of await readdir(folder, { recursive: true, withFileTypes: true })) {
    const path = join(file.parentPath, file.name)
    if (!file.isFile() || !statSync(path, { throwIfNoEntry: false })) continue
    await forgetPlaceIn(path, ['the server itself']).catch(error => {
      console.error(`[server] ${path} may still say where it was made. ${error}`)
      // What was refused will be so again. All else, such as a full disk, may be better at the next start.
      if (!(error instanceof ApiProblem)) areForgotten = false
    })
  }
  db.write(StoredPlaces, { areForgotten })
}
