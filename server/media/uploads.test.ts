/*
 * Drives uploads through one test server whose database and media store are shared by all the
 * tests, so what one of them writes is still there for the next. Most requests are injected
 * without a network. JSON goes through one helper and forms through another, and both give back
 * the parsed body, so refusals are recognised by its `error` and not by the status. Chunked videos
 * are announced, sent in order and then completed. The later tests turn to costly images,
 * unfinished requests, and the room an account has.
 */
import { createHash, randomBytes } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { request, type IncomingMessage } from 'node:http'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { newUser, Users } from '../account/records'
import { MEGABYTE } from '../core/storage-bounds'
import { formOf, openTestServer } from '../core/test-server'
import { Reviews } from '../reviews/records'
import { SystemSettings } from '../system-settings/records'
import { CHUNK_BYTES } from './video-uploads'

const { api, services, as } = await openTestServer()
// A family may send one video a minute, and these tests send several.
services.db.write(SystemSettings, { ...services.db.read(SystemSettings), csImgLimitsEnabled: false })
/**
 * Has to be a real picture, because the server looks at the content: `newVideo` bytes sent to the
 * same place come back as NOT_AN_IMAGE.
 */
const jpeg = await sharp({ create: { width: 8, height: 8, channels: 3, background: 'red' } })
  .jpeg()
  .toBuffer()

type Caller = Parameters<typeof as>[0]

async function post(url: string, payload: object, caller: Caller = 'parent') {
  const answer = await api.inject({ method: 'POST', url, headers: as(caller), payload })
  return answer.json()
}

/**
 * Without a caller the request carries no sign-in at all. Ticket URLs work that way, while the
 * API's own form answers UNAUTHORIZED.
 */
async function send(url: string, content: Buffer, fields = {}, caller?: Caller) {
  const { headers, ...form } = await formOf(content, fields)
  const answer = await api.inject({ ...form, url, headers: { ...headers, ...(caller && as(caller)) } })
  return answer.json()
}

/** Random, but for a head that tells of a video. */
function newVideo(size: number): Buffer {
  // The mark fills bytes 4 to 11, so `size` must be at least 12. The rest is random, which gives
  // two videos of equal size different hashes.
  const video = randomBytes(size)
  video.write('ftypisom', 4)
  return video
}

/**
 * Must agree with what the server computes from the stored file, or completing drops the upload.
 * Hashes the first and last 524,288 bytes, then the length as text. The two slices overlap in a
 * short video: one of 1000 bytes goes in whole, twice, followed by "1000".
 */
function hashOf(video: Buffer): string {
  const ends = [video.subarray(0, 524_288), video.subarray(-524_288), String(video.length)]
  return `v1:${ends.reduce((hash, part) => hash.update(part), createHash('md5')).digest('hex')}:${video.length}`
}

async function conversationOf(caller: Caller): Promise<string> {
  const answer = await api.inject({ url: '/cs/conversation/mine', headers: as(caller) })
  return `/cs/conversations/${answer.json().conversation.id}/messages`
}

test('a ticket lets one file in, of its kind and by those who may', async () => {
  const ticket = await post('/media/upload-init', { kind: 'review-image', ext: '.jpg' })
  // A refused file does not use up the ticket: the same URL still takes the JPEG on the next line,
  // and only after that success is it spent.
  expect((await send(ticket.uploadUrl, newVideo(100))).error).toBe('NOT_AN_IMAGE')
  expect(await send(ticket.uploadUrl, jpeg)).toEqual({})
  expect((await send(ticket.uploadUrl, jpeg)).error).toBe('FORBIDDEN')
  expect((await send(`${ticket.uploadUrl}x`, jpeg)).error).toBe('FORBIDDEN')
  expect((await api.inject(ticket.url)).rawPayload).toEqual(jpeg)

  const gallery = { kind: 'inst-gallery', ext: '' }
  expect((await post('/media/upload-init', gallery)).error).toBe('FORBIDDEN')
  // The extension was announced as empty, yet the key gets one.
  expect((await post('/media/upload-init', gallery, 'merchant')).objectKey).toMatch(/\.jpg$/)
})

