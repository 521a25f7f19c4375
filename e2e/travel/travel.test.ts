import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sleepMs } from '@/base/timers'
import type { TravelPackingAnswer } from '@/model/travel/packing-state'
import { middleOf, putFinger } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, setOnline, startOwnServer, switchAccount } from '../support/harness'

const GUIDE = '/#/subPkgTravel/travel-guide/travel-guide'
const EDITOR = '/#/subPkgAdminExtra/admin-packing-list/admin-packing-list'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const toast = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()
const tick = (page: Page, name: string, checked?: boolean) => page.getByRole('checkbox', { name, checked })
const stage = (page: Page, title: string) => page.locator('.stage', { hasText: title })

async function confirm(page: Page, typed?: string): Promise<void> {
  const dialog = page.locator('.dialog')
  if (typed) await dialog.getByRole('textbox').fill(typed)
  await button(dialog, '确定').tap()
  await dialog.waitFor({ state: 'detached' })
}

test('a family packs everything and reads the airport page: both stages are done, also after a restart', async () => {
  const page = await openPhone({ as: 'parent', server: await startOwnServer(), path: GUIDE })
  await stage(page, '已备 9/21').getByText('进行中').waitFor()

  await button(page.locator('.pack', { hasText: '耳机' }), '隐藏物品').tap()
  await confirm(page)
  await button(page, '恢复隐藏项 (2)').tap()
  await page.getByRole('button', { name: /耳机\s*恢复/ }).tap()
  await tick(page, '耳机').waitFor()
  await button(page.locator('.pack', { hasText: '泳镜' }), '删除自定义').tap()
  await confirm(page)
  await stage(page, '已备 9/20').waitFor()
  await button(page, '添加自定义物品').first().tap()
  await confirm(page, ' 出生证明 ')
  await tick(page, '出生证明').waitFor()

  for (let packed = 10; packed <= 21; packed++) {
    await page.getByRole('checkbox', { checked: false }).first().tap()
    await stage(page, `已备 ${packed}/21`).waitFor()
  }
  await stage(page, '机场环节').getByText('进行中').tap()
  await frontPage(page).getByText('入境检查要点').waitFor()
  await page.goBack()
  await stage(page, '机场环节').getByText('已完成').waitFor()

  await reopenApp(page, GUIDE)
  await stage(page, '入境前').getByText('已完成').waitFor()
  expect(await page.locator('.figures b').allTextContents()).toEqual(['100%', '2/7'])
})

test('a tick never replaces a list that could not be read', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, expectErrors: [/Failed to load resource/] })
  await page
    .context()
    .route('**/user/travel-packing', route => (route.request().method() === 'GET' ? route.abort() : route.continue()))
  await reopenApp(page, GUIDE)
  await tick(page, '耳机').tap()
  await toast(page, '加载失败')

  await page.context().unrouteAll()
  await tick(page, '耳机').tap()
  await tick(page, '耳机', true).waitFor()
  const { state } = await apiAs('parent', server).get<TravelPackingAnswer>('/user/travel-packing')
  expect(state?.checked).toMatchObject({ i_passport: true, i_earphone: true })
})

test('on a slow line quick ticks follow one another, and none is lost', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'parent', server, path: GUIDE })
  await page.context().route('**/user/travel-packing', async route => {
    if (route.request().method() === 'PUT') await sleepMs(500)
    await route.continue()
  })
  for (const name of ['防晒霜', '耳机', '泳镜']) await tick(page, name, false).tap()
  for (const name of ['防晒霜', '耳机', '泳镜']) await tick(page, name, true).waitFor()
  const { state } = await apiAs('parent', server).get<TravelPackingAnswer>('/user/travel-packing')
  expect(state?.checked).toMatchObject({ i_sunscreen: true, i_earphone: true })
})

test('two parents pack at the same time, one of them without network for a while: all ticks stay', async () => {
  const server = await startOwnServer()
  const [home, hotel] = await Promise.all(
    [1, 2].map(() => openPhone({ as: 'parent', server, path: GUIDE, expectErrors: [/Failed to load resource/] })),
  )
  await tick(home!, '防晒霜', false).waitFor()
  await tick(hotel!, '耳机', false).waitFor()
  await setOnline(hotel!, false)
  await tick(hotel!, '耳机').tap()
  await tick(hotel!, '耳机', true).waitFor()
  await hotel!.getByText('联网后自动同步').waitFor()
  await tick(home!, '防晒霜').tap()
  await tick(home!, '防晒霜', true).waitFor()

  await setOnline(hotel!, true)
  await tick(hotel!, '防晒霜', true).waitFor()
  await hotel!.getByText('联网后自动同步').waitFor({ state: 'detached' })
  const { state } = await apiAs('parent', server).get<TravelPackingAnswer>('/user/travel-packing')
  expect(state?.checked).toMatchObject({ i_passport: true, i_sunscreen: true, i_earphone: true })
})

test("an administrator moves a category and renames an item: the family's ticks stay", async () => {
  const page = await openPhone({ as: 'admin', server: await startOwnServer(), path: EDITOR })
  const start = await middleOf(button(page, '资金支付'))
  const finger = await putFinger(page, start)
  await page.locator('[data-drag-item=lifted]').waitFor()
  await finger.moveTo({ ...start, y: start.y - 300 })
  await finger.lift()
  await toast(page, '分类顺序已更新')
  await page.locator('.toast').waitFor({ state: 'detached' })

  await button(page, '酒店预订单').tap()
  await confirm(page, '住宿确认单')
  await button(page, '保存至服务器').tap()
  await toast(page, '已保存')

  await switchAccount(page, 'parent', GUIDE)
  await tick(page, '住宿确认单', true).waitFor()
  expect((await page.locator('.card h3').allTextContents()).slice(0, 2)).toEqual(['资金支付', '证件文件'])
})

test('the rate page converts both ways at a rate that is handed over', async () => {
  const page = await openPhone({ path: '/#/subPkgTravel/exchange-rate/exchange-rate?rate=1.62&date=2020-03-05' })
  const field = (name: string) => page.getByRole('textbox', { name, exact: true })
  await page.getByText('汇率日3月5日（待更新）').waitFor()
  await field('人民币').fill('100')
  await page.getByText('≈ 61.73 马币').waitFor()
  await field('马币').fill('1,000')
  expect(await field('人民币').inputValue()).toBe('1620')
  await button(page, '清除').first().tap()
  await expect.poll(() => field('马币').inputValue()).toBe('')
})
