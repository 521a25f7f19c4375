import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { CsMessagePage } from '@/model/chat/chat-answers'
import { apiAs, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { speak } from '../support/voice'
import { CHAT_PAGE, drawPhotos, platformChatOf, say, sendFromAlbum, textsOf } from './chat-steps'

const WAIT = { timeout: 30_000 }

/** This phone has no worker that finishes what a closing page was still writing. */
function hasStored(page: Page, text: string): Promise<boolean> {
  return page.evaluate(async wanted => {
    const opening = indexedDB.open('tarnwell-storage')
    await new Promise(resolve => (opening.onsuccess = resolve))
    const reading = opening.result.transaction('rows').objectStore('rows').getAll()
    await new Promise(resolve => (reading.onsuccess = resolve))
    opening.result.close()
    return JSON.stringify(reading.result).includes(wanted)
  }, text)
}

test('on a bad line everything shows at once, outlasts the app, and arrives once and in order', async () => {
  const server = await startOwnServer()
  const id = await platformChatOf('supervisor', server)
  const page = await openPhone({ as: 'supervisor', server, path: CHAT_PAGE, permissions: ['microphone'] })
  const chat = frontPage(page)
  const own = chat.locator('.talk.mine')
  async function sent() {
    const { messages } = await apiAs('supervisor', server).get<CsMessagePage>(`/cs/conversations/${id}/messages`)
    return messages
      .filter(({ senderRole }) => senderRole === 'user')
      .map(({ type, content }) => (type === 'text' ? content : type))
  }

  // Nothing that is sent gets through.
  await page.route(/\/messages(\/|$)/, route => (route.request().method() === 'POST' ? undefined : route.continue()))
  await say(page, '孩子发烧了')
  await sendFromAlbum(page, await drawPhotos())
  await expect.poll(() => own.count(), WAIT).toBe(4)
  await chat.getByRole('button', { name: '语音' }).tap()
  await speak(page)
  await expect.poll(() => own.count(), WAIT).toBe(5)
  await sendFromAlbum(page, ['server/demo/media/clips/swimming-class.mp4'])
  await expect.poll(() => own.count(), WAIT).toBe(6)
  await expect.poll(() => hasStored(page, '_video.mp4'), WAIT).toBe(true)
  expect([await sent(), await textsOf(page)]).toEqual([[], ['孩子发烧了']])

  // They go on with the next start, whether or not the chat is opened.
  await page.unrouteAll()
  await reopenApp(page)
  await expect.poll(sent, WAIT).toEqual(['孩子发烧了', 'image', 'image', 'image', 'audio', 'video'])
  await reopenApp(page, CHAT_PAGE)
  await expect.poll(() => chat.locator('.spinner, .ring').count(), WAIT).toBe(0)
  expect(await own.count()).toBe(6)

  // What fails stays where it was sent, until it is sent again or deleted.
  await setOnline(page, false)
  await chat.tap().catch(() => {})
  for (const text of ['一', '二']) await say(page, text)
  await expect.poll(() => chat.getByText('发送失败').count(), WAIT).toBe(2)
  await setOnline(page, true)
  await say(page, '三')
  await expect.poll(sent, WAIT).toHaveLength(7)
  expect((await textsOf(page)).slice(-3)).toEqual(['一', '二', '三'])
  await chat.getByRole('button', { name: '删除' }).first().tap()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await chat.getByRole('button', { name: '重新发送' }).tap()
  await expect.poll(async () => (await sent()).slice(6), WAIT).toEqual(['三', '二'])
  await expect.poll(async () => (await textsOf(page)).slice(-2), WAIT).toEqual(['三', '二'])
}, 150_000)
