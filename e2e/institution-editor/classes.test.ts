/*
 * Drives the class part of the institution editor in a phone browser and checks the result in the
 * stored draft or on the pages a family opens. Each test starts its own server, so schools 101 and
 * 125 can be changed freely without one test seeing the other's edits. Taps go through the steps
 * shared in class-steps, where the sheet on top is looked up afresh at each use, so a step relies
 * on the one before it having opened the right sheet. What was saved is read back over the API by
 * storedDraft, not from the screen.
 */
import { openOrdersOf } from '../support/arrange'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { normalizeEnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { middleOf, swipe } from '../support/finger'
import { apiAs, followLink, frontPage, openPhone, startOwnServer } from '../support/harness'
import type { AppServer } from '../support/server'
import { classesCard, editorOf, pickPhoto, pickRow, press, toast, topLayer } from './class-steps'

const EMPTY_SCHOOL = 125

/** Of this side: a school and the staff have a draft each. */
async function storedDraft(server: AppServer, id: number, side: 'merchant' | 'admin' = 'admin') {
  // The side picks both the account and the route, so the two can't drift apart. With no draft the
  // spread adds nothing and the config is normalized from undefined.
  const { draft } = await apiAs(side, server).get<InstitutionEditAnswer>(`/${side}/institutions/${id}`)
  return { ...draft, enrollmentConfig: normalizeEnrollmentConfig(draft?.enrollmentConfig) }
}

async function addPresetClass(page: Page, preset: string, textbook?: string): Promise<void> {
  await press(classesCard(page).locator('.head'), '+ 添加班级')
  await press(topLayer(page), preset)
  if (textbook) {
    // The name of this button is matched by its start only, so whatever follows 选择课本 in it doesn't
    // matter.
    await press(topLayer(page), /^选择课本/)
    await pickRow(page, textbook)
  }
  await press(topLayer(page), '确定添加')
}

/** Confirms a sheet while this wheel in it is still on its way to another row, counted from 0. */
async function confirmWhileTurning(wheel: Locator, row: number): Promise<void> {
  // Everything runs inside the page in one go: a tap sent from the test would need more round
  // trips, and the wheel could have come to rest by then.
  await wheel.evaluate(async (rows, row) => {
    const turned = new Promise(resolve => rows.addEventListener('scroll', resolve, { once: true }))
    // Rows are taken to be equally high, so the offset is the row times the height of the first
    // one: row 3 of 40-pixel rows is at 120.
    rows.scrollTop = row * rows.firstElementChild!.clientHeight
    // The first scroll event is enough. Waiting for the end of the scroll would defeat the purpose
    // of this helper.
    await turned
    // The confirm button is taken to be the last .btn of the dialog, so a button added after it
    // would be clicked instead.
    const buttons = rows.closest('[role=dialog]')!.querySelectorAll<HTMLElement>('.btn')
    buttons[buttons.length - 1]!.click()
  }, row)
}

/** Leaves this class as the only one on the home card. */
async function showOnHomeCard(page: Page, name: RegExp): Promise<void> {
  await press(classesCard(page), '+ 设定首页展示班级')
  const ticked = topLayer(page).getByRole('checkbox', { checked: true })
  // At least one class must be ticked beforehand. Without this wait the count could be 0 because
  // the sheet isn't drawn yet, and the loop below would leave the old ticks standing.
  await ticked.first().waitFor()
  // Each tap unticks the first match, which drops out of the locator, so the next one moves up to
  // first place until none is left.
  while ((await ticked.count()) > 0) await ticked.first().tap()
  await press(topLayer(page), name, 'checkbox')
  await press(topLayer(page), '确认')
}

test('a school adds a class with a student and a textbook, and puts it on its home card', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'merchant', server, path: editorOf(EMPTY_SCHOOL) })
  await press(frontPage(page), '常规编辑', 'tab')
  await addPresetClass(page, '青少年班', 'Power Up')

  await press(classesCard(page), '展开', 'tab')
  const seat = classesCard(page).locator('.seat').first()
  await press(seat, /^英文名/)
  // Typed in lower case with spaces around it on purpose: the draft must hold Anna.
  await topLayer(page).getByRole('textbox').fill(' anna ')
  await press(topLayer(page), '确定')
  await press(seat, /^国籍/)
  await topLayer(page).getByRole('button', { name: /中国/ }).first().tap()
  await classesCard(page).getByText('1/8').waitFor()

  await showOnHomeCard(page, /^青少年班/)
  await press(frontPage(page), '保存草稿')
  await toast(page, '草稿已保存')
  const { enrollmentConfig, homeShowcaseClassKeys, classMaxCount } = await storedDraft(server, EMPTY_SCHOOL, 'merchant')
  // The showcase holds keys, not classes, so the key leads to the class that was added. That ties
  // the home card to the same class whose fields are checked next.
  const added = enrollmentConfig.classes[homeShowcaseClassKeys![0]!]!
  expect(added).toMatchObject({
    labelEn: 'Teen class',
    minAge: 13,
    enrolled: 1,
    textbook: { name: 'Power Up', added: true },
  })
  expect(added.students[0]).toMatchObject({ nameEn: 'Anna', nationality: '中国' })
  expect([homeShowcaseClassKeys!.length, classMaxCount]).toEqual([1, 8])
})

