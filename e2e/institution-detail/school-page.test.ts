import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { normalizeBusinessHours } from '@/model/calendar/business-hours'
import { apiAs, frontPage, leaveFor, openPhone, startOwnServer } from '../support/harness'
import { restartOffline, untilKept } from '../support/kept-pictures'
import { approveChanges, OWN_SCHOOL, submitChanges } from '../support/school-changes'
import { readStored } from '../support/sessions'

const MINUTE = 60_000
const school = `/#/subPkg/institution-detail/institution-detail?id=${OWN_SCHOOL}`
const title = (page: Page, text: string) => frontPage(page).locator('h1, h2', { hasText: text })

test('whoever has a link sees the school without signing in, and goes on to the home page', async () => {
  const page = await openPhone({ path: `/app/inst/${OWN_SCHOOL}` })
  await title(page, 'Qiming Language Centre').waitFor()
  await frontPage(page).getByText('启明语言中心', { exact: true }).waitFor()
  await frontPage(page).getByRole('button', { name: '返回' }).click()
  await frontPage(page).locator('.tabbar').waitFor()

  const lost = await openPhone({ path: school.replace(/\d+$/, '99999'), expectErrors: [/loadInstitution failed/] })
  await title(lost, '机构不存在').waitFor()
  await frontPage(lost).getByRole('button', { name: '去首页' }).click()
  await frontPage(lost).locator('.tabbar').waitFor()
})

test('an open school follows its changes without moving what is being read, and is there without network', async () => {
  const server = await startOwnServer()
  const viewport = { width: 390, height: 480 }
  const online = await openPhone({
    server,
    viewport,
    keepsApp: true,
    expectErrors: [/failed|ERR_INTERNET_DISCONNECTED/],
  })
  await online.getByRole('searchbox').fill('Qiming')
  await frontPage(online).locator('main').getByText('Qiming Language Centre').first().click()
  // Only what somebody has seen is kept.
  await online.locator('.album img[src*="gallery"]').first().waitFor()
  await untilKept(online, 1)
  const intro = online.getByRole('heading', { name: '机构介绍' })
  const top = async () => (await intro.boundingBox())!.y
  await online
    .locator('.page-scroll', { has: intro })
    .last()
    .evaluate(area => area.scrollTo(0, 560))
  const before = await top()

  const name = 'Qiming Language Centre for Children and Families in Subang Jaya'
  const businessHoursSchedule = normalizeBusinessHours({ openTime: '07:45', closeTime: '21:15' })
  await submitChanges(server, { name, businessHoursSchedule })
  await approveChanges(server)
  await leaveFor(online, 2 * MINUTE)
  await title(online, name).waitFor()
  // A page scrolls by whole pixels, while a line of the name is a part of one higher.
  expect(await top()).toBeCloseTo(before, -1)

  const keptSchools = () => readStored(online, 'inst_detail_views_disk_v1')
  await expect.poll(async () => JSON.stringify(await keptSchools())).toContain(name)
  const page = await restartOffline(online, school, 2)
  await title(page, name).waitFor()
  await frontPage(page)
    .getByRole('button', { name: /营业中|休息中/ })
    .click()
  await frontPage(page).getByText('07:45-21:15').first().waitFor()
  await frontPage(page).getByRole('heading', { level: 1 }).click()
  // Whichever photo it has turned to by now.
  await frontPage(page).locator('.album').click()
  await page.getByRole('dialog', { name: '相册' }).locator('img').first().waitFor()
})

test('a school that staff take offline is gone from a phone that has it open, and stays gone', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, expectErrors: [/failed/] })
  const card = frontPage(page).locator('article', { hasText: '启明语言中心' })
  await page.getByRole('searchbox').fill('启明')
  await card.click()
  await title(page, 'Qiming Language Centre').waitFor()
  await apiAs('admin', server).patch(`/admin/institutions/${OWN_SCHOOL}/offline`)
  await leaveFor(page, 11 * MINUTE)
  await title(page, '机构不存在').waitFor()
  await page.reload()
  await title(page, '机构不存在').waitFor()
  await frontPage(page).getByRole('button', { name: '去首页' }).click()
  await page.getByRole('searchbox').fill('启明')
  await frontPage(page).getByText('暂无匹配机构').waitFor()
  expect(await card.count()).toBe(0)
})
