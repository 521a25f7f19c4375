import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, inject, test } from 'vitest'
import type { CsMessagePage } from '@/model/chat/chat-answers'
import { middleOf, putFinger } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { speak } from '../support/voice'
import { CHAT_PAGE, drawPhotos, platformChatOf, sendFromAlbum } from './chat-steps'

const WAIT = { timeout: 30_000 }

/** A real clip, filled up by a box that players skip. */
function videoOf(bytes: number): Buffer {
  const clip = readFileSync('server/demo/media/clips/swimming-class.mp4')
  const filling = Buffer.alloc(bytes - clip.length)
  filling.writeUInt32BE(filling.length)
  filling.write('free', 4)
  return Buffer.concat([clip, filling])
}

/** Runs in the browser: this piece of a video never leaves the phone. */
function holdPiece(number: number): void {
  const { open } = XMLHttpRequest.prototype
  let pieces = 0
  XMLHttpRequest.prototype.open = function (method: string, url: string | URL) {
    open.call(this, method, url, true)
    if (String(url).endsWith('/upload-chunk') && ++pieces === number) this.send = () => {}
  }
}

test('photos, a voice and a long video that breaks off are sent, and each can be opened', async () => {
  const server = await startOwnServer()
  const id = await platformChatOf('supervisor', server)
  const page = await openPhone({ as: 'supervisor', server, path: CHAT_PAGE, permissions: ['microphone'] })
  const chat = frontPage(page)
  const api = apiAs('supervisor', server)
  async function sent() {
    const { messages } = await api.get<CsMessagePage>(`/cs/conversations/${id}/messages`)
    return messages.filter(({ senderRole }) => senderRole === 'user').map(({ type }) => type)
  }

  await sendFromAlbum(page, await drawPhotos())
  await expect.poll(sent, WAIT).toEqual(['image', 'image', 'image'])
  await chat.getByRole('button', { name: '图片' }).nth(1).tap()
  await chat.getByText('2 / 3').waitFor()
  await chat.getByText(/^原图 \d+KB/).waitFor()
  await page.touchscreen.tap(195, 400)

  await chat.getByRole('button', { name: '语音' }).tap()
  await speak(page, '取消')
  await page.getByText('已取消').waitFor()
  const finger = await putFinger(page, await middleOf(chat.getByRole('button', { name: '按住开始说话' })))
  await page.getByText('01:60').waitFor()
  await finger.cancel()
  await page.locator('.choices').getByRole('button', { name: '取消' }).tap()
  await speak(page, '转文字')
  await page.locator('.choices .btn:not(.early)').tap()
  await page.locator('.choices').waitFor({ state: 'detached' })
  await setOnline(page, false)
  await speak(page)
  await chat.getByText('上传失败，点击重试').waitFor()
  await setOnline(page, true)
  await reopenApp(page, CHAT_PAGE)
  await chat.getByText('上传失败，点击重试').tap()
  await expect.poll(sent, WAIT).toEqual(['image', 'image', 'image', 'text', 'audio'])
  await chat.locator('.voice:not(:has(.spinner))').tap()
  await chat.locator('.voice[aria-pressed=true]').waitFor()
  await chat.locator('.voice[aria-pressed=false]').waitFor()
  expect(await page.getByText('播放失败').count()).toBe(0)

  // The app ends in the middle of the upload.
  let pieces = 0
  page.on('request', request => request.url().endsWith('/upload-chunk') && pieces++)
  await page.evaluate(holdPiece, 13)
  const video = join(mkdtempSync(join(inject('runDir'), 'album-')), 'swim.mp4')
  writeFileSync(video, videoOf(30 * 1_048_576))
  await sendFromAlbum(page, [video])
  await chat.getByText('40%').waitFor()
  await reopenApp(page, CHAT_PAGE)
  await page.getByText('从 40% 继续上传').waitFor()
  await chat.locator('.video .play').waitFor(WAIT)
  expect(pieces).toBe(30)

  await sendFromAlbum(page, [video])
  await expect.poll(async () => (await sent()).slice(5), WAIT).toEqual(['video', 'video'])
  expect([pieces, await chat.locator('.talk.mine').count()]).toEqual([30, 7])

  const agent = await openPhone({ as: 'agent', server, path: `${CHAT_PAGE}?conversationId=${id}&asAgent=1` })
  const received = frontPage(agent).locator('.video').last()
  const firstFrame = received.locator('video')
  await expect.poll(() => firstFrame.evaluate((video: HTMLVideoElement) => video.videoWidth), WAIT).toBeGreaterThan(0)
  await received.tap()
  await agent.getByRole('button', { name: '1.0x' }).waitFor()
  await agent.waitForFunction(() => (document.querySelector<HTMLVideoElement>('.stage video')?.currentTime ?? 0) > 0)
})
