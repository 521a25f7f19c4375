/*
 * Checks the album and the introduction video of the institution editor, from picking a file to
 * what is published. Both tests start from openEmptyGallery, which clears the gallery in the
 * review version alone and hands back the page along with readers for the stored school and its
 * files. Edits are expected in the review version first and in the published one only after
 * publish has run. Photos are told apart by the amount of red in them, so their order can be read
 * from the stored files.
 */
import { storedFile, storedSchool, writeReviewVersion } from '../support/arrange'
import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { mediaRefKey } from '@/base/media-ref'
import { buildHeroGallerySlides } from '@/model/gallery/gallery-slides'
import { pickFiles, pickPictures } from '../support/album'
import { middleOf, putFinger } from '../support/finger'
import { frontPage, openPhone, startOwnServer } from '../support/harness'

const SCHOOL = 101

const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
const toast = (page: Page, hasText: string) => page.locator('.toast', { hasText }).waitFor()

async function openEmptyGallery() {
  const server = await startOwnServer()
  const stored = (version: 'review' | 'published') => storedSchool(server, SCHOOL, version)
  const empty = { images: [], galleryTagLibrary: [], galleryIntroVideo: null, galleryTagVideos: {} }
  // The published version keeps its old gallery here. What a test later finds there must therefore
  // have come through publish.
  writeReviewVersion(server, SCHOOL, { ...stored('published'), ...empty })
  const path = `/#/subPkgAdmin/institution-edit/institution-edit?id=${SCHOOL}&admin=1`
  const page = await openPhone({ as: 'admin', server, path })
  await frontPage(page).getByRole('tab', { name: '详情' }).tap()

  async function publish(): Promise<void> {
    await button(frontPage(page), /更新发布/).tap()
    await button(page.getByRole('dialog'), '确认发布').tap()
    await toast(page, '已发布')
  }
  return {
    page,
    gallery: frontPage(page).locator('#edit-anchor-gallery'),
    stored,
    fileOf: (key: string) => storedFile(server, key),
    publish,
  }
}

