/*
 * Follows the writing of a review from the first tap to the stored record, with photos, video and
 * voice, and with the interruptions a phone brings: a closed app, a lost network, a refused
 * microphone. Interruptions are made by reopening the app, aborting requests or replacing browser
 * functions. Where the stored result matters, the test has its own server and compares its records
 * and files with what the page showed. Photos are recognised by their widths throughout.
 */
import { storedFile } from '../support/arrange'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { middleOf, putFinger } from '../support/finger'
import { followLink, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { speak } from '../support/voice'
import { addPhotos, addVideo, buttonOn, MY_REVIEWS, parentReviews, shownWidths, WAIT, WRITE_PAGE } from './review-steps'

test('half a review outlives the app with its photos and voice, and two taps post it once', async () => {
  const server = await startOwnServer()
  const page = await openPhone({
    as: 'parent',
    server,
    path: `${MY_REVIEWS}?filter=toReview`,
    permissions: ['microphone'],
  })
  const front = frontPage(page)
  const button = buttonOn(page)

  await button('去评价').tap()
  await button('满意').tap()
  await addPhotos(page, [500, 600])
  await speak(page)
  await page.getByText('原语音已添加').waitFor()
  await front.getByRole('textbox').fill('老师很耐心，')

  // The app is closed without any tap on saving. The school must then be gone from the list to
  // review and stand among the drafts.
  await reopenApp(page, `${MY_REVIEWS}?filter=toReview`)
  await front.getByText('暂无待评价的机构').waitFor()
  await front.getByRole('tab', { name: '草稿箱' }).tap()
  await button('继续评价').tap()
  await expect.poll(() => shownWidths(page), WAIT).toEqual([500, 600])
  // Pressed means playing: the voice has to start and then end by itself.
  await front.locator('.voice').tap()
  await front.locator('.voice[aria-pressed=true]').waitFor()
  await front.locator('.voice[aria-pressed=false]').waitFor()
  // count() doesn't wait, so it says something only after the playing has ended.
  expect(await page.getByText('播放失败').count()).toBe(0)

  await page.goBack()
  await page.getByRole('dialog').getByRole('button', { name: '继续评价' }).tap()
  // The caret goes behind the restored words; otherwise the insertion could land in front of them
  // and the stored text would differ.
  await front.getByRole('textbox').press('End')
  await page.keyboard.insertText('孩子每天都想去。')
  let posts = 0
  // Adds 1 for a POST whose address ends with '/reviews' and 0 for other requests, so uploads
  // don't count.
  page.on('request', request => (posts += Number(request.method() === 'POST' && request.url().endsWith('/reviews'))))
  await button('发布评价').dblclick()
  await front.getByText('暂无草稿').waitFor()
  await front.getByRole('tab', { name: '全部' }).tap()
  await front.locator('article', { hasText: '孩子每天都想去' }).first().getByText('待审核').waitFor()
  expect(posts).toBe(1)
  // Two empty objects stand for two images with any content, and `audio: {}` fails on null. The
  // array's length also rules out a second review.
  expect(parentReviews(server, { institutionId: 104 })).toMatchObject([
    { auditStatus: 'pending', rating: 4, content: '老师很耐心，孩子每天都想去。', images: [{}, {}], audio: {} },
  ])
})

test('photos are sorted and binned, a voice becomes text, and after a broken network only the rest is sent', async () => {
  const server = await startOwnServer()
  const path = `${WRITE_PAGE}?id=104`
  const page = await openPhone({ as: 'parent', server, path, permissions: ['microphone'] })
  const front = frontPage(page)
  const button = buttonOn(page)
  const photo = (index: number) => front.locator('[data-drag-item]').nth(index)
  async function drag(from: number, to: number | 'bin'): Promise<void> {
    // Measured before the finger goes down, while the photos still stand in their places.
    const place = to === 'bin' ? null : await middleOf(photo(to))
    const finger = await putFinger(page, await middleOf(photo(from)))
    // The hint shows that the drag has begun; a move before that might not count as dragging.
    await page.getByText('拖动到此处删除').waitFor()
    await finger.moveTo(place ?? { x: 195, y: 820 })
    await finger.lift()
  }

  await addPhotos(page, [500, 600, 700])
  await expect.poll(() => shownWidths(page), WAIT).toEqual([500, 600, 700])
  // [500, 600, 700] becomes [700, 500, 600]; binning index 1 then takes out 500 and leaves [700,
  // 600].
  await drag(2, 0)
  await drag(1, 'bin')
  await expect.poll(() => shownWidths(page), WAIT).toEqual([700, 600])
  await addVideo(page)
  await speak(page, '转文字')
  // Matches only once the button has lost its 'early' class, so the tap waits for that.
  await page.locator('.choices .btn:not(.early)').tap()
  await expect.poll(() => front.getByRole('textbox').inputValue()).toMatch(/孩子/)

  // The first photo arrives, and then nothing.
  const stored: string[] = []
  page.on('response', answer => answer.url().includes('/media/store') && stored.push(answer.url()))
  // While `stored` is empty the request passes; from the first stored file on it is aborted. The
  // condition is checked anew for each request.
  await page.route('**/media/upload-init', route => (stored.length ? route.abort() : route.continue()))
  await page.route('**/review/*/upload', route => route.abort())
  await button('发布评价').tap()
  await page.getByText('上传失败').waitFor()
  // Lifts both blocks but not the response listener, so `stored` goes on counting after the app is
  // reopened.
  await page.unrouteAll()
  await reopenApp(page, path)

  // This time the review arrives, but its answer doesn't.
  await page.route('**/104/reviews', route => route.fetch().then(() => route.abort()), { times: 1 })
  await button('发布评价').tap()
  await page.getByText('网络错误').waitFor()
  await button('发布评价').tap()
  await page.getByText('已发表评价').waitFor()
  // Counted over both attempts: sending the first photo again would make more than three.
  expect(stored).toHaveLength(3)
  const [review, ...others] = parentReviews(server, { institutionId: 104 })
  // Reads the widths from the files on the server's disk, which proves both that the right photos
  // arrived and that their order was kept.
  const files = review!.images.map(({ key }) => sharp(storedFile(server, key)).metadata())
  expect((await Promise.all(files)).map(({ width }) => width)).toEqual([700, 600])
  // No audio, because the voice was turned into text, and no other review, although publishing was
  // tapped again after the lost answer.
  expect([review!.videos.length, review!.audio, others]).toEqual([1, null, []])
})

test('a voice for a service is thrown away, and the next one is kept although it can’t be recognised', async () => {
  const server = await startOwnServer()
  const page = await openPhone({
    as: 'parent',
    server,
    path: `${MY_REVIEWS}?filter=drafts`,
    permissions: ['microphone'],
  })
  const front = frontPage(page)
  const button = buttonOn(page)
  await followLink(page, '/subPkg/hub-review-write/hub-review-write?id=511')

  await speak(page)
  await button('移除').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await front.locator('.voice').waitFor({ state: 'detached' })
  // Without network the recognition can't succeed, which leads to the choice of sending the
  // recording as it is.
  await setOnline(page, false)
  await speak(page, '转文字')
  await page.getByText('未能识别出文字').waitFor()
  await button('发送原语音').tap()
  await front.locator('.voice').waitFor()
  await setOnline(page, true)

  // The network is back, yet the review is left as a draft first, so the voice must also survive
  // that way round.
  await button('返回').tap()
  await button('退出评价').tap()
  await front.getByText('双塔旁陪读妈妈合租房').tap()
  await button('发布评价').tap()
  await front.getByText('暂无草稿').waitFor()
  // The key isn't known beforehand, so any string will do; the voice must be there even though no
  // words came with it.
  expect(parentReviews(server, { hubItemId: 511 })).toMatchObject([{ content: '', audio: { key: expect.any(String) } }])
  await followLink(page, '/subPkg/hub-reviews/hub-reviews?id=511')
  await front.locator('article', { hasText: demoAccounts.parent.nickName }).locator('.voice').waitFor()
})

test('who refuses the microphone is told how to allow it', async () => {
  const page = await openPhone({ as: 'parent', path: `${WRITE_PAGE}?id=104` })
  await buttonOn(page)('按住开始说话').tap()
  await page.getByText('地址栏的图标').waitFor()
  await page.getByRole('button', { name: '知道了' }).tap()
  await page.getByText('未授权录音').waitFor()

  // Allowed only after the finger has gone: nothing must record then.
  const answered = page.evaluate(
    () =>
      new Promise<void>(resolve => {
        // Stands in for a permission that is given late: the stream comes 300 ms after the
        // request, when the tap is long over. `answered` resolves another 300 ms later, which
        // leaves the app time to start recording if it wrongly would.
        navigator.mediaDevices.getUserMedia = async () => {
          await new Promise(wait => setTimeout(wait, 300))
          setTimeout(resolve, 300)
          return new AudioContext().createMediaStreamDestination().stream
        }
      }),
  )
  await buttonOn(page)('按住开始说话').tap()
  // Must come before the count, which looks only once and would pass too early.
  await answered
  expect(await page.getByText('松开 发送').count()).toBe(0)
})

test('large photos are there again when the app ends while it makes them smaller', async () => {
  const page = await openPhone({ as: 'parent', path: `${WRITE_PAGE}?id=104` })
  // This toBlob never calls back, so the shrinking never ends. The change belongs to this document
  // and is gone once the app is reopened.
  await page.evaluate(() => (HTMLCanvasElement.prototype.toBlob = () => {}))
  await addPhotos(page, [2000, 2400])
  await frontPage(page).locator('[data-drag-item]').nth(1).waitFor()
  await reopenApp(page, `${WRITE_PAGE}?id=104`)
  // Both widths are above 1920, so the result shows that the kept originals were made smaller
  // after the restart.
  await expect.poll(() => shownWidths(page), WAIT).toEqual([1920, 1920])
})
