/*
 * Gives the review tests their shared addresses and the steps that more than one of them takes.
 * Files go through the album choice of the page into the browser's file chooser, and photos are
 * generated with chosen widths, so that order and loss can be read back from the widths alone.
 */
import { reviewsOf } from '../support/arrange'
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { demoAccounts } from '../../server/demo/accounts'
import { frontPage } from '../support/harness'
import type { AppServer } from '../support/server'

export const MY_REVIEWS = '/#/subPkg/my-reviews/my-reviews'
export const WRITE_PAGE = '/#/subPkg/institution-review-write/institution-review-write'
/**
 * For what takes longer than expect.poll waits by default, such as photos being loaded again.
 */
export const WAIT = { timeout: 15_000 }

/**
 * Takes the page first, so that a test binds it once. A string matches any part of a button's
 * name; a regular expression can pin its start.
 */
export const buttonOn = (page: Page) => (name: string | RegExp) => frontPage(page).getByRole('button', { name })

export function parentReviews(server: AppServer, target: { institutionId: number } | { hubItemId: number }) {
  return reviewsOf(server, demoAccounts.parent.id, target)
}

async function pickFromAlbum(page: Page, button: RegExp, files: Parameters<Page['setInputFiles']>[1]): Promise<void> {
  await buttonOn(page)(button).tap()
  // The waiting starts before the tap that opens the chooser; started afterwards, it could miss
  // the event.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /从相册选择|from album/ }).tap()
  await (await chooser).setFiles(files)
}

/** Photos that can be told apart by their widths, also once they are on the server. */
export async function addPhotos(page: Page, widths: readonly number[]): Promise<void> {
  // The scenes repeat after three: the photo at index 3 uses 'lesson-art' again and differs by its
  // width.
  const scenes = ['lesson-art', 'lesson-music', 'school-lake']
  const photos = widths.map(async (width, at) => ({
    name: `${width}.jpg`,
    mimeType: 'image/jpeg',
    buffer: await sharp(`server/demo/media/scenes/${scenes[at % 3]}.svg`)
      .resize(width)
      .jpeg()
      .toBuffer(),
  }))
  // Promise.all keeps the order of `widths`, whichever picture is finished first.
  await pickFromAlbum(page, /添加图片|Add photos/, await Promise.all(photos))
}

export function addVideo(page: Page): Promise<void> {
  return pickFromAlbum(page, /添加视频|Add video/, 'server/demo/media/clips/campus-day.mp4')
}

export function shownWidths(page: Page): Promise<number[]> {
  // In document order. A picture that hasn't loaded yet counts as 0, so callers poll until the
  // widths are right.
  const photos = frontPage(page).locator('[data-drag-item] img')
  return photos.evaluateAll(all => (all as HTMLImageElement[]).map(photo => photo.naturalWidth))
}