test('a form to the API does the same, for the same people', async () => {
  const { url } = await send('/merchant/institutions/image/upload', jpeg, { purpose: 'gallery' }, 'merchant')
  expect((await api.inject(url)).rawPayload).toEqual(jpeg)
  expect((await send('/merchant/institutions/image/upload', jpeg, {}, 'parent')).error).toBe('FORBIDDEN')
  // Nobody is signed in here, hence UNAUTHORIZED. The parent above is known but lacks the role,
  // hence FORBIDDEN.
  expect((await send('/institutions/public/review/image/upload', jpeg)).error).toBe('UNAUTHORIZED')
})

test('a video goes on where it broke off, and arrives as it was', async () => {
  const messages = await conversationOf('parent')
  // 2,621,440 bytes make two full pieces and a last one of 524,288, so the end of the file does
  // not fall on the edge of a piece.
  const video = newVideo(2.5 * CHUNK_BYTES)
  const announced = { fileSize: video.length, contentHash: hashOf(video), ext: '.mp4', asAgent: '0', locale: 'en' }
  const { uploadId, chunkSize } = await post(`${messages}/video/upload-init`, announced)
  // `subarray` stops at the end of the video, so the last piece needs no special case. The offset
  // travels as text because it is a form field.
  const sendChunk = (at: number, caller: Caller = 'parent') =>
    send(
      `${messages}/video/upload-chunk`,
      video.subarray(at, at + chunkSize),
      { uploadId, chunkOffset: String(at) },
      caller,
    )
  expect(await sendChunk(0)).toEqual({ receivedBytes: chunkSize })
  // The server holds 1,048,576 bytes and is offered offset 0. It writes nothing and tells how far
  // it has got, so that the phone can go on from there.
  expect(await sendChunk(0)).toMatchObject({ error: 'CHUNK_ORDER', receivedBytes: chunkSize })
  // An upload is looked up by its id together with the account that began it, so even an agent
  // cannot add to it.
  expect((await sendChunk(chunkSize, 'agent')).error).toBe('UPLOAD_SESSION')

  // An old `uploadId` counts only along with the hash it was begun with. Another hash starts from
  // 0, and the first upload keeps its piece meanwhile.
  const other = { ...announced, contentHash: hashOf(newVideo(video.length)), uploadId }
  expect(await post(`${messages}/video/upload-init`, other)).toMatchObject({ uploadedBytes: 0 })
  expect(await post(`${messages}/video/upload-init`, { ...announced, uploadId })).toMatchObject({
    uploadId,
    uploadedBytes: chunkSize,
  })
  await sendChunk(chunkSize)
  expect(await sendChunk(2 * chunkSize)).toEqual({ receivedBytes: video.length })

  const complete = () => post(`${messages}/video/upload-complete`, { uploadId, asAgent: '0' })
  const { message } = await complete()
  expect(message).toMatchObject({ type: 'video', senderRole: 'user', senderNick: '林晓雯' })
  // Compares to a boolean, so a failure does not print megabytes of differing bytes.
  expect(readFileSync(services.media.prepare(message.imageUrl.key)).equals(video)).toBe(true)
  expect((await complete()).message.id, 'an answer that was lost').toBe(message.id)

  const mediaKey = message.imageUrl.key
  // The same size and hash from the same person now need no upload: the answer names the stored
  // file at once.
  expect(await post(`${messages}/video/upload-init`, announced)).toEqual({ instant: true, mediaKey })
  const again = await post(`${messages}/media-reuse`, { type: 'video', mediaKey, asAgent: false })
  expect(again.message).toMatchObject({ imageUrl: { key: mediaKey } })
  // Knowing the key is not enough. The merchant can neither reuse the parent's video nor learn
  // from the check that it exists.
  const stranger = await conversationOf('merchant')
  expect(await post(`${stranger}/media-reuse`, { type: 'video', mediaKey, asAgent: false }, 'merchant')).toMatchObject({
    error: 'MEDIA_REUSE_STALE',
  })
  expect((await post('/cs/media/check', announced, 'merchant')).exists).toBe(false)
})