test('generated prices in USD with a discount are what a family sees and is asked to pay', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: editorOf(101, '&admin=1') })
  await addPresetClass(page, '成人班')
  await press(classesCard(page), '+添加学费')
  await press(topLayer(page), '智能', 'switch')
  // The prices start at 200 and rise by 150 a week. Row 3 of the range is the fourth, which gives
  // 200, 350, 500 and 650; the discount of 8 set below leaves 80%, so 160, 280, 400 and 520.
  await topLayer(page).getByLabel('单周价格').fill('200')
  await topLayer(page).getByLabel('递增价格').fill('150')
  await press(topLayer(page), 'USD')
  await confirmWhileTurning(topLayer(page).getByRole('listbox', { name: '生成范围' }), 3)
  await page.getByText('全部学费改为 USD？').waitFor()
  await press(topLayer(page), '确定')

  await press(classesCard(page), /设定折扣/)
  await press(topLayer(page), '全局折扣', 'tab')
  for (const name of ['启用折扣', '启用折扣期限']) {
    // A switch may already be on in the stored school, and a blind tap would then turn it off.
    const control = topLayer(page).getByRole('switch', { name, exact: true })
    if (!(await control.isChecked())) await control.tap()
  }
  for (const name of ['开始日期', '结束日期']) {
    const date = topLayer(page).locator('.field', { hasText: name })
    if (await date.getByText('清除').isVisible()) await press(date, '清除')
    // With no row named, pickRow takes the date the wheel opens on. That is why the draft is
    // checked only for a start date beginning with 20.
    await date.locator('.box').tap()
    await pickRow(page)
  }
  // 10 lies just outside the allowed 1 to 9.9, so the sheet must refuse it and stay open with the
  // field marked. The 8 goes into that marked field.
  await topLayer(page).getByPlaceholder('如 8 或 8.5').fill('10')
  await press(topLayer(page), '确定')
  await toast(page, '请输入 1～9.9 之间的折扣')
  await topLayer(page).locator('.refused input').fill('8')
  await press(topLayer(page), '确定')

  // White space is stripped because the currency and the amount may be set apart on the page.
  const salePrices = async () =>
    (await frontPage(page).locator('.periods .offer').allInnerTexts()).map(text => text.replace(/\s/g, ''))
  const PRICES = ['USD160', 'USD280', 'USD400', 'USD520']
  await expect.poll(salePrices).toEqual(PRICES)
  const fees = classesCard(page).getByRole('switch')
  if (await fees.isChecked()) await fees.tap()
  // The price in the pattern makes sure that the sheet, too, offers the class at its discounted
  // price.
  await showOnHomeCard(page, /^成人班.*USD\s160/)
  await press(frontPage(page), /更新发布/)
  await press(topLayer(page), '确认发布')
  await toast(page, '已发布')
  const { tuitionDiscountGlobal, enrollmentConfig } = await storedDraft(server, 101)
  expect(tuitionDiscountGlobal).toMatchObject({ zhe: 8, dateEnabled: true, startDate: expect.stringMatching(/^20/) })

  const family = await openPhone({ as: 'promoter', server })
  await frontPage(family)
    .getByText(/USD\s*160/)
    .first()
    .waitFor()
  await followLink(family, '/subPkg/institution-detail/institution-detail?id=101')
  await frontPage(family).locator('.classes-card').getByText('成人班', { exact: true }).last().click()
  await frontPage(family).locator('.classes-card .periods').getByText(/520/).click()
  await frontPage(family).getByRole('button', { name: '立即报名' }).click()
  await topLayer(family).getByRole('button', { name: '立即付款' }).click()
  await topLayer(family).getByRole('button', { name: '提交订单' }).click()
  // An array must match in length as well, so exactly one order may be open. The class was added
  // last, hence the last of classDefs.
  await expect
    .poll(() => openOrdersOf(server, 'promoter'))
    .toMatchObject([{ priceText: 'USD:520', line: { classKey: enrollmentConfig.classDefs.at(-1)!.key } }])
})

