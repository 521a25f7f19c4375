import sharp from 'sharp'
import { expect, test } from 'vitest'
import { openTestServer } from '../core/test-server'
import { demoMediaRef } from '../demo/media'

const { api, services, as } = await openTestServer()
const { media } = services
const sign = (payload: object) => api.inject({ method: 'POST', url: '/media/sign', payload })
const square = (side: number, background: string) =>
  sharp({ create: { width: side, height: side, channels: 3, background } })
    .png()
    .toBuffer()

async function show(key: string, variant: string) {
  const { items } = (await sign({ keys: [key], variant })).json()
  const answer = await api.inject(items[0].signed)
  return { status: answer.statusCode, type: answer.headers['content-type'], data: answer.rawPayload }
}

test('pictures are signed in batches, private ones never', async () => {
  const { key } = demoMediaRef('scenes/school-lake.svg')
  const answer = await sign({ keys: [key, 'private/passports/1.jpg', ''], readRegion: 'cn', variant: 'list' })
  expect(answer.json().items).toEqual([{ key, raw: key, signed: expect.stringContaining('/uploads/demo/scenes/') }])
  expect(Number(answer.headers['x-media-expires-at'])).toBeGreaterThan(Date.now() / 1000)

  const old = answer.json().items[0].signed
  const renewed = (await sign({ urls: [old] })).json().items
  expect(renewed).toMatchObject([{ raw: old, key }])
})

test('lists and galleries get small pictures, a new one when the picture is replaced, none when it is gone', async () => {
  media.put('test/a.png', await square(1000, 'red'))
  const small = await show('test/a.png', 'list')
  expect(small.type).toBe('image/webp')
  expect(await sharp(small.data).metadata()).toMatchObject({ width: 480, height: 480 })
  expect((await show('test/a.png', 'full')).type).toBe('image/png')

  media.put('test/a.png', await square(300, 'blue'))
  expect(await sharp((await show('test/a.png', 'list')).data).metadata()).toMatchObject({ width: 300 })
  media.put(
    'test/timetable.png',
    await sharp(await square(1080, 'red'))
      .resize(1080, 6900, { fit: 'fill' })
      .toBuffer(),
  )
  expect(await sharp((await show('test/timetable.png', 'gallery')).data).metadata()).toMatchObject({ width: 540 })

  media.delete('test/a.png')
  expect((await show('test/a.png', 'list')).status).toBe(404)

  const clip = demoMediaRef('clips/swimming-class.mp4').key
  expect((await show(clip, 'gallery')).type).toBe('video/mp4')
})

test('whoever asks without end is told to wait, and nobody else', async () => {
  const keys = Array.from({ length: 100 }, () => 'demo/a.jpg')
  const answers = await Promise.all(Array.from({ length: 250 }, () => sign({ keys })))
  expect(answers.at(-1)!.json().error).toBe('RATE_LIMITED')
  const other = await api.inject({ method: 'POST', url: '/media/sign', headers: as('parent'), payload: { keys: [] } })
  expect(other.statusCode).toBe(200)
})