test('whatever a phone sends again under the same name arrives once', async () => {
  const messages = await conversationOf('parent')
  const voice = Buffer.concat([Buffer.from('RIFF    WAVEfmt '), Buffer.alloc(40)])
  const video = newVideo(1000)
  // The name doubles as `clientMsgId`. Both image entries share one, so the form and the base64
  // route have to lead to the same message.
  const tries: [name: string, attempt: (clientMsgId: string) => Promise<{ message: { id: number } }>][] = [
    ['text', clientMsgId => post(messages, { content: 'a', clientMsgId })],
    ['card', clientMsgId => post(messages, { type: 'card', title: 'a', recordType: 'hub', clientMsgId })],
    ['image', clientMsgId => send(`${messages}/image`, jpeg, { clientMsgId }, 'parent')],
    // For networks that let no form through.
    ['image', clientMsgId => post(`${messages}/image-json`, { imageBase64: jpeg.toString('base64'), clientMsgId })],
    ['audio', clientMsgId => send(`${messages}/audio`, voice, { clientMsgId, durationSec: '1' }, 'parent')],
    ['video', clientMsgId => send(`${messages}/video`, video, { clientMsgId, contentHash: hashOf(video) }, 'parent')],
  ]
  const ids = new Map<string, number>()
  // Twelve attempts under five names. The first under a name has nothing to compare with and
  // passes against itself; later ones must give the remembered id.
  for (const [name, attempt] of [...tries, ...tries]) {
    const { message } = await attempt(name)
    expect(message.id, name).toBe(ids.get(name) ?? message.id)
    ids.set(name, message.id)
  }
  // Guards against the opposite mistake, in which different names would all give one message.
  expect(new Set(ids.values()).size).toBe(5)
})

test('a video that is not what was announced has to come again', async () => {
  const messages = await conversationOf('parent')
  const video = newVideo(1000)
  // The hash is that of another video of equal length, so the size check passes and the
  // fingerprint alone decides.
  const announced = { fileSize: video.length, contentHash: hashOf(newVideo(1000)), asAgent: '0' }
  const { uploadId } = await post(`${messages}/video/upload-init`, announced)
  await send(`${messages}/video/upload-chunk`, video, { uploadId, chunkOffset: '0' }, 'parent')
  expect((await post(`${messages}/video/upload-complete`, { uploadId, asAgent: '0' })).error).toBe('UPLOAD_SESSION')
  // The failed completion has dropped the upload, so its id cannot be resumed and a new one is
  // given.
  expect((await post(`${messages}/video/upload-init`, { ...announced, uploadId })).uploadId).not.toBe(uploadId)
})

test('only those who take part write into a conversation', async () => {
  const messages = await conversationOf('parent')
  const sent = await send(`${messages}/image`, jpeg, { asAgent: '0', locale: 'en' }, 'parent')
  const replyToId = String(sent.message.id)
  const voice = Buffer.concat([Buffer.from('RIFF....WAVE'), randomBytes(100)])
  const answer = await send(`${messages}/audio`, voice, { asAgent: '1', durationSec: '3', replyToId }, 'agent')
  expect(answer.message).toMatchObject({ type: 'audio', content: '3', senderRole: 'agent', replyTo: { type: 'image' } })
  // `asAgent` is only a wish: the parent's own conversation still refuses it from someone who is
  // no agent.
  expect((await send(`${messages}/image`, jpeg, { asAgent: '1' }, 'parent')).error).toBe('FORBIDDEN')
  expect((await send(`${messages}/image`, jpeg, { asAgent: '0' }, 'merchant')).error).toBe('FORBIDDEN')
})

test('a small file that takes long to unfold is refused', async () => {
  const photo = await sharp({ create: { width: 80, height: 80, channels: 3, background: 'red' } })
    .jpeg({ progressive: true })
    .toBuffer()
  // The last scan of the progressive photo: from its start marker up to, but without, the two
  // bytes that end the file.
  const layer = photo.subarray(photo.lastIndexOf(Buffer.from('ffda', 'hex')), -2)
  // Repeats that scan 200 times before the end of the file. The picture stays 80 by 80, so a limit
  // on its dimensions would not notice. With the mark `ff02ffff`, a check that took `ffff` for a
  // length would skip 65,535 bytes and could miss the scans.
  const layeredBehind = (mark: string) =>
    Buffer.concat([
      photo.subarray(0, -2),
      Buffer.from(mark, 'hex'),
      ...Array<Buffer>(200).fill(layer),
      photo.subarray(-2),
    ])
  const refusalOf = async (content: Buffer) =>
    (await send('/institutions/public/review/image/upload', content, {}, 'parent')).error
  expect(await refusalOf(photo)).toBeUndefined()
  expect(await refusalOf(layeredBehind(''))).toBe('NOT_AN_IMAGE')
  // Readers of pictures skip this mark alone, though it seems to tell a length.
  expect(await refusalOf(layeredBehind('ff02ffff'))).toBe('NOT_AN_IMAGE')

  // 64 million pixels of one colour pack into a small file, so the limit on pixels has to catch
  // it.
  const png = await sharp({ create: { width: 8000, height: 8000, channels: 3, background: 'red' } })
    .png()
    .toBuffer()
  expect(await refusalOf(png)).toBe('IMAGE_TOO_LARGE')
})

