import type { FastifyRequest } from 'fastify'
import { mediaKeyFromUrl, normalizeMediaKey } from '@/base/media-ref'
import { readMediaCapabilities, readRegionHint, signMedia } from '@/model/media/calls'
import { findReadableFile } from '../chat/conversations'
import { addressOf, openToAnyone } from '../core/access'
import { Allowance } from '../core/allowance'
import { on } from '../core/calls'
import { list, matching, oneOf, optional, readInput } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { isPublicKey } from './media'

/** In ten seconds. A phone asks for 40 at a time, and all families of a school may share one address. */
const MOST_SIGNED = 20_000
/** What a request costs besides. */
const REQUEST_COST = 10

/** Half of a surrogate pair can't stand in an address. */
const wholeCharacters = (max: number) => matching(new RegExp(`^\\P{Surrogate}{0,${max}}$`, 'u'))

const routes: Routes = (app, { db, expiry, media }) => {
  expiry.endBy(() => media.finishRemovals())
  const allowance = new Allowance(MOST_SIGNED, 10_000)

  function maySee({ user }: FastifyRequest, key: string): boolean {
    if (isPublicKey(key)) return true
    return /^chat\//i.test(key) && user !== null && findReadableFile(db, user, { mediaKey: key }) !== undefined
  }

  /**
   * Which of the two media stores is near to the phone. There is no table of addresses here: whoever reaches this
   * server is taken to be where it stands.
   */
  on(app, readRegionHint, openToAnyone, async () => {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
    const isChina = /^Asia\/(Shanghai|Chongqing|Harbin|Urumqi)$/.test(timeZone)
    return { readRegion: isChina ? 'cn' : 'intl', countryCode: isChina ? 'CN' : '', source: 'server' } as const
  })

  /** Files come with a ticket, as into a media store of its own: "/media/upload-init". */
  on(app, readMediaCapabilities, openToAnyone, async () => ({ directUpload: true }))

  on(app, signMedia, openToAnyone, async (request, reply) => {
    const { keys, urls, variant } = readInput(request.body, {
      keys: optional(list(wholeCharacters(1000), { max: 100 })),
      urls: optional(list(wholeCharacters(1000), { max: 100 })),
      variant: optional(oneOf(['full', 'list', 'gallery'])),
    })
    const asked = [...(keys ?? []), ...(urls ?? [])]
    if (allowance.take(String(request.user?.id ?? addressOf(request)), REQUEST_COST + asked.length)) {
      throw new ApiProblem(429, 'RATE_LIMITED', [
        '请求过于频繁，请稍后再试',
        'Too many requests. Please try again later',
      ])
    }
    const items = asked.flatMap(raw => {
      const key = normalizeMediaKey(mediaKeyFromUrl(raw))
      if (!key || !maySee(request, key)) return []
      const { url, expiresAt } = media.sign(key, request, variant ?? 'full')
      reply.header('x-media-expires-at', expiresAt)
      return [{ raw, key, signed: url }]
    })
    return { items }
  })

  app.get<{ Params: { '*': string } }>('/uploads/*', openToAnyone, async (request, reply) => {
    return media.send(await media.verify(request.params['*'], request), reply)
  })
}

export default routes
