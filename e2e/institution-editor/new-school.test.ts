/*
 * Follows a new school through its whole life: an admin creates it for a merchant, the merchant
 * fills it in through the guide and submits it, an admin approves it, and a parent finds it by
 * search. The fill functions must run in the order of the guide, since each picks up at the step
 * where the last one stopped. They hand nothing on: the values they type are repeated in
 * checkSchoolPage and at the end of the test, so a change in one place needs the same change in
 * the other. Pictures are recognised by their main colour.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAccounts } from '../../server/demo/accounts'
import { pickFiles, pickPictures } from '../support/album'
import { frontPage, openPhone, startOwnServer } from '../support/harness'
import { pasteUnits, pickCover } from '../support/materials'
import { mainColourOf } from '../support/photos'
import type { AppServer } from '../support/server'
import { cardOf, confirmDialog, layersClosed, openWorkbench } from '../workbench/workbench-steps'
import { classesCard, pickRow, press, toast, topLayer } from './class-steps'

const button = (within: Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
const foot = (page: Page) => frontPage(page).locator('footer.foot')
/**
 * The guide marks its open step with aria-current, so this locator matches only while that step is
 * the current one.
 */
const step = (page: Page, key: string) => frontPage(page).locator(`#sg-step-${key}[aria-current=step]`)

/** Goes on by the button at the foot, and finds the guide at this step. */
async function goOnTo(page: Page, key: string): Promise<void> {
  await layersClosed(page)
  // The label depends on the step, so all three are accepted; the anchors keep longer names out.
  // One press goes one step on, so a key that isn't next in the guide makes the wait below fail.
  await press(foot(page), /^(下一步|完成本步|完成选填)$/)
  await step(page, key).waitFor()
}

async function createSchool(server: AppServer): Promise<void> {
  const page = await openPhone({ as: 'admin', server, path: '/#/subPkgAdmin/admin/admin' })
  await press(frontPage(page), '＋创建')
  await page.getByLabel('机构英文名').fill('Coral Bay')
  // The school is tied to the demo merchant by id, which is how it turns up in that account's own
  // list later.
  await topLayer(page).getByLabel(/UID/).fill(String(demoAccounts.merchant.id))
  await press(topLayer(page), '确认创建')
  // Reaching the editor shows that the school has been created; closing the page earlier could cut
  // the request off.
  await page.waitForURL(/institution-edit/)
  await page.close()
}

async function fillHomeCard(page: Page): Promise<void> {
  const form = frontPage(page)
  // Needs the guide to be at its first step already, so there is no goOnTo before this one.
  await form.getByPlaceholder('中文名称').fill('珊瑚湾学堂')
  await form.getByRole('group', { name: /年份/ }).getByRole('button').tap()
  await pickRow(page, '2019年')
  await form.getByRole('group', { name: /区域/ }).getByRole('button').tap()
  await pickRow(page, '槟城')

  await goOnTo(page, 'cover')
  // The cover is required, so the step can't be left until there is one.
  expect(await button(foot(page), '下一步').isDisabled()).toBe(true)
  await pickPictures(page, button(form, '更换'), ['red'])
  await toast(page, '封面已更新')
  await press(topLayer(page), '确定')

  await goOnTo(page, 'slogan')
  await form.getByRole('textbox').fill('在海边开口说英语')
  await goOnTo(page, 'address')
  await form.getByRole('textbox').fill('8 Jalan Pantai')
}

