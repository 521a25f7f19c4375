import { expect, test } from 'vitest'
import type { ReviewListAnswer } from '@/model/reviews/review-answers'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer, switchAccount } from '../support/harness'
import {
  button,
  cardOf,
  choose,
  layersClosed,
  openSheet,
  openWorkbench,
  panelTab,
  WAIT,
  WORKBENCH,
} from './workbench-steps'

test('a review loses a picture and is approved as projected; another is rejected, and its author told why', async () => {
  const server = await startOwnServer()
  const page = await openWorkbench({ server }, '评价审核')
  const card = cardOf(page, '第二周就敢自己点餐了')

  let sheet = await openSheet(page, button(card, '通过审核'))
  const weight = () => sheet.locator('output').textContent()
  expect(await weight()).toBe('2.0')
  await sheet.getByRole('checkbox').tap()
  await sheet.getByRole('slider').fill('13')
  await reopenApp(page, WORKBENCH)
  await panelTab(page, '评价审核').tap()
  await button(card, '移除').last().tap()
  await panelTab(page, '上架审核').tap()
  await panelTab(page, '评价审核').tap()
  await card.getByText('已剔除部分媒体').waitFor()
  sheet = await openSheet(page, button(card, '通过审核'))
  expect(await weight()).toBe('1.3')
  await sheet.getByRole('checkbox').tap()
  await sheet.getByRole('checkbox').tap()
  await expect.poll(weight).toBe('1.3')
  await button(sheet, '2 学员').tap()
  await button(sheet, '较差').tap()
  const projected = Number(await sheet.locator('.projection b').textContent())
  const published = () => apiAs('parent', server).get<ReviewListAnswer>('/institutions/public/102/reviews')
  expect((await published()).stats?.displayRating).not.toBe(projected)

  let approvals = 0
  page.on('request', request => (approvals += Number(request.url().endsWith('/approve'))))
  await button(sheet, '确认通过').dblclick()
  await card.waitFor({ state: 'detached' })
  const { list, stats } = await published()
  expect([approvals, stats?.displayRating]).toEqual([1, projected])
  expect(list[0]).toMatchObject({ rating: 2, images: [{ key: expect.stringContaining('lesson-lunch') }], videos: [{}] })

  await layersClosed(page)
  const own = cardOf(page, '今天第一次去书院')
  sheet = await openSheet(page, button(own, '驳回'))
  await button(sheet, '确认驳回').tap()
  await page.getByText('请填写驳回原因', { exact: true }).waitFor()
  await sheet.getByRole('textbox').fill('请写上课的感受')
  const besideSheet = { x: 195, y: 20 }
  await page.touchscreen.tap(besideSheet.x, besideSheet.y)
  await layersClosed(page)
  await reopenApp(page, WORKBENCH)
  await panelTab(page, '评价审核').tap()
  sheet = await openSheet(page, button(own, '驳回'))
  await button(sheet, '确认驳回').tap()
  await own.waitFor({ state: 'detached' })

  await switchAccount(page, 'parent', '/#/pages/customer-service/customer-service')
  await frontPage(page).getByRole('button', { name: '系统通知' }).tap()
  await page.getByText('驳回原因：请写上课的感受').first().waitFor()
})

test('a merchant’s reply is public once an administrator has approved it', async () => {
  const server = await startOwnServer()
  const page = await openPhone({
    as: 'merchant',
    server,
    path: '/#/subPkgAdmin/merchant-reviews/merchant-reviews?id=102',
  })
  const front = frontPage(page)
  const review = front.locator('article', { hasText: '接送都不用我跑' })
  await front.getByRole('tab', { name: '待回复' }).tap()
  const sheet = await openSheet(page, review.getByText('公开回复会出现在评价下方'))
  await sheet.getByRole('textbox').fill('好 ')
  await button(sheet, '回复').tap()
  await page.getByText('回复至少 2 个字').waitFor()
  await sheet.getByRole('textbox').fill('校车明年再加一班。')
  await page.reload()
  await expect.poll(() => sheet.getByRole('textbox').inputValue(), WAIT).toBe('校车明年再加一班。')
  await button(sheet, '回复').tap()
  await review.getByText('新增回复审核中').waitFor()

  await switchAccount(page, 'admin', WORKBENCH)
  await panelTab(page, '评价审核').tap()
  await choose(page, '商家回复')
  const card = cardOf(page, '校车明年再加一班')
  await button(card, '通过回复').tap()
  await expect.poll(() => card.count(), WAIT).toBe(0)

  await switchAccount(page, null, '/#/subPkg/institution-reviews/institution-reviews?id=102')
  await review.getByText('校车明年再加一班').waitFor()
})
