/** Files that the API server gives only to their owner and to staff, such as passports and proofs. */
import { downloadPrivateApiFile } from '@/api/request'
import { toText } from '@/base/fields'
import { renewExpiringToken } from '@/session/auth-request'
import { getSessionGeneration } from '@/session/session-store'

/** Local files by path. The next account on this phone must not see them. */
let files = new Map<string, string>()
let generation = getSessionGeneration()

function filesOfSession(): Map<string, string> {
  if (generation !== getSessionGeneration()) files = new Map()
  generation = getSessionGeneration()
  return files
}

function isPrivateUploadPath(path: string): boolean {
  return /^\/(user|admin|merchant)\//.test(path.trim())
}

/** Gives the path of a temporary file. */
export async function downloadPrivateMedia(path: string): Promise<string> {
  await renewExpiringToken()
  return downloadPrivateApiFile(path)
}

/** Gives a local file for each private path, "" for one that can't be had. Other paths are left out. */
export async function resolvePrivateMediaTemps(paths: readonly unknown[]): Promise<Record<string, string>> {
  const known = filesOfSession()
  const wanted = [...new Set(paths.map(toText))].filter(isPrivateUploadPath)
  const found = wanted.map(async path => {
    const file = known.get(path) ?? (await downloadPrivateMedia(path).catch(() => ''))
    if (file) known.set(path, file)
    return [path, file]
  })
  return Object.fromEntries(await Promise.all(found))
}
