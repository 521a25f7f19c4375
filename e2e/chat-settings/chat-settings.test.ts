import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { AffiliateCsSettingsAnswer, CsSettingsAnswer } from '@/model/chat/settings-answers'
import { say } from '../chat/chat-steps'
import { apiAs, followLink, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { mainColourOf, pickPhoto } from '../support/photos'
import { OWN_SCHOOL } from '../support/school-changes'

const path = `/#/subPkgAdmin/merchant-cs-settings/merchant-cs-settings?id=${OWN_SCHOOL}`
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function answerDialog(page: Page, text: string): Promise<void> {
  await page.getByRole('dialog').getByRole('textbox').fill(text)
  await button(page, '确定').tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

test('a merchant changes avatar, hours and welcome text, and a new customer is greeted with them', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'merchant', server, path })
  const welcome = page.getByPlaceholder('用户首次咨询时自动发送（中文）')
  await welcome.fill(' 欢迎来启明！ ')
  await button(page, '周一').tap()
  await button(page, '周六').tap()
  await button(page, '开始 09:00').tap()
  await page.getByRole('dialog').getByText('10', { exact: true }).first().tap()
  await button(page, '完成').tap()
  await button(page, '开始 10:00').waitFor()

  // What was typed outlasts the way to the crop page and back.
  await pickPhoto(page, frontPage(page).getByText('点击更换'), 'red')
  await frontPage(page).getByRole('button', { name: '完成' }).tap()
  await expect.poll(() => mainColourOf(frontPage(page).locator('.avatar'))).toBe('red')
  await frontPage(page).getByText('点击更换').waitFor()

  // The browser has ended the app in the background.
  await reopenApp(page, path)
  expect(await welcome.inputValue()).toBe(' 欢迎来启明！ ')
  await button(page, '保存').tap()
  await page.getByText('已保存').waitFor()

  const family = await openPhone({
    as: 'supervisor',
    server,
    path: `/#/subPkgExtra/institution-cs-chat/institution-cs-chat?id=${OWN_SCHOOL}`,
  })
  await say(family, '你好')
  const greeting = frontPage(family).locator('.talk', { hasText: '欢迎来启明！' })
  await expect.poll(() => mainColourOf(greeting.locator('.avatar')), { timeout: 15_000 }).toBe('red')
  const { csConfig } = await apiAs('merchant', server).get<CsSettingsAnswer>(
    `/merchant/institutions/${OWN_SCHOOL}/cs-config`,
  )
  expect(csConfig!.days).toMatchObject({ mon: { mode: 'rest' }, sat: { startTime: '10:00', endTime: '18:00' } })

  await page.route('**/cs-config*', route => route.abort())
  await reopenApp(page, path)
  await page.getByRole('heading', { name: '加载客服设置失败' }).waitFor()
  expect(await button(page, '保存').count()).toBe(0)
  await page.unroute('**/cs-config*')
  await button(page, '再试一次').tap()
  expect(await welcome.inputValue()).toBe('欢迎来启明！')
})

test('a promoter keeps replies in a category and on their own, and has them in the chats with customers', async () => {
  const server = await startOwnServer({ plain: true })
  const page = await openPhone({
    as: 'promoter',
    server,
    path: '/#/subPkg/affiliate-cs-settings/affiliate-cs-settings',
  })
  await page.getByRole('spinbutton').fill('30')
  await button(page, '+ 添加分类').tap()
  await button(page, '确定').tap()
  await page.getByText('请输入分类名称').waitFor()
  await page.getByPlaceholder('输入分类名称').fill('接机')
  await page.getByPlaceholder('输入中文回复语').fill('航班号是多少？')
  await button(page, '确定').tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByRole('tab', { name: 'EN' }).first().tap()
  await button(page, '修改消息').first().tap()
  await answerDialog(page, 'Which flight?')
  await button(page, '+ 自定义回复').last().tap()
  await answerDialog(page, '好的')
  await button(page, '保存').tap()
  await page.getByText('已保存').waitFor()

  const { csConfig } = await apiAs('promoter', server).get<AffiliateCsSettingsAnswer>('/cs/affiliate/agent/cs-config')
  expect(csConfig).toMatchObject({
    idleCloseDays: 30,
    quickReplies: {
      categories: [{ title: '接机', replies: [{ content: '航班号是多少？', contentEn: 'Which flight?' }] }],
      customReplies: [{ content: '好的' }],
    },
  })

  await followLink(page, '/pages/customer-service/customer-service')
  await frontPage(page).locator('.conversation', { hasText: '糯米团子妈' }).tap()
  await button(page, '快捷').tap()
  await button(page, '接机').click()
  await button(page, '航班号是多少？').waitFor()
})
