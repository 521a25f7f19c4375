import { parseMediaRef, type MediaRegion, type MediaValue } from '@/base/media-ref'
import { resolveMediaDisplayUrl } from '../cache/display'
import { forgetSignedMediaUrl } from '../cache/display-memo'

/**
 * Where a video can be played from, the cheapest first: a copy on this phone or a known address, addresses signed anew
 * in every region, and a download when there is no address at all. The next one is looked for only when the player
 * asks for it.
 */
export async function* videoSources(video: MediaValue, readRegion?: MediaRegion): AsyncGenerator<string> {
  const ref = parseMediaRef(video)
  const otherRegion = readRegion && (readRegion === 'cn' ? 'intl' : 'cn')
  const attempts: Parameters<typeof resolveMediaDisplayUrl>[1][] = [
    { readRegion },
    { readRegion, force: true },
    ...(otherRegion ? [{ force: true }, { readRegion: otherRegion, force: true } as const] : []),
    { readRegion, requireLocal: true },
  ]
  const given = new Set<string>()
  for (const [at, options] of attempts.entries()) {
    if (options?.requireLocal && given.size > 0) return
    if (ref && options?.force) forgetSignedMediaUrl(ref)
    // An address that a record holds may have expired; only its reference can be signed anew.
    const value = at > 0 && ref ? ref : video
    const source = await resolveMediaDisplayUrl(value, options).catch(() => '')
    if (!source || given.has(source)) continue
    given.add(source)
    yield source
  }
}
