/*
 * Sends a real clip through the upload routes of a test server, first to see what is refused at
 * each step and then to follow one video until it is published. Both tests use the same server and
 * the same school, so what one leaves behind is there for the next.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { formOf, openTestServer } from '../core/test-server'
import type { demoAccounts } from '../demo/accounts'
import { readContent } from './institution-contents'

const { api, services, as } = await openTestServer()
const clip = readFileSync('server/demo/media/clips/school-tour.mp4')
const OWN = '/merchant/institutions/125'

/**
 * The fields of the answer are spread after the status code, so a field named status at its top
 * level would replace the code.
 */
async function post(url: string, payload: object, caller: keyof typeof demoAccounts = 'merchant') {
  const answer = await api.inject({ method: 'POST', url, headers: as(caller), payload })
  return { status: answer.statusCode, ...answer.json() }
}

async function send(uploadId: number, file: Buffer): Promise<number> {
  const form = await formOf(file, { uploadId: String(uploadId) })
  const headers = { ...form.headers, ...as('merchant') }
  return (await api.inject({ ...form, url: `${OWN}/gallery-video/upload-whole`, headers })).statusCode
}

const announce = (base = OWN, fileSize = clip.length) =>
  post(`${base}/gallery-video/upload-init`, { fileSize, writeRegion: 'cn' })

test('only the announced video is taken, for an own school, from the one who announced it', async () => {
  expect((await announce('/merchant/institutions/101')).status).toBe(403)
  expect((await announce('/admin/institutions/125')).status).toBe(403)
  // One byte more than 500 × 1024 × 1024 = 524,288,000.
  expect((await announce(OWN, 524_288_001)).status).toBe(413)

  const { uploadId } = await announce()
  const complete = (more: object) => post(`${OWN}/gallery-video/upload-complete`, { uploadId, ...more })
  // Nothing has been sent yet, so there is no file to confirm.
  expect((await complete({})).status).toBe(410)
  // The text fails as a video and the first 99 bytes fail on size. Neither uses the upload up,
  // which is why the whole clip is still taken next.
  expect([await send(uploadId, Buffer.from('text')), await send(uploadId, clip.subarray(0, 99))]).toEqual([400, 410])
  expect(await send(uploadId, clip)).toBe(200)
  // An administrator may edit this school, but did not announce this upload.
  expect((await post('/admin/institutions/125/gallery-video/upload-complete', { uploadId }, 'admin')).status).toBe(410)
  expect((await complete({ durationSec: 300.5 })).status).toBe(400)
  expect((await complete({ posterRefAuto: { key: 'private/passports/1.jpg' } })).status).toBe(403)
})

test('a video that is handed in while it is processed reaches families ready', async () => {
  const { uploadId } = await announce()
  await send(uploadId, clip)
  const { galleryIntroVideo } = await post(`${OWN}/gallery-video/upload-complete`, { uploadId, durationSec: 11 })
  expect(galleryIntroVideo).toMatchObject({ status: 'processing', videoRef720: null })

  // The content carries the video just as the editor got it, still 'processing' and without a file
  // to play.
  const content = { nameZh: '新校', galleryIntroVideo, galleryTagVideos: { 相册: galleryIntroVideo } }
  await api.inject({ method: 'PUT', url: `${OWN}/draft`, headers: as('merchant'), payload: { content } })
  await post(`${OWN}/submit`, {})
  await post('/admin/institutions/125/approve', {}, 'admin')
  const video = readContent(services.db, 125, 'published')!.galleryTagVideos!.相册!
  // Ready although the content said otherwise, because the confirmed upload holds the finished
  // video under the same fileBase.
  expect(video.status).toBe('ready')
  expect(services.media.updatedAt(video.videoRef720!.key)).toBeGreaterThan(0)
})
