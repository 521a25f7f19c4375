import { randomBytes } from 'node:crypto'
import { mkdirSync, utimesSync, writeFileSync } from 'node:fs'
import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { formOf, openTestServer } from '../core/test-server'

const { api, services, as } = await openTestServer()
const HOME = 'Elm Road 7'

/** As a guest gets it. */
async function sendForReview(kind: 'image' | 'video', file: Buffer): Promise<Buffer> {
  const { headers, ...form } = await formOf(file)
  const url = `/institutions/public/review/${kind}/upload`
  const answer = await api.inject({ ...form, url, headers: { ...headers, ...as('parent') } })
  return (await api.inject(answer.json().url)).rawPayload
}

// --- photos ----------------------------------------------------------------------------------------------------------

const drawn = () =>
  sharp(randomBytes(300), { raw: { width: 10, height: 10, channels: 3 } })
    .resize(64, 32)
    .withIccProfile('p3')
    .withExif({
      IFD0: { ImageDescription: HOME },
      IFD3: { GPSLatitudeRef: 'N', GPSAreaInformation: HOME },
    })
    .withMetadata({ orientation: 6 })
    .withXmp(`<x:xmpmeta xmlns:x="adobe:ns:meta/">${HOME}</x:xmpmeta>`)

test.each([
  ['JPEG', () => drawn().jpeg()],
  ['JPEG in several scans', () => drawn().jpeg({ progressive: true })],
  ['PNG', () => drawn().png()],
  ['WebP', () => drawn().webp()],
])('a photo keeps its pixels, its colours and which side is up, not its place: %s', async (_kind, draw) => {
  const photo = await draw().toBuffer()
  expect(photo.includes(HOME)).toBe(true)
  // Newer phones put a short film behind the picture.
  const seen = await sendForReview('image', Buffer.concat([photo, Buffer.from(HOME)]))
  expect(seen.includes(HOME)).toBe(false)
  expect(await sharp(seen).raw().toBuffer()).toEqual(await sharp(photo).raw().toBuffer())
  expect(await sharp(seen).metadata()).toMatchObject({ orientation: 6, icc: expect.anything() })
})

// --- films -----------------------------------------------------------------------------------------------------------

function box(name: string, ...content: readonly (Buffer | string | readonly number[])[]): Buffer {
  const parts = content.map(part =>
    typeof part === 'string' || Buffer.isBuffer(part)
      ? Buffer.from(part)
      : Buffer.from(Uint32Array.from(part).buffer).swap32(),
  )
  const head = Buffer.from(`    ${name}`, 'latin1')
  head.writeUInt32BE(8 + Buffer.concat(parts).length)
  return Buffer.concat([head, ...parts])
}

function track(kind: string, at: number, sizes: readonly number[]): Buffer {
  const tables = [
    box('stsz', [0, 0, sizes.length, ...sizes]),
    box('stsc', [0, 1, 1, sizes.length, 1]),
    box('stco', [0, 1, at]),
  ]
  const media = box('mdia', box('hdlr', [0, 0], kind, [0, 0, 0]), box('minf', box('stbl', ...tables)))
  return box('trak', media, box('udta', HOME))
}

test('a film keeps picture and sound where they are, and nothing of the way that its camera took', async () => {
  const [start, shown] = [box('ftyp', 'isom'), 'picture and sound']
  const tracks = (at: number) => [track('vide', at, [shown.length]), track('meta', at + shown.length, [4, 6])]
  const film = Buffer.concat([
    start,
    box('mdat', shown, HOME, shown),
    box('moov', ...tracks(start.length + 8), box('udta', HOME), box('meta', HOME)),
    box('uuid', HOME),
  ])
  const seen = await sendForReview('video', film)
  expect(seen.includes(HOME)).toBe(false)
  expect(seen).toHaveLength(film.length)
  expect(seen.subarray(start.length + 8).toString('latin1')).toMatch(new RegExp(`^${shown}\0{10}${shown}`))
  expect(seen.includes('vide')).toBe(true)

  const tags = Buffer.concat([Buffer.from('1254c3678a', 'hex'), Buffer.from(HOME)])
  const halfAnHour = 'a380'.repeat(100_000)
  const webm = Buffer.concat([
    Buffer.from(`1a45dfa38018538067ff${halfAnHour}`, 'hex'),
    tags,
    Buffer.from('1f43b675ffa38173', 'hex'),
  ])
  const seenWebm = await sendForReview('video', webm)
  expect(seenWebm.includes(HOME)).toBe(false)
  expect(seenWebm.subarray(-8)).toEqual(webm.subarray(-8))
})

test('a film that never ends, or has endless parts, holds up nobody', async () => {
  const none = [0, 0, 0]
  const samples = [
    box('stsz', none),
    box('stsc', [0, 1, 1, 0xffffffff, 1]),
    box('stco', [0, 20_000], Buffer.alloc(80_000)),
  ]
  const notes = box('mdia', box('hdlr', [0, 0], 'meta', none), box('minf', box('stbl', ...samples)))
  const endless = Buffer.concat([box('ftyp', 'isom'), box('moov', box('trak', notes))])
  expect((await sendForReview('video', endless)).includes('meta')).toBe(false)

  const { headers, ...form } = await formOf(Buffer.concat([box('ftyp', 'isom'), Buffer.alloc(8_100_000, box('free'))]))
  const url = '/institutions/public/review/video/upload'
  const begunAt = performance.now()
  let answer: { error?: string } | undefined
  void api.inject({ ...form, url, headers: { ...headers, ...as('parent') } }).then(each => (answer = each.json()))
  let longestMs = 0
  while (!answer) {
    const askedAt = performance.now()
    await api.inject('/app/config')
    longestMs = Math.max(longestMs, performance.now() - askedAt)
  }
  expect(answer.error).toBe('NOT_A_VIDEO')
  expect(longestMs).toBeLessThan((performance.now() - begunAt) / 2)
})

test('what an earlier version has stored is cleaned once, and stays the same file for records', async () => {
  const path = services.media.prepare('reviews/old.jpg')
  writeFileSync(path, await drawn().jpeg().toBuffer())
  utimesSync(path, 1000, 1000)
  // Of these, each can't be written.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const name of ['a', 'z']) {
    writeFileSync(services.media.prepare(`reviews/${name}.jpg`), await drawn().jpeg().toBuffer())
    mkdirSync(services.media.prepare(`reviews/${name}.jpg.new`))
  }
  await services.media.forgetStoredPlaces()
  expect(log).toHaveBeenCalledTimes(2)
  expect(services.media.updatedAt('reviews/old.jpg')).toBe(1_000_000)
  const { url } = services.media.sign('reviews/old.jpg', { protocol: 'http', host: 'localhost' } as never)
  expect((await api.inject(url)).rawPayload.includes(HOME)).toBe(false)
})
