/**
 * How elements and players find local files. The worker serves each file at its path; where none can run (at an
 * insecure address), each has an object URL.
 */
import { startWorker } from '../worker/connection'
import { addressOf, localPathOf } from './file-paths'
import { fileTable, type StoredFile } from './file-table'

const objectUrls = new Map<string, string>()
let allKnown = false

/** The full address of a local file; anything else comes back as it is. */
export function fileUrl(path: string): string {
  const key = localPathOf(path)
  return key ? (objectUrls.get(key) ?? addressOf(key)) : path
}

/** Settles when the files can be shown, which takes a moment at the very first start. */
export async function showFiles(changed: readonly StoredFile[], removed: readonly string[] = []): Promise<void> {
  if (!(await startWorker())) showByObjectUrls(changed, removed)
}

/** Also for what the worker can't find. */
export function showByObjectUrls(changed: readonly StoredFile[], removed: readonly string[] = []): void {
  for (const key of [...removed, ...changed.map(file => file.key)]) {
    URL.revokeObjectURL(objectUrls.get(key) ?? '')
    objectUrls.delete(key)
  }
  for (const { key, data } of changed) objectUrls.set(key, URL.createObjectURL(data))
}

/**
 * From now on pictures, sounds and videos on the screen also load from sources that the browser alone does not find:
 * "file://_doc/…", paths shown before the worker serves the page, and any path where no worker runs.
 */
export function correctSources(): void {
  const known = startWorker()
    .then(async served => served || showFiles(await fileTable.all()))
    .catch(console.warn)
    .then(() => (allKnown = true))
  addEventListener(
    'error',
    event => {
      const element = event.target
      if (!(element instanceof HTMLImageElement || element instanceof HTMLMediaElement)) return
      const source = element.getAttribute('src') ?? ''
      if (!localPathOf(source) || (allKnown && fileUrl(source) === element.src)) return
      event.stopImmediatePropagation()
      void known.then(() => element.getAttribute('src') === source && (element.src = fileUrl(source)))
    },
    true,
  )
}
