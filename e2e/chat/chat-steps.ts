import { mkdtempSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { inject } from 'vitest'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import { apiAs, frontPage, type Account } from '../support/harness'
import type { AppServer } from '../support/server'

export const CHAT_PAGE = '/#/subPkgExtra/customer-chat/customer-chat'

export async function platformChatOf(account: Account, server?: AppServer): Promise<number> {
  return (await apiAs(account, server).get<CsConversationAnswer>('/cs/conversation/mine')).conversation.id
}

export const composerOf = (page: Page) => frontPage(page).locator('.composer textarea:visible')
export const textsOf = (page: Page) => frontPage(page).locator('p.bubble').allTextContents()

export async function say(page: Page, text: string): Promise<void> {
  await composerOf(page).fill(text)
  await composerOf(page).press('Enter')
}

export async function sendFromAlbum(page: Page, files: string[]): Promise<void> {
  await frontPage(page).getByLabel('照片和视频').tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).click()
  await (await chooser).setFiles(files)
}

/** The paths of three photos. */
export function drawPhotos(): Promise<string[]> {
  const album = mkdtempSync(join(inject('runDir'), 'album-'))
  const photos = ['lesson-art', 'lesson-music', 'school-lake'].map(async name => {
    const path = join(album, `${name}.jpg`)
    await sharp(`server/demo/media/scenes/${name}.svg`).toFile(path)
    return path
  })
  return Promise.all(photos)
}