async function fillCampus(page: Page): Promise<void> {
  const form = frontPage(page)
  await goOnTo(page, 'galleryAlbum')
  // Three shades of blue count as three different photos, while the main colour of the album still
  // reads as blue.
  await pickPictures(page, button(form, /添加图片/), ['blue', 'mediumblue', 'royalblue'])
  await press(topLayer(page), '确定')

  await goOnTo(page, 'galleryVideo')
  await pickFiles(page, button(form, '选择视频'), 'server/demo/media/clips/school-tour.mp4')
  // Waits for the end of transcoding, as the school's page is later expected to offer the video
  // for playing.
  await form.locator('.intro-video').getByText('已就绪').waitFor()

  await goOnTo(page, 'intro')
  await form.getByRole('textbox').fill('推开窗就是海的小班课堂')
  await goOnTo(page, 'hours')
  // Adds Saturday to the open days; checkSchoolPage expects 周一至周六 because of it.
  await press(form.locator('.week'), /六/)
}

async function fillClasses(page: Page): Promise<void> {
  const card = classesCard(page)
  await goOnTo(page, 'class')
  await press(card.locator('.head'), '+ 添加班级')
  await press(topLayer(page), '青少年班')
  await press(topLayer(page), '确定添加')

  await goOnTo(page, 'tuition')
  await press(card, '+添加学费')
  await topLayer(page).locator('.amount input').fill('680')
  await press(topLayer(page), '保存修改')

  // A class must exist and have its price before it can be shown with RM 680 on the home card.
  await goOnTo(page, 'showcase')
  await press(card, '+ 设定首页展示班级')
  await topLayer(page)
    .getByRole('checkbox', { name: /^青少年班/ })
    .check()
  await press(topLayer(page), '确认')

  await goOnTo(page, 'students')
  await button(card, '展示').last().tap()
  await press(card.locator('.seat').first(), /^英文名/)
  await topLayer(page).getByRole('textbox').fill('Anna')
  await press(topLayer(page), '确定')
}

async function fillTeacher(page: Page): Promise<void> {
  const form = frontPage(page)
  await goOnTo(page, 'teacher')
  await press(form, /添加老师/)
  await form.getByPlaceholder('如 张老师').fill('林老师')
  await press(form, 'CELTA')

  await goOnTo(page, 'teacherIntro')
  await form.getByRole('textbox').first().fill('自然拼读')
  await goOnTo(page, 'teacherMedia')
  await press(form, '录音')
  // The button's name counts the seconds, so this waits for at least 2 of them before the tap that
  // ends the recording. From 10 seconds on the pattern would no longer match.
  await press(form, /^正在录音 [2-9]s/)
  await form.getByText('待上传').waitFor()
}

async function fillMaterial(page: Page): Promise<void> {
  const form = frontPage(page)
  await goOnTo(page, 'material')
  await press(form, /添加教材/)
  await topLayer(page).getByPlaceholder('请输入教材名称').fill('海螺英语')
  await press(topLayer(page), '确定添加')

  await goOnTo(page, 'materialNote')
  await form.getByRole('textbox').fill('每课一首儿歌')
  await goOnTo(page, 'materialLevel')
  await pickCover(page, button(form, /添加等级/), 'blue')
  await toast(page, '封面已上传')
  await form.getByPlaceholder('Level 1').fill('Starter')

  // Nothing is entered at this step: the level already got its cover from pickCover above.
  await goOnTo(page, 'materialCover')
  await goOnTo(page, 'materialCatalog')
  await pasteUnits(page, 'Unit 1 Shells\nUnit 2 Waves')
  await toast(page, '已生成 2 项')
}

const expectTexts = (place: Locator, ...texts: string[]) =>
  expect
    .poll(async () => {
      // Runs of white space, line breaks included, become one space, so RM 680 is found even when
      // the page breaks it in two.
      const shown = (await place.innerText()).replace(/\s+/g, ' ')
      // Returns the texts that are still lacking, so a failure names them instead of printing the
      // whole page.
      return texts.filter(text => !shown.includes(text))
    })
    .toEqual([])

const expectColour = (picture: Locator, colour: string) => expect.poll(() => mainColourOf(picture)).toBe(colour)

