import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoLearners } from '../../server/demo/learners'
import { signIn } from '../support/accounts'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'
import { button, skipSections, untilQuestion } from '../support/level-test'

const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).tap()

async function examQueryOf(page: Page): Promise<Record<string, string>> {
  await page.waitForURL(/cefr-assessment\/exam\?/)
  return Object.fromEntries(new URLSearchParams(page.url().split('?')[1]))
}

async function openFromHome(page: Page): Promise<void> {
  // The first tap unfolds the card.
  await button(page, /^评测|^英语分级评测/).tap()
  await button(page, '英语分级评测').tap()
  await button(page, '知道了').tap()
}

test('a returning family signs in on the way, and its second learner goes on after a stray back and a sign-out', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server })
  await openFromHome(page)
  await page.getByRole('dialog', { name: '选择评测方式' }).waitFor()
  await page.keyboard.press('Escape')
  await button(page, '开始评测').tap()
  await button(page, '登录并创建档案').tap()
  await signIn(page, '13800010001')
  await page.getByRole('radio', { name: /本人/ }).tap()
  await button(page, '开始评测').last().tap()
  const paper = { ageKey: '15-plus', profileId: String(demoLearners.mother.id) }
  expect(await examQueryOf(page)).toMatchObject(paper)

  await skipSections(page, '听力', '口语', '阅读')
  for (let number = 31; number < 39; number++) {
    await untilQuestion(page, number)
    await button(page, '跳过本题').tap()
  }
  await untilQuestion(page, 39)
  await page.goBack()
  await button(page, '开始评测').tap()
  await answer(page, '继续作答')
  await untilQuestion(page, 39)

  const otherPhone = apiAs('parent', server)
  const { list } = await otherPhone.get<{ list: { deviceId: string }[] }>('/user/devices')
  for (const { deviceId } of list) await otherPhone.delete(`/user/devices/${deviceId}`).catch(() => {})
  await answer(page, '重新登录')
  await signIn(page, '13800010001')
  expect(await examQueryOf(page)).toMatchObject(paper)
  await answer(page, '继续作答')
  await untilQuestion(page, 39)
  await skipSections(page, '写作')
  await button(page, '交卷').tap()

  await button(page, '评测记录').tap()
  const tests = frontPage(page).locator('.tests .row')
  await expect.poll(() => tests.count()).toBe(2)
  await page.goBack()
  await button(page, '再测一次').tap()
  await button(page, '年龄 档案 15岁以上').waitFor()
  await button(page, '开始评测').tap()
  expect(await examQueryOf(page)).toMatchObject(paper)
}, 180_000)
