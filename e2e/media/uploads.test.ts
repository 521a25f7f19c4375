import { randomBytes } from 'node:crypto'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { sleepMs } from '@/base/timers'
import { frontPage, openPhone, restartPhone, setOnline, startOwnServer, type PhoneOptions } from '../support/harness'

const path = '/#/dev/uploads'

const openSignedIn = (options?: PhoneOptions) => openPhone({ as: 'parent', path, ...options })

async function choose(page: Page, button: string, files: Parameters<Page['setInputFiles']>[1]): Promise<void> {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).tap()
  await (await chooser).setFiles(files)
}

test('a long video goes on where the network broke off, and is never mixed with another one', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'tarnwell-uploads-'))
  onTestFinished(() => rm(dataDir, { recursive: true }))
  let page = await openSignedIn({ server: await startOwnServer({ dataDir }) })
  const clip = await readFile('server/demo/media/clips/campus-day.mp4')
  const newVideo = async (name: string) => {
    // A part that players pass over makes it long.
    const rest = randomBytes(12_000_000)
    rest.writeUInt32BE(rest.length)
    rest.write('free', 4)
    const content = Buffer.concat([clip, rest])
    const file = join(dataDir, name)
    await writeFile(file, content)
    return { file, content }
  }
  const video = await newVideo('video.mp4')
  const other = await newVideo('other.mp4')
  const percent = page.getByText(/^\d+%$/)

  // Slow enough to break off in the middle.
  await page.route('**/upload-chunk', route => sleepMs(400).then(() => route.continue().catch(() => {})))
  await choose(page, '发给客服', video.file)
  await expect
    .poll(async () => parseInt((await percent.textContent())!), { interval: 20, timeout: 30_000 })
    .toBeGreaterThan(40)
  await setOnline(page, false)
  await page.getByText('网络已断开').waitFor()
  await setOnline(page, true)

  page = await restartPhone(page, path)
  const sentFile = async () =>
    readFile(join(dataDir, 'media', (await page.getByText(/^chat\//).textContent({ timeout: 30_000 }))!))
  await choose(page, '发给客服', other.file)
  expect((await sentFile()).equals(other.content)).toBe(true)
  expect(await page.getByText(/^从 \d+% 继续$/).count()).toBe(0)

  await choose(page, '发给客服', video.file)
  await page.getByText(/^从 [4-9]\d% 继续$/).waitFor()
  expect((await sentFile()).equals(video.content)).toBe(true)

  await choose(page, '发给客服', video.file)
  await page.getByText('服务器已有这段视频').waitFor()
})

test('a voice can be heard, thrown away and recorded again', async () => {
  const page = await openSignedIn({ permissions: ['microphone'] })
  const record = async (ms: number) => {
    await page.getByRole('button', { name: '录音' }).tap()
    await page.getByRole('button', { name: '结束' }).waitFor()
    await page.waitForTimeout(ms)
    await page.getByRole('button', { name: '结束' }).tap()
  }
  await record(3000)
  const player = page.getByRole('button', { name: /^[23]″$/ })
  await player.tap()
  await page.locator('.chip.on').waitFor()
  await page.locator('.chip.on').waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '删除录音' }).tap()
  await record(1000)
  await page.getByRole('button', { name: /^1″$/ }).waitFor()
  await page.getByRole('button', { name: '转成文字' }).tap()
  await page.locator('.heard').waitFor()
})

test('who refuses the microphone is told how to allow it', async () => {
  const page = await openSignedIn()
  await page.getByRole('button', { name: '录音' }).tap()
  await page.getByText('地址栏的图标').waitFor()
  await page.getByRole('button', { name: '知道了' }).tap()
  await page.getByText('未授权录音').waitFor()
  await page.getByRole('button', { name: '录音' }).waitFor()
})

test('of three photos one is cropped, and one that fails does not hold up the others', async () => {
  const page = await openSignedIn()
  const photo = Buffer.from(await page.evaluate(drawPhoto), 'base64')
  const photos = [1, 2, 3].map(number => ({ name: `${number}.jpg`, mimeType: 'image/jpeg', buffer: photo }))
  await page.getByRole('button', { name: '添加图片' }).tap()
  await choose(page, '从相册选择', photos)

  const first = page.locator('.shot img').first()
  await first.tap()
  const crop = frontPage(page)
  await crop.getByText('恢复默认').waitFor()
  await page.goBack()
  expect(await sizesOf(page), 'nothing is cropped').toEqual(['900x600', '900x600', '900x600'])
  await first.tap()
  await crop.getByRole('button', { name: '放大' }).tap()
  await crop.getByRole('button', { name: '完成' }).tap()
  await expect.poll(() => sizesOf(page)).toEqual(['400x400', '900x600', '900x600'])

  // The second photo finds no way, neither at first nor when it is tried again.
  let tickets = 0
  await page.route('**/media/upload-init', route => ([2, 3].includes(++tickets) ? route.abort() : route.continue()))
  await page.route('**/review/image/upload', route => route.abort())
  const widths = await page.locator('.progress i').evaluateHandle(bar => {
    const seen: number[] = []
    new MutationObserver(() => seen.push(parseFloat((bar as HTMLElement).style.width))).observe(bar, {
      attributes: true,
    })
    return seen
  })
  await page.getByRole('button', { name: '上传图片' }).tap()
  await page.getByText('1 张没有上传成功').waitFor()
  expect(await page.locator('.shot .tag').allTextContents()).toEqual(['已上传', '失败', '已上传'])
  await page.getByRole('button', { name: '上传图片' }).tap()
  await page.getByText('3 / 3').waitFor()
  expect(tickets, 'only what is missing is sent again').toBe(5)
  const seen = await widths.jsonValue()
  expect(seen).toEqual([...seen].sort((a, b) => a - b))
  expect(seen.at(-1)).toBe(100)
})

function drawPhoto(): string {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width: 900, height: 600 })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#6c5ef0'
  context.fillRect(200, 100, 500, 400)
  return canvas.toDataURL('image/jpeg').split(',')[1]!
}

function sizesOf(page: Page): Promise<string[]> {
  const images = page.locator('.shot img')
  return images.evaluateAll(all =>
    (all as HTMLImageElement[]).map(each => `${each.naturalWidth}x${each.naturalHeight}`),
  )
}
