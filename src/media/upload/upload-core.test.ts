import { expect, test, vi } from 'vitest'
import { storeAuthTokens } from '@/api/tokens'
import { PhoneFailure } from '@/phone/failure'
import { files } from '@/phone/testing/files'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { uploadReviewVideo } from './review-uploads'
import { postFile, risingProgress, uploadFileToApi, uploadMediaDirectOrFallback } from './upload-core'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/base/log', () => ({ writeLogLine: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const filePath = '_doc/app_temp/a.jpg'
files.set(filePath, new Blob(['a']))

const upload = () =>
  uploadMediaDirectOrFallback({
    kind: 'review-image',
    filePath,
    institutionId: '',
    fallback: onProgress => uploadFileToApi('/api-form', { filePath, onProgress }),
  })

test('a file goes into the media store, else to the API, and the store is asked for until it has answered', async () => {
  setServer(({ path }) => (path === '/api-form' ? { data: { url: 'by-form' } } : noNetwork()))
  expect((await upload()).url).toBe('by-form')

  const ticket = { uploadUrl: 'http://store.test/put', formData: { policy: 'p' }, url: 'in-store', objectKey: 'k' }
  setServer(({ path }) => ({ data: path.includes('capabilities') ? { directUpload: true } : ticket }))
  expect(await upload()).toEqual({ url: 'in-store', objectKey: 'k', writeProfile: undefined })
  const [, init, put] = requests
  expect(init!.data).toMatchObject({ kind: 'review-image', ext: '.jpg', writeRegion: 'cn', institutionId: undefined })
  expect(put).toMatchObject({ url: ticket.uploadUrl, data: { policy: 'p', filePath } })
  expect(put!.headers, 'the token is for the API server alone').toBeUndefined()

  setServer(({ path }) => (path === '/put' ? { status: 403 } : { data: ticket }))
  await upload()
  expect(requests.map(({ path }) => path)).toEqual(['/media/upload-init', '/put', '/api-form'])
})

test('a film is not sent a second time when it is refused, or when the line stands still', async () => {
  async function putting(put: () => { status: number; data: unknown }) {
    const ticket = { uploadUrl: 'http://store.test/put', url: 'in-store' }
    setServer(({ path }) => (path === '/put' ? put() : { data: ticket }))
    const result = uploadReviewVideo(filePath).catch((error: Error) => error.message)
    return [await result, requests.filter(({ path }) => path.includes('/review/')).length]
  }
  const refuse = (status: number, data: unknown) => () => ({ status, data })
  expect(await putting(refuse(400, { message: '请上传视频' }))).toEqual(['请上传视频', 0])
  expect(await putting(refuse(413, '<html>'))).toEqual(['文件过大，无法上传', 0])
  expect(await putting(refuse(400, '<Error><Code>EntityTooLarge</Code>'))).toEqual(['文件过大，无法上传', 0])
  expect(await putting(refuse(400, '<Error><Code>InvalidPolicy</Code>'))).toEqual([expect.anything(), 1])
  const standStill = () => {
    throw new PhoneFailure('uploadFile:fail timeout')
  }
  expect(await putting(standStill), 'a store that can’t be reached at all').toEqual([expect.anything(), 1])
})

test('the progress never falls back when an upload starts over by the other way', () => {
  const seen: number[] = []
  const report = risingProgress(percent => seen.push(percent))
  for (const percent of [30, 60, 0, 40, 80, 100]) report(percent)
  expect(seen).toEqual([30, 60, 80, 100])
})

test.each([
  [413, { message: '视频不能超过 50MB', error: 'TOO_LARGE' }, '视频不能超过 50MB'],
  [500, {}, '上传失败 HTTP 500'],
  [413, '文件过大，不能超过 50MB', '文件过大，不能超过 50MB'],
  [502, '<html>Bad Gateway</html>', '上传服务暂不可用，请稍后重试'],
  [200, 'ok', '服务器返回非 JSON：ok'],
])('%i %j: a person reads why', async (status, data, message) => {
  setServer(() => ({ status, data }))
  await expect(postFile('/api-form', { filePath })).rejects.toThrow(message)
})

test('when the network fails, the message names the file of the review', async () => {
  setServer(noNetwork)
  await expect(uploadReviewVideo(filePath)).rejects.toThrow('视频上传失败')
})

test('a form goes with a live token', async () => {
  const tokenUntil = (exp: number) => `a.${btoa(JSON.stringify({ exp }))}.c`
  const hour = 3600
  const now = Date.now() / 1000
  const next = tokenUntil(now + 3 * hour)
  storeAuthTokens({ token: tokenUntil(now + hour), refreshToken: 'r' })
  vi.setSystemTime((now + 2 * hour) * 1000)
  setServer(({ path }) => ({ data: path.includes('refresh') ? { token: next, refreshToken: 's' } : {} }))
  await postFile('/api-form', { filePath })
  expect(requests.at(-1)!.headers).toMatchObject({ Authorization: `Bearer ${next}` })
})
