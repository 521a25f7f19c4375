/** Has the covers of long lists signed ahead, a few at a time, so that the signer is free for what is on screen. */
import { toRecord, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { normalizeMediaKey, type MediaRef } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { peekSignedMediaUrl, seedMediaDisplayMemo } from '@/media/cache/display-memo'
import { isMediaSignCoolingDown, type SignAnswer } from '@/media/signing/sign-requests'
import { getRememberedSignedUrl, signMediaKeys } from '@/media/signing/signed-urls'
import { resolveInstitutionCoverRef, type InstitutionVersions } from '@/model/gallery/cover'

/**
 * Twenty-four covers make five chunks of 5, 5, 5, 5 and 4, so a full run waits four times, 4.8
 * seconds in all, besides the signing itself.
 */
const MAX_COVERS = 24
const CHUNK_SIZE = 5
const CHUNK_PAUSE_MS = 1200
const COOL_DOWN_MS = 15_000

/**
 * Shared by all runs: a passing failure in one run also holds back those queued behind it.
 */
let coolDownEnd = 0
let lastRun: Promise<unknown> = Promise.resolve()

/** Never rejects. Runs follow one another. */
export function prefetchInstitutionCoverSignatures(institutions: readonly InstitutionVersions[]): Promise<SignAnswer> {
  // A run picks its covers only when its turn comes, so what the run before has signed is left
  // out. Were one run to reject, the callbacks of all later ones would be skipped, which is why a
  // failed chunk is caught further down.
  const run = lastRun.then(() => prefetchInstitutionCoverChunks(institutions))
  lastRun = run
  return run
}

async function prefetchInstitutionCoverChunks(institutions: readonly InstitutionVersions[]): Promise<SignAnswer> {
  const isPaused = () => Date.now() < coolDownEnd || isMediaSignCoolingDown()
  if (isPaused()) return { items: [], skipped: 'cooldown' }
  const covers = unsignedCovers(institutions)
  const items: SignAnswer['items'] = []
  for (let start = 0; start < covers.length; start += CHUNK_SIZE) {
    if (start > 0) await sleepMs(CHUNK_PAUSE_MS)
    // Asked again for each chunk, since a cool-down may have begun with the last failure or during
    // the pause. What was signed until then is still returned.
    if (isPaused()) break
    const chunk = covers.slice(start, start + CHUNK_SIZE)
    try {
      const answer = await signMediaKeys(chunk, { variant: 'list' })
      seedMediaDisplayMemo(answer.items, chunk, 'list')
      items.push(...answer.items)
    } catch (error) {
      // After other errors the next chunk still gets its try.
      if (isTransientSignError(error)) coolDownEnd = Date.now() + COOL_DOWN_MS
      writeLogLine('warn', 'admin-inst-list', 'cover prefetch chunk failed', error)
    }
  }
  return { items }
}

function unsignedCovers(institutions: readonly InstitutionVersions[]): MediaRef[] {
  const covers = new Map<string, MediaRef>()
  for (const institution of institutions) {
    const cover = resolveInstitutionCoverRef(institution)
    const key = normalizeMediaKey(cover?.key)
    const isKnown = peekSignedMediaUrl(cover, { variant: 'list' }) || getRememberedSignedUrl(key, 'list')
    // The first cover with a key wins, and the map keeps the order of the list. The cut to 24
    // comes after this filter, so known covers use up no places.
    if (cover && key && !isKnown && !covers.has(key)) covers.set(key, cover)
  }
  return [...covers.values()].slice(0, MAX_COVERS)
}

/** Whether the same request may succeed in a while: the server was busy, or couldn't be reached. */
function isTransientSignError(error: unknown): boolean {
  const { message, statusCode } = toRecord(error)
  // An error without a status counts as 0 and so as passing. With a 403 only the message can make
  // it so.
  const status = Number(statusCode ?? 0)
  return status <= 0 || status === 429 || status >= 500 || /过于频繁|RATE_LIMITED|^签名失败$/.test(toText(message))
}