async function checkSchoolPage(page: Page): Promise<void> {
  const school = page.locator('.school')
  await button(school, '播放介绍视频').waitFor()
  await press(school.locator('.hero'), '相册', 'tab')
  await expectColour(school.locator('.hero'), 'blue')
  // One mark for each of the three photos picked in fillCampus.
  expect(await school.locator('.hero .marks i').count()).toBe(3)
  for (const [opener, text] of [
    ['机构简介', '推开窗就是海的小班课堂'],
    [/^(营业中|休息中)$/, '周一至周六'],
  ] as const) {
    await press(school, opener)
    await expectTexts(school, text)
    await press(school, opener)
  }
  await press(school, '地图')
  await press(topLayer(page), '一键复制地址')
  // The merchant typed only 8 Jalan Pantai; Penang comes from the region 槟城 chosen on the home
  // card. Reading the clipboard needs the permission given when the family's phone is opened.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('8 Jalan Pantai, Penang')

  await expectTexts(school, '林老师', '自然拼读', 'CELTA', '青少年班', 'RM 680', '海螺英语', 'Starter')
  await button(school, '播放语音介绍').waitFor()
  await expectColour(school.locator('.material .cover'), 'blue')
  // The pictures of the introduction must keep the order in which they were picked, red and then
  // blue.
  await expectColour(button(school, '机构介绍 1'), 'red')
  await expectColour(button(school, '机构介绍 2'), 'blue')

  for (const [opener, text] of [
    ['学员', 'Anna'],
    ['教材说明', '每课一首儿歌'],
  ] as const) {
    await press(school, opener)
    await expectTexts(topLayer(page), text)
    await page.goBack()
    // The layer has to be closed before the next opener on the page is pressed.
    await layersClosed(page)
  }
}

test('a new school is filled through the guide, approved, and found with all that was entered', async () => {
  const server = await startOwnServer()
  await createSchool(server)

  const page = await openPhone({ as: 'merchant', server, path: '/#/pages/mine/mine', permissions: ['microphone'] })
  await press(frontPage(page).locator('.schools > div', { hasText: 'Coral Bay' }), /编辑/)
  await step(page, 'name').waitFor()
  // Submitting the empty school names the nine steps it still needs. The video, hours, students,
  // teacher, material and introduction pictures aren't among them, though the test fills those in
  // too.
  await press(foot(page), '提交审核')
  await toast(page, '还差：名称年份区域、封面图、宣传口号、地址、环境照片、机构简介、班级、学习费用、首页展示')

  await fillHomeCard(page)
  await fillCampus(page)
  await fillClasses(page)
  await fillTeacher(page)
  await fillMaterial(page)
  await goOnTo(page, 'introImages')
  await pickPictures(page, button(frontPage(page), /选择图片/), ['red', 'blue'])
  await toast(page, '已上传2张')
  await press(foot(page), '提交审核')
  await press(topLayer(page), '确认提交')
  await page.waitForURL(/pages\/mine\/mine/)
  await page.close()

  const admin = await openWorkbench({ server })
  await press(cardOf(admin, 'Coral Bay'), '通过')
  await confirmDialog(admin)
  // The card leaves the list once the approval is through, so the family's search begins only
  // after that.
  await cardOf(admin, 'Coral Bay').waitFor({ state: 'detached' })
  await admin.close()

  const family = await openPhone({ as: 'parent', server, permissions: ['clipboard-read', 'clipboard-write'] })
  const front = frontPage(family)
  await front.getByRole('searchbox').fill('珊瑚湾')
  await front.getByRole('searchbox').press('Enter')
  const card = front.locator('[id^=home-inst-]', { hasText: 'Coral Bay' })
  // The founding year picked was 2019, so the card counts from there: in 2026 it reads 7 years.
  await expectTexts(card, `办学 ${new Date().getFullYear() - 2019} 年`, '在海边开口说英语', '青少年班', 'RM 680')
  await expectColour(card.locator('.cover'), 'red')
  await card.tap()
  await checkSchoolPage(family)
}, 240_000)