test('five photos are uploaded, framed, sorted and binned, and the album is published in that order', async () => {
  const { page, gallery, stored, fileOf, publish } = await openEmptyGallery()
  const photos = gallery.locator('.photo')
  const saves: string[] = []
  // Collects the bodies of all PUT requests for the check at the end; one without a body counts as
  // an empty string.
  page.on('request', request => request.method() === 'PUT' && saves.push(request.postData() ?? ''))
  let letThrough!: () => void
  const held = new Promise<void>(resolve => (letThrough = resolve))
  // Uploads wait on one promise, so the test decides how long they are under way. Once it is
  // resolved, later uploads pass straight on.
  await page.context().route('**/media/store*', route => held.then(() => route.continue()))

  async function pickReds(...reds: number[]): Promise<void> {
    // Green and blue are the same in all photos, which leaves red as the mark of each.
    const colors = reds.map(red => `rgb(${red},140,200)`)
    await pickPictures(page, button(gallery, /添加图片/), colors)
  }
  const untilUnderWay = (count: number) =>
    expect.poll(() => gallery.getByRole('progressbar').count(), { timeout: 15_000 }).toBe(count)
  await pickReds(10)
  await button(page.getByRole('dialog'), '取消').tap()
  await untilUnderWay(1)
  // The upload is still held at this point, so a progress bar after the reload shows that the
  // photo was kept and its upload taken up again.
  await page.reload()
  await untilUnderWay(1)
  await pickReds(60, 110, 160, 210)
  // Enlarging once applies to the first of the four, the photo with red 60, which is why it alone
  // ends with a scale of 1.1.
  await button(page.getByRole('dialog'), '放大').tap()
  await button(page.getByRole('dialog'), '确定').tap()
  await toast(page, '已保存取景')
  await untilUnderWay(5)

  // An edit asks for a save while they are on their way.
  await button(gallery, '自定义标签').tap()
  await page.getByPlaceholder('中文标签名称').fill('操场')
  await button(page.getByRole('dialog'), '+ 添加').tap()
  await page.goBack()
  await gallery.getByRole('tab', { name: '操场' }).waitFor()
  // Removes the photo with red 210 before it is uploaded, so four of the five are left to finish.
  await button(photos.last(), '删除').tap()
  // Publishing has to stay blocked while photos are on their way, so this must be checked before
  // they are let through.
  expect(await button(frontPage(page), /更新发布/).isDisabled()).toBe(true)
  letThrough()
  await toast(page, '已上传4张')

  async function drag(from: number, target: Locator): Promise<void> {
    // Brings the card to the middle first, because the finger is placed by screen position.
    await gallery.evaluate(card => card.scrollIntoView({ block: 'center' }))
    const finger = await putFinger(page, await middleOf(photos.nth(from)))
    // The bin's text shows that the drag has begun; moving the finger earlier could count as
    // something else.
    await page.getByText('拖动到此处删除').waitFor()
    const { x, y, width, height } = (await target.boundingBox())!
    await finger.moveTo({ x: x + width / 2, y: y + height / 2 })
    await finger.lift()
  }
  // By red value, 10, 60, 110, 160 becomes 60, 110, 10, 160. The second drag bins 110, whose cell
  // stays in place with a restore button, so restoring it gives the same order back. The two
  // backups are 210 and 110.
  await drag(0, photos.nth(2))
  await drag(1, page.locator('.foot.bin'))
  await expect.poll(() => stored('review').galleryRestoreBackups?.filter(Boolean).length).toBe(2)
  await button(photos.nth(1), '↩恢复图片').tap()
  await publish()

  const album = buildHeroGallerySlides(stored('published'))
  const shown = album.map(async ({ url, focusScale }) => {
    // The mean is rounded to the nearest ten, so a slight colour shift from encoding doesn't
    // matter: 58.7 still counts as 60.
    const { channels } = await sharp(fileOf(mediaRefKey(url))).stats()
    return [Math.round(channels[0]!.mean / 10) * 10, focusScale]
  })
  expect(await Promise.all(shown)).toEqual([
    [60, 1.1],
    [110, 1],
    [10, 1],
    [160, 1],
  ])
  expect(stored('published').galleryTagLibrary).toMatchObject([{ label: '操场' }])
  expect(saves.join()).not.toContain('_doc/')
})

test('a video turns ready behind another tab, gets a poster, plays, and comes back after its deletion', async () => {
  const { page, gallery, stored, publish } = await openEmptyGallery()
  const cell = gallery.locator('.intro-video')

  // The name and type claim a video but the content is plain text, so the refusal must come from
  // looking at more than those two.
  await pickFiles(page, button(cell, '选择视频'), {
    name: 'a.mp4',
    mimeType: 'video/mp4',
    buffer: Buffer.from('a letter'),
  })
  await toast(page, '请上传视频')
  await pickFiles(page, button(cell, '选择视频'), 'server/demo/media/clips/school-tour.mp4')
  await toast(page, '视频已上传，转码中')
  // The tab is left while the video is being transcoded, so the notice that it is ready must
  // appear without its cell in view.
  await gallery.getByRole('tab', { name: '教室' }).tap()
  await toast(page, '已就绪')
  await gallery.getByRole('tab', { name: '相册' }).tap()

  await pickPictures(page, button(cell, '设置封面'), ['teal'])
  await button(cell, '更换封面').waitFor()
  await button(cell, '视频').tap()
  // A time above 0 proves that the video really plays, not just that a player is there.
  await expect
    .poll(() => cell.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)

  await button(cell, '删除').tap()
  // Waits until the deletion is stored, so the restore has to bring back a video that the review
  // version has already lost.
  await expect.poll(() => stored('review').galleryIntroVideo).toBeNull()
  await button(cell, '↩恢复视频').tap()
  await publish()
  const picture = { key: expect.stringMatching(/^institutions\//) }
  expect(stored('published').galleryIntroVideo).toMatchObject({
    status: 'ready',
    posterRefCustom: picture,
    posterRefAuto: picture,
  })
})
