import { expect, test } from 'vitest'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { pickPhoto } from '../support/photos'

const EDITOR = '/#/subPkgAdmin/institution-edit/institution-edit?id=125'

test('a school adds a teacher with photo, certificates, a take and a video, saves, and plays both again', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'merchant', server, path: EDITOR, permissions: ['microphone'] })
  const card = frontPage(page).locator('#edit-anchor-teachers')
  const button = (name: string | RegExp) => card.getByRole('button', { name })
  const tab = (name: string | RegExp) => frontPage(page).getByRole('tab', { name })
  const toast = (hasText: string) => page.locator('.toast', { hasText }).waitFor()

  await tab('常规编辑').tap()
  await tab(/详情/).tap()
  await button('添加老师').tap()
  await button('CELTA').tap()
  await button('TEFL').tap()
  // Without a name the save would drop the teacher, so it leads back there.
  await tab(/首页/).tap()
  await frontPage(page).getByRole('button', { name: '保存草稿' }).tap()
  await toast('请先填写老师的姓名')
  await card.getByPlaceholder('如 张老师').fill('林老师')
  await pickPhoto(page, button('头像'), 'red')
  await frontPage(page).getByRole('button', { name: '完成', exact: true }).tap()
  await toast('头像已上传')

  // Out from under the bar at the bottom.
  await button('录音').evaluate(element => element.scrollIntoView({ block: 'center' }))
  await button('录音').tap()
  await button(/正在录音 [2-9]/).tap()
  await card.getByText('待上传').waitFor()

  await tab('视频介绍').tap()
  await button('选择视频').tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).tap()
  await (await chooser).setFiles('server/demo/media/clips/campus-day.mp4')
  await card.getByText('已上传').waitFor()

  // The take is still on the phone: the save uploads it.
  await frontPage(page).getByRole('button', { name: '保存草稿' }).tap()
  await toast('草稿已保存')
  const { draft } = await apiAs('merchant', server).get<InstitutionEditAnswer>('/merchant/institutions/125')
  const stored = { key: expect.stringContaining('teachers') }
  expect(draft?.teachers).toContainEqual(
    expect.objectContaining({
      name: '林老师',
      certificates: ['CELTA', 'TEFL'],
      avatar: expect.objectContaining(stored),
      introAudio: expect.objectContaining(stored),
      introVideo: expect.objectContaining(stored),
    }),
  )
  expect(JSON.stringify(draft)).not.toContain('_doc/')

  await reopenApp(page, EDITOR)
  await tab('林老师').tap()
  await button('试听').tap()
  await button('停止').waitFor()
  await button('试听').waitFor()
  expect(await page.getByText('播放失败').count()).toBe(0)
  await tab('视频介绍').tap()
  await button('播放').tap()
  await expect
    .poll(() => page.locator('.stage video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)
})