test('a timetable is read from a photo and corrected, and gets a photo in each language', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: editorOf(EMPTY_SCHOOL, '&admin=1') })
  const card = classesCard(page)
  await press(card, /添加课程表/)
  await press(card, '文本', 'tab')
  await press(card, '+ 识别课程表')
  await pickPhoto(page, 'white')
  await toast(page, '已添加 5 个时段')

  // The row is found by its 午餐 text, which stays the same when only Friday's activity is changed,
  // so the locator still holds after the edit.
  const lunch = card.locator('.swipe-row', { hasText: '午餐' })
  await lunch.tap()
  await swipe(page, await middleOf(lunch), -140)
  await press(lunch, '修改')
  await press(topLayer(page), '周五')
  await topLayer(page).getByLabel('周五课程').fill('野餐')
  await press(topLayer(page), '保存修改')
  await lunch.getByText('野餐').waitFor()

  await press(card, '图片', 'tab')
  for (const [language, color] of [
    ['中文', 'teal'],
    ['英文', 'orange'],
  ] as const) {
    await press(card, `+ 上传${language}课表`)
    await pickPhoto(page, color)
    // Until it is there, another upload can't begin.
    await card.getByText(`上传${language}课表`).waitFor({ state: 'detached' })
  }
  // A set keeps equal sources once, so a size of 2 proves that each language shows a picture of
  // its own.
  const sources = new Set()
  for (const language of ['英文', '中文']) {
    await press(card, language, 'tab')
    await card.locator('.photo .pic').tap()
    await topLayer(page).locator('img').waitFor()
    sources.add(await topLayer(page).locator('img').getAttribute('src'))
    await page.goBack()
    // The full-screen picture must be gone before the next round, or its img could be taken for
    // the one of the other language.
    await page.locator('.full-screen').waitFor({ state: 'detached' })
  }
  expect(sources.size).toBe(2)

  const photo = { key: expect.any(String) }
  // No save button is pressed in this test, so the draft is polled until the editor has stored it
  // by itself. Friday is day 5, and the other days keep 午餐.
  await expect
    .poll(async () => (await storedDraft(server, EMPTY_SCHOOL)).enrollmentConfig.scheduleLibrary.at(-1))
    .toMatchObject({
      scheduleImageZh: photo,
      scheduleImageEn: photo,
      schedule: expect.arrayContaining([expect.objectContaining({ activity: '午餐', dayActivities: { 5: '野餐' } })]),
    })
})
