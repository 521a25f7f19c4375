import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { followLink, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'

const SETTINGS = '/#/subPkg/system-settings/system-settings'
const SCHOOL = '/#/subPkg/institution-detail/institution-detail?id=101'

const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name })

test('a family can no longer order, and loses its favourites, when an administrator says so', async () => {
  const server = await startOwnServer()
  const family = await openPhone({ as: 'promoter', server, path: SCHOOL })
  const front = frontPage(family)
  await front.locator('.classes-card').waitFor()
  const synced = family.waitForResponse(
    answer => answer.url().includes('content-records/sync') && answer.request().postDataJSON().favorites.length > 0,
  )
  await button(front, /收藏/).click()
  await synced

  const page = await openPhone({ as: 'admin', server })
  const loaded = page.waitForResponse(/translate-settings/)
  await followLink(page, SETTINGS.slice(2))
  await loaded
  const codeLife = page.getByLabel(/^验证码有效期/)
  await codeLife.fill('240')
  await reopenApp(page, SETTINGS)
  await button(page, '恢复修改').tap()
  expect(await codeLife.inputValue()).toBe('240')
  await page.getByRole('switch', { name: '订单开关' }).tap()
  await page.getByLabel('API Key').fill('open-sesame')
  await button(page, '保存').tap()
  await page.getByText('系统设置已保存').waitFor()
  expect(await page.getByPlaceholder('留空表示不修改').inputValue()).toBe('')
  await button(page, '清空所有收藏和历史记录').tap()
  await button(page.locator('.dialog'), '清空所有收藏和历史记录').tap()
  await page.getByText(/已删除收藏 [1-9]\d* 条/).waitFor()

  await button(front, '立即报名').click()
  await button(front, '立即付款').click()
  await button(family.locator('.dialog'), '提交订单').click()
  await family.getByText('订单功能暂未开放').waitFor()
  await reopenApp(family, '/#/subPkg/my-favorites/my-favorites')
  await front.locator('.empty').first().waitFor()
  await expect.poll(() => front.locator('.record').count()).toBe(0)
})

test('settings that could not be read offer another try, and no form with defaults to save', async () => {
  const page = await openPhone({ as: 'admin' })
  await page.route('**/admin/system-settings', route => route.fulfill({ status: 503, json: { message: '稍后再试' } }))
  await followLink(page, SETTINGS.slice(2))
  await page.getByText('稍后再试').waitFor()
  expect(await button(page, '保存').count()).toBe(0)
  await page.unrouteAll()
  await button(page, '再试一次').tap()
  await button(page, '保存').waitFor()
})
