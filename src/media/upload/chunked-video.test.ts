import { beforeEach, expect, test, vi } from 'vitest'
import { toRecord, type LooseRecord } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { files, writeTemporaryFile } from '@/phone/testing/files'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { setSession } from '@/session/session-store'
import { computeFileFingerprint, uploadVideoInChunks } from './chunked-video'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/network/network', () => ({ getNetworkType: () => 'unknown' }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/base/timers', () => ({ sleepMs: async () => {} }))

/** What has arrived, by the id of its upload. */
let uploads: Map<string, Uint8Array>
let isOnline: boolean
/** Runs before a chunk is answered, with their number so far. */
let trouble: (chunks: number) => void

beforeEach(() => {
  files.clear()
  storage.remove('cs_video_chunk_session_v1')
  uploads = new Map()
  isOnline = true
  trouble = () => {}
  let chunks = 0
  setServer(async ({ path, data }) => {
    if (!isOnline) noNetwork()
    const { uploadId, chunkOffset, piece } = toRecord(data) as { uploadId?: string; chunkOffset?: string; piece?: Blob }
    const received = uploads.get(uploadId ?? '')
    if (path.endsWith('init')) {
      const id = received ? uploadId! : String(uploads.size + 1)
      if (!received) uploads.set(id, new Uint8Array())
      return { data: { uploadId: id, chunkSize: 300, uploadedBytes: received?.length ?? 0 } }
    }
    if (!received) return { status: 410, data: { error: 'UPLOAD_SESSION', message: 'gone' } }
    if (path.endsWith('complete')) return { data: { message: { id: 1 } } }
    if (Number(chunkOffset) !== received.length) return { status: 409, data: { error: 'CHUNK_ORDER', message: 'no' } }
    const whole = Buffer.concat([received, Buffer.from(await piece!.arrayBuffer())])
    uploads.set(uploadId!, whole)
    trouble(++chunks)
    return { data: { receivedBytes: whole.length } }
  })
})

async function newVideo() {
  const content = crypto.getRandomValues(new Uint8Array(1000))
  const path = await writeTemporaryFile(new Blob([content]), 'mp4')
  const { hash: contentHash } = (await computeFileFingerprint(path))!
  const seen: number[] = []
  const send = () => uploadVideoInChunks(7, path, false, { contentHash, onProgress: percent => seen.push(percent) })
  return { content, send, seen }
}

const beginnings = () => requests.filter(({ path }) => path.endsWith('init')).map(({ data }) => data as LooseRecord)

test.each([
  ['an answer is lost', noNetwork],
  [
    'the server has lost everything',
    () => {
      uploads.clear()
      noNetwork()
    },
  ],
])('%s: the video still arrives as it is', async (_, happens) => {
  const video = await newVideo()
  trouble = chunks => chunks === 2 && happens()
  expect(await video.send()).toEqual({ message: { id: 1 } })
  expect([...uploads.values()].at(-1)).toEqual(Buffer.from(video.content))
  expect(video.seen).toEqual([...video.seen].sort((a, b) => a - b))
  expect(video.seen.at(-1)).toBe(100)
  expect(files.size, 'no piece is left behind').toBe(1)
})

test('a broken upload goes on with its own video only', async () => {
  const [video, other] = [await newVideo(), await newVideo()]
  trouble = () => (isOnline = false)
  await expect(video.send()).rejects.toThrow('网络')
  trouble = () => {}
  isOnline = true
  await other.send()
  await video.send()
  expect(beginnings().slice(-2)).toMatchObject([{ uploadId: undefined }, { uploadId: '1' }])
  expect([...uploads.values()]).toEqual([Buffer.from(video.content), Buffer.from(other.content)])
})

test('a video that reached the server by another way meanwhile is not sent again', async () => {
  const video = await newVideo()
  const answer = { instant: true, mediaKey: 'chat/video.mp4' }
  setServer(({ path }) =>
    path.endsWith('init')
      ? { data: beginnings().length > 1 ? answer : { uploadId: '1', chunkSize: 300 } }
      : { status: 410, data: { error: 'UPLOAD_SESSION', message: 'gone' } },
  )
  expect(await video.send()).toEqual(answer)
})

test('nothing of a video is sent in the name of the next account', async () => {
  setSession({ user: { uid: 1 } })
  const video = await newVideo()
  trouble = chunks => chunks === 2 && setSession({ user: { uid: 2 } })
  await expect(video.send()).rejects.toThrow('账号已切换')
  expect(requests).toHaveLength(3)
})
