import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone } from '../support/harness'

const path = '/#/dev/media'

/** What the page has noted last. */
async function note(page: Page, pattern: RegExp): Promise<string> {
  const line = page.locator('.log li').first()
  await line.filter({ hasText: pattern }).waitFor()
  return (await line.textContent())!
}

/** Null closes the browser's chooser again. */
async function choose(page: Page, button: string, files: Parameters<Page['setInputFiles']>[1] | null): Promise<void> {
  await page.getByRole('button', { name: button }).tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).tap()
  if (files) await (await chooser).setFiles(files)
  else await (await chooser).element().dispatchEvent('cancel')
}

/** A landscape photo, taken with the phone held upright: the file says to turn it. */
async function uprightPhoto(page: Page) {
  const jpeg = await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 2400, height: 1600 })
    const context = canvas.getContext('2d')!
    for (let x = 0; x < 2400; x += 8) {
      context.fillStyle = `hsl(${x} 70% 50%)`
      context.fillRect(x, 0, 8, 1600)
    }
    return canvas.toDataURL('image/jpeg', 1).split(',')[1]!
  })
  const bytes = Buffer.from(jpeg, 'base64')
  const turned = Buffer.from(
    'ffe10022457869660000' + '4d4d002a00000008' + '000101120003000000010006000000000000',
    'hex',
  )
  return {
    name: 'photo.jpg',
    mimeType: 'image/jpeg',
    buffer: Buffer.concat([bytes.subarray(0, 2), turned, bytes.subarray(2)]),
  }
}

test('pictures come as they are, or smaller and still upright; a pick can be called off', async () => {
  const page = await openPhone({ path })
  const photo = await uprightPhoto(page)
  await choose(page, '图片 · Images', [photo, photo])
  expect(await note(page, /Images/)).toContain(
    `[${[1, 2].map(() => `{"width":1600,"height":2400,"type":"image/jpeg","size":${photo.buffer.length}}`)}]`,
  )

  await choose(page, '压缩图片', [photo])
  expect(await note(page, /Compressed/)).toContain('"width":1280,"height":1920')

  const saved = page.waitForEvent('download')
  await page.getByRole('button', { name: '存到相册' }).tap()
  expect((await saved).suggestedFilename()).toMatch(/^Tarnwell \d+\.jpg$/)

  await choose(page, '图片 · Images', null)
  expect(await note(page, /Images: ✗/)).toContain('cancel')
})

