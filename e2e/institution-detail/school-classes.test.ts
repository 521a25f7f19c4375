import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { frontPage, openPhone, reopenApp } from '../support/harness'

const pathOf = (id: number) => `/#/subPkg/institution-detail/institution-detail?id=${id}`
const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name, exact: true })
const sheet = (page: Page) => page.getByRole('dialog')

async function closeSheet(page: Page): Promise<void> {
  await page.goBack()
  await sheet(page).waitFor({ state: 'detached' })
}

test('a family picks a class, looks into it and switches to the camp', async () => {
  const page = await openPhone({ path: pathOf(101) })
  const school = frontPage(page)
  const period = school.locator('.periods').getByRole('radio', { checked: true })

  await expect.poll(() => period.innerText()).toMatch(/8\.5折.+8周.+7,400.+6,290.+最划算/s)
  await school.getByText('折扣有效期限').waitFor()
  await button(page, '课程表').click()
  await sheet(page).getByText('拼读和晨间故事').waitFor()
  await closeSheet(page)
  await button(page, '课本').click()
  await sheet(page).getByText('目录').waitFor()
  await closeSheet(page)
  await button(page, '学员').click()
  await sheet(page).getByText('6 / 8 人').waitFor()
  await closeSheet(page)

  await button(page, '展开全部 6 个班级（还有 1 个）').tap()
  await school.getByRole('radio', { name: '青少年写作班' }).waitFor()
  expect(await school.getByText('幼儿上午班').count(), 'it is full').toBe(0)
  await school.getByRole('radio', { name: '假期营' }).click()
  await expect.poll(() => period.innerText()).toMatch(/8折.+4周.+3,584/s)
  await button(page, '课程表').click()
  const english = sheet(page).getByRole('tab', { name: '英文' })
  await english.click()
  await sheet(page).locator('img[src*="timetable-02"]').waitFor()
  await closeSheet(page)

  await button(page, /开班日历/).click()
  await sheet(page).locator('button.birthday').first().click()
  await sheet(page).getByRole('heading', { name: '新开课程' }).waitFor()
  await closeSheet(page)

  await school.getByRole('radio', { name: '2周' }).click()
  await expect.poll(() => period.innerText()).toContain('2周')
  await button(page, /[冬夏]令营/).click()
  await school.getByRole('tab', { name: /月\d+日 - /, selected: true }).waitFor()
  expect(await period.innerText()).toContain('2周')

  await reopenApp(page, pathOf(109))
  await school.getByRole('radio', { name: '示例' }).first().waitFor()
})

test('a family meets the teachers and their books; nothing of it follows to the next school', async () => {
  const page = await openPhone()
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      Object.assign(window, { lastPlayed: this })
      return play.call(this)
    }
  })
  const isHeard = () => page.evaluate(() => (window as { lastPlayed?: HTMLMediaElement }).lastPlayed?.paused === false)
  const school = page.locator('.slide.open')
  const openSchool = (id: number) => page.locator(`#home-inst-${id}`).getByRole('heading').first().tap()
  await page.getByRole('searchbox').fill('Language Centre')
  await openSchool(101)

  await school.getByRole('button', { name: 'CELTA' }).click()
  const certificate = sheet(page).getByRole('tabpanel')
  await certificate.getByText('剑桥英语教师资格证').waitFor()
  await sheet(page).getByRole('tab', { name: 'TESOL' }).click()
  await certificate.getByText('★★★★☆').waitFor()
  await closeSheet(page)

  const level = school.locator('.levels').getByRole('tab', { selected: true })
  const firstLevel = await level.innerText()
  await school.getByRole('button', { name: '下一级' }).click()
  await expect.poll(() => level.innerText()).not.toBe(firstLevel)
  await school.getByRole('button', { name: '教材说明' }).click()
  await sheet(page).getByText('建议年龄').waitFor()
  await closeSheet(page)

  const teachers = school.getByRole('group', { name: '师资力量' })
  await teachers.press('ArrowLeft')
  await school.getByRole('button', { name: '教学理念' }).click()
  await sheet(page).getByText('先动手，英语自己会跟上来').waitFor()
  await sheet(page).waitFor({ state: 'detached' })
  await school.getByRole('button', { name: '详情预览' }).click()
  await school.getByRole('button', { name: '播放视频介绍' }).click()
  await expect.poll(isHeard).toBe(true)
  await closeSheet(page)

  await teachers.press('ArrowRight')
  await school.getByRole('button', { name: '播放语音介绍', pressed: false }).click()
  await expect.poll(isHeard).toBe(true)
  await page.goBack()
  await expect.poll(isHeard, { timeout: 2000 }).toBe(false)

  await openSchool(102)
  await teachers.getByText('擅长领域').first().waitFor()
  expect(await school.getByText(/莎拉·怀特|少儿全日班/).count()).toBe(0)
})

test('teachers and materials that could not be loaded come with another try', async () => {
  const page = await openPhone({ path: pathOf(102), expectErrors: [/loadInstitutionFaculty failed/] })
  await page.context().route(/scope=faculty/, route => route.abort())
  await reopenApp(page, pathOf(101))
  const tryAgain = frontPage(page).getByRole('button', { name: '再试一次' })
  // A newer record of the school would ask for them by itself.
  await page.waitForLoadState('networkidle')
  await tryAgain.nth(1).waitFor()
  await page.context().unroute(/scope=faculty/)
  await tryAgain.first().click()
  await frontPage(page).getByRole('group', { name: '师资力量' }).waitFor()
  await frontPage(page).getByRole('group', { name: '教学教材' }).waitFor()
})
