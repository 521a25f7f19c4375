/*
 * Edits school 125 as an admin across the home card and the detail page, then checks the stored
 * draft in one go at the end. No save button is pressed, so the test also relies on the editor
 * storing its changes by itself. Dialogs are left in two ways, by a button or by a tap beside
 * them, and the difference matters for what is kept.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { middleOf, swipe } from '../support/finger'
import { apiAs, openPhone, startOwnServer } from '../support/harness'
import { pickPhoto } from '../support/photos'

const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })

test('a school gets a new region and tag, a framed cover, closed days and an intro with pictures', async () => {
  const server = await startOwnServer()
  const stored = () => apiAs('admin', server).get<InstitutionEditAnswer>('/admin/institutions/125')
  const path = '/#/subPkgAdmin/institution-edit/institution-edit?id=125&admin=1'
  const page = await openPhone({ as: 'admin', server, path })
  const dialog = page.getByRole('dialog')
  async function leaveBy(name: string) {
    await button(dialog, name).tap()
    // The dialog locator fits any dialog, so the old one must be gone before the next step looks
    // for its own.
    await dialog.waitFor({ state: 'detached' })
  }

  for (const [opener, box, name, done] of [
    ['管理区域', '中文区域名称', '云顶', '已添加区域'],
    ['管理首页标签', '中文标签名称', '山景教室', '已添加标签'],
  ] as const) {
    await button(page, opener).tap()
    await page.getByPlaceholder(box).fill(name)
    await button(dialog, '+ 添加').tap()
    await page.getByText(done).waitFor()
    await leaveBy('关闭')
  }
  await button(page, '含午餐').tap()

  await pickPhoto(page, button(page.locator('#edit-anchor-home'), '更换'), 'teal')
  await page.getByText('封面已更新').waitFor()
  // Dragging the frame 60 pixels to the negative side moves the focus, which the end of the test
  // expects above 60 on the x axis.
  await swipe(page, await middleOf(dialog.locator('.frame')), -60)
  await leaveBy('确定')

  await button(page, '点击设置 ▸').tap()
  // Days of next month lie ahead on whatever day the test runs.
  await button(page.locator('#edit-anchor-bh'), '下个月').tap()
  for (const day of ['14', '15', '16']) await button(page.locator('#edit-anchor-bh'), day).tap()
  await page.getByText('日历休息3天').waitFor()

  const nameDates = button(page, '+ 设置特殊日期')
  await nameDates.tap()
  await dialog.getByRole('textbox').last().fill('校庆放假')
  // Taps outside the dialog. The typed name must survive this, since the dialog is opened again
  // and confirmed without typing it anew.
  await page.touchscreen.tap(100, 60)
  await dialog.waitFor({ state: 'detached' })
  await nameDates.tap()
  await leaveBy('确认')

  await page.getByRole('tab', { name: '详情页面' }).tap()
  const introduction = button(page, /^机构简介/)
  await introduction.tap()
  await dialog.getByRole('textbox').fill(' 山上的小班课堂 ')
  await page.touchscreen.tap(100, 60)
  await dialog.waitFor({ state: 'detached' })
  // A text that was typed but not confirmed must not show on the page yet, though it must still be
  // in the box when 确定 is tapped next.
  expect(await introduction.textContent()).not.toContain('山上的小班课堂')
  await introduction.tap()
  await leaveBy('确定')
  await pickPhoto(page, button(page.locator('#edit-anchor-inst-intro'), /选择图片/), 'red', 'green', 'blue')
  await page.getByText('已上传3张').waitFor()

  // The pictures were added last, so the test waits for them before a single read checks all the
  // rest.
  await expect.poll(async () => (await stored()).draft?.introImages, { timeout: 10_000 }).toHaveLength(3)
  const draft = (await stored()).draft!
  expect(draft).toMatchObject({ region: '云顶', homeSloganTags: ['山景教室', '含午餐'], intro: '山上的小班课堂' })
  expect(draft.homeImages![0]).toMatchObject({ key: expect.any(String) })
  expect(draft.homeCoverFocus!.x).toBeGreaterThan(60)
  expect(JSON.stringify(draft.enrollmentCalendar)).toContain('校庆放假')
  // Only the day is compared, as the month depends on when the test runs.
  expect(draft.businessHoursSchedule!.closedDates.map(date => date.slice(-2))).toEqual(['14', '15', '16'])
})