test('uploads that never end take little of the disk, and the next ones wait for them', async () => {
  const { db } = services
  // A request that stays open needs a real connection, hence the port.
  const address = await api.listen({ port: 0 })
  const account = newUser({ phone: '13900000002', nickName: '新', phoneVerifySource: '' })
  const { token } = services.sessions.begin(db.collection(Users).insert(account).id, { id: '', label: '' })
  const url = `${address}/institutions/public/review/video/upload`
  const begin = () => {
    const { headers, payload } = endless
    const upload = request(url, { method: 'POST', headers: { ...headers, authorization: `Bearer ${token}` } })
    // Destroying the request later raises an error on it, which would be thrown if nobody
    // listened. All but the last 100 bytes are sent, so the server keeps waiting for the rest.
    upload.on('error', () => {}).write(payload.subarray(0, -100))
    return upload
  }
  const endless = await formOf(newVideo(2 * MEGABYTE))
  const begun = Array.from({ length: 12 }, begin)
  const incoming = join(dirname(services.media.prepare('a')), '.incoming')
  const arrived = () => readdirSync(incoming).length
  // Of twelve uploads begun, three have a file on the disk; the others are held back before they
  // take any room.
  await vi.waitFor(() => expect(arrived()).toBe(3), 5000)

  // Listens before the last bytes go out, so the answer cannot be missed. Dropping the other
  // eleven frees their places, and the twelfth gets its turn.
  const answer = new Promise<IncomingMessage>(resolve => begun[11]!.once('response', resolve))
  begun[11]!.end(endless.payload.subarray(-100))
  for (const upload of begun.slice(0, 11)) upload.destroy()
  expect((await answer).statusCode).toBe(200)

  const { headers, ...large } = await formOf(newVideo(20 * MEGABYTE))
  const refused = await api.inject({
    ...large,
    url: new URL(url).pathname,
    headers: { ...headers, authorization: `Bearer ${token}` },
  })
  expect(refused.json().error).toBe('STORAGE_FULL')
})

test('of many photos at once each arrives, also while the server reads a long film', async () => {
  // A 16-byte head, then 2,000,000 bytes of empty 8-byte boxes: 250,000 of them to step through
  // for whoever reads the film box by box.
  const film = Buffer.concat([Buffer.from('\0\0\0\x10ftypisom    '), Buffer.alloc(2_000_000, '\0\0\0\bfree')])
  const review = '/institutions/public/review'
  // Nothing is awaited until all 21 requests are under way, so the photos compete with the film.
  const sent = [send(`${review}/video/upload`, film, {}, 'parent')]
  for (let photos = 0; photos < 20; photos++) sent.push(send(`${review}/image/upload`, jpeg, {}, 'parent'))
  for (const answer of await Promise.all(sent)) expect(answer).toMatchObject({ key: expect.anything() })
})

test('an account has only so much room, and what no record shows goes with it', async () => {
  const { db, media, deletion } = services
  const { id } = db.collection(Users).insert(newUser({ phone: '13900000001', nickName: '新', phoneVerifySource: '' }))
  const [shown, unused, more] = [1, 2, 3].map(() => media.newKey('reviews', 'a.jpg')) as [string, string, string]
  media.append(shown, jpeg, id)
  // The JPEG and 6 MB fit, and 6 MB more do not, so the limit for this account lies between those
  // sums.
  media.append(unused, Buffer.alloc(6 * MEGABYTE), id)
  expect(() => media.append(more, Buffer.alloc(6 * MEGABYTE), id)).toThrow('no room left')

  const reviews = db.collection(Reviews)
  // Any review will do: a file is kept because a record names it, whoever wrote that record.
  reviews.update(reviews.first({})!.id, review => (review.images = [{ key: shown, updatedAt: 0 }]))
  deletion.complete(id)
  // The file goes some time after `complete` returns, hence the waiting. A time of 0 means that it
  // is gone.
  await vi.waitFor(() => expect(media.updatedAt(unused)).toBe(0), 5000)
  expect(media.updatedAt(shown)).toBeGreaterThan(0)
})