test('the picture of a page looks like the page', async () => {
  const page = await openPhone({ path })
  const screen = (await page.screenshot({ animations: 'disabled' })).toString('base64')
  await page.getByRole('button', { name: '网页截图' }).tap()
  await note(page, /Capture: {"width":780,"height":1688/)
  const difference = await page.evaluate(async address => {
    const pixelsOf = async (source: string) => {
      const picture = new Image()
      picture.src = source
      await picture.decode()
      const context = new OffscreenCanvas(195, 422).getContext('2d')!
      context.drawImage(picture, 0, 0, 195, 422)
      return context.getImageData(0, 0, 195, 422).data
    }
    const seen = await pixelsOf(address)
    const captured = await pixelsOf(document.querySelector<HTMLImageElement>('.shots img')!.src)
    return seen.reduce((sum, value, at) => sum + Math.abs(value - captured[at]!), 0) / seen.length
  }, `data:image/png;base64,${screen}`)
  expect(difference).toBeLessThan(2)
})

test('a video tells its length, its size and how it looks', async () => {
  const page = await openPhone({ path })
  const video = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: 'video/webm' })
    const recorded = new Promise<Blob>(resolve => (recorder.ondataavailable = event => resolve(event.data)))
    recorder.start()
    for (let frame = 0; frame < 30; frame++) {
      context.fillStyle = `hsl(${frame * 12} 80% 50%)`
      context.fillRect(0, 0, 300, 150)
      await new Promise(resolve => setTimeout(resolve, 40))
    }
    recorder.stop()
    return [...new Uint8Array(await (await recorded).arrayBuffer())]
  })
  await choose(page, '视频 · Video', [{ name: 'clip.webm', mimeType: 'video/webm', buffer: Buffer.from(video) }])
  const picked = JSON.parse((await note(page, /Video: {/)).replace(/^.*?{/, '{'))
  expect(picked).toMatchObject({ kind: 'video', width: 300, height: 150, size: video.length })
  expect(picked.duration).toBeGreaterThan(0.9)
  const thumbnail = page.locator('.shots img').first()
  await expect.poll(() => thumbnail.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(300)
})

test('a voice is recorded as 16 kHz mono and can be played', async () => {
  const page = await openPhone({ path, permissions: ['microphone'] })
  await page.getByRole('button', { name: 'wav' }).tap()
  await page.getByRole('button', { name: '停止' }).waitFor()
  await page.waitForTimeout(1000)
  await page.getByRole('button', { name: '停止' }).tap()
  const voice = JSON.parse((await note(page, /record: {/)).replace(/^.*?{/, '{'))
  const file = Buffer.from(
    await page.evaluate(
      async address => [...new Uint8Array(await (await fetch(address)).arrayBuffer())],
      voice.tempFilePath,
    ),
  )
  expect(file.toString('latin1', 0, 4) + file.toString('latin1', 8, 12)).toBe('RIFFWAVE')
  expect([file.readUInt16LE(22), file.readUInt32LE(24), file.readUInt16LE(34)]).toEqual([1, 16_000, 16])
  const samples = (file.length - 44) / 2
  expect(samples / 16).toBeCloseTo(voice.duration, -1)
  expect(samples).toBeGreaterThan(12_000)
  expect(file.subarray(44).some(Boolean), 'it is not silent').toBe(true)

  await page.getByRole('button', { name: '播放' }).tap()
  await note(page, /sound: "end"/)
})

test('a refused microphone and an unknown format end in an error', async () => {
  const page = await openPhone({ path })
  await page.getByRole('button', { name: 'wav' }).tap()
  await note(page, /✗ MIC_PERMISSION_DENIED/)
  await page.getByRole('button', { name: 'mp3' }).tap()
  await note(page, /✗ startRecord:fail/)
})

test('a code is read by the camera or from a picture', async () => {
  const page = await openPhone({ path, permissions: ['camera'] })
  const picture = await page.evaluate(() => {
    const rows =
      '18nsv mvy9 wtp9 wrx9 wtwd mxxd 18prz 64g xe2k 1702r xgnw 75m9 vb80 6ay 18ne6 mygc wr36 wtg0 wtrc mtrl 18pzw'
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 640, height: 640 })
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, 640, 640)
    context.fillStyle = '#000'
    rows.split(' ').forEach((row, y) =>
      [...parseInt(row, 36).toString(2).padStart(21, '0')].forEach((dot, x) => {
        if (dot === '1') context.fillRect(110 + x * 20, 110 + y * 20, 20, 20)
      }),
    )
    // The camera sees it only after a while.
    navigator.mediaDevices.getUserMedia = async () => {
      const camera = document.createElement('canvas')
      Object.assign(camera, { width: 640, height: 640 })
      const view = camera.getContext('2d')!
      const started = performance.now()
      setInterval(
        () => (performance.now() - started > 1500 ? view.drawImage(canvas, 0, 0) : view.fillRect(0, 0, 9, 9)),
        50,
      )
      return camera.captureStream()
    }
    return canvas.toDataURL().split(',')[1]!
  })
  const scan = page.getByRole('button', { name: '扫一扫' })
  await scan.tap()
  await page.getByText('把二维码放进框里').waitFor()
  await page.goBack()
  expect(await note(page, /Scan: ✗/)).toContain('cancel')

  await scan.tap()
  expect(await note(page, /Scan: "/)).toContain('"TARNWELL"')

  await page.evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('none'))))
  await page.getByRole('button', { name: 'mp3' }).tap()
  await scan.tap()
  await page.getByText('相机打不开').waitFor()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).last().tap()
  await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(picture, 'base64') })
  expect(await note(page, /Scan/)).toContain('"TARNWELL"')
})
