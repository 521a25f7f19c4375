import type { FastifyRequest } from 'fastify'
import { mediaKeyFromUrl, normalizeMediaKey } from '@/base/media-ref'
import { findReadableFile } from '../chat/conversations'
import { list, matching, oneOf, optional, readInput } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { isPrivateKey } from './media'

/** A phone asks five times a second at most. */
const SIGNINGS_A_SECOND = 100

function countSignings(): (caller: number | string) => boolean {
  let second = 0
  const counts = new Map<number | string, number>()
  return caller => {
    const now = Math.floor(Date.now() / 1000)
    if (now !== second) counts.clear()
    second = now
    const count = (counts.get(caller) ?? 0) + 1
    counts.set(caller, count)
    return count > SIGNINGS_A_SECOND
  }
}

/** Half of a surrogate pair can't stand in an address. */
const wholeCharacters = (max: number) => matching(new RegExp(`^\\P{Surrogate}{0,${max}}$`, 'u'))

const routes: Routes = (app, { db, media }) => {
  const isTooMuch = countSignings()

  /** What was sent in a chat is for its readers. A smaller copy comes only with the address of its picture. */
  function maySee({ user }: FastifyRequest, key: string): boolean {
    if (isPrivateKey(key) || /^thumbnails\//i.test(key)) return false
    return !/^chat\//i.test(key) || (user !== null && findReadableFile(db, user, { mediaKey: key }) !== undefined)
  }

  /**
   * Which of the two media stores is near to the phone. There is no table of addresses here: whoever reaches this
   * server is taken to be where it stands.
   */
  app.get('/media/region-hint', async () => {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
    const isChina = /^Asia\/(Shanghai|Chongqing|Harbin|Urumqi)$/.test(timeZone)
    return { readRegion: isChina ? 'cn' : 'intl', countryCode: isChina ? 'CN' : '', source: 'server' }
  })

  /** Files come with a ticket, as into a media store of its own: "/media/upload-init". */
  app.get('/media/capabilities', async () => ({ directUpload: true }))

  app.post('/media/sign', async (request, reply) => {
    if (isTooMuch(request.user?.id ?? request.ip)) {
      throw new ApiProblem(429, 'RATE_LIMITED', [
        '请求过于频繁，请稍后再试',
        'Too many requests. Please try again later',
      ])
    }
    const { keys, urls, variant } = readInput(request.body, {
      keys: optional(list(wholeCharacters(1000), { max: 100 })),
      urls: optional(list(wholeCharacters(4000), { max: 1000 })),
      variant: optional(oneOf(['full', 'list', 'gallery'])),
    })
    const items = [...(keys ?? []), ...(urls ?? [])].flatMap(raw => {
      const key = normalizeMediaKey(mediaKeyFromUrl(raw))
      if (!key || !maySee(request, key)) return []
      const { url, expiresAt } = media.sign(key, request, variant ?? 'full')
      reply.header('x-media-expires-at', expiresAt)
      return [{ raw, key, signed: url }]
    })
    return { items }
  })

  app.get<{ Params: { '*': string } }>('/uploads/*', async (request, reply) => {
    return media.send(await media.verify(request.params['*'], request), reply)
  })
}

export default routes
