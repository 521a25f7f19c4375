import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { AdminBankQuestionsAnswer } from '@/model/level-test/bank-answers'
import { middleOf, putFinger, swipe } from '../support/finger'
import { apiAs, followLink, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { EXAM } from '../support/level-test'

const MANAGER = '/#/subPkgCefr/cefr-bank-manage/cefr-bank-manage'

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
const toast = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()

async function useRail(card: Locator, action: string): Promise<void> {
  await swipe(card.page(), await middleOf(card.locator('header')), -80)
  await button(card, action).tap()
}

test('an administrator approves a page in each section, deletes one question and corrects another', async () => {
  const server = await startOwnServer()
  const approved = (query = '') =>
    apiAs('admin', server).get<AdminBankQuestionsAnswer>(
      `/admin/cefr/local-bank/5-below/questions?auditFilter=approved${query}`,
    )
  const clear = { confirmText: '我确定删除当前题库' }
  await apiAs('admin', server).post('/admin/cefr/local-bank/5-below/clear', clear)
  const page = await openPhone({ as: 'admin', server, path: MANAGER })
  const tab = (name: string | RegExp) => frontPage(page).getByRole('tab', { name })
  const cards = page.locator('.question')

  const range = page.getByLabel('年龄区间')
  const saved = await range.inputValue()
  await range.fill('4 岁以下')
  await page.locator('.band-dial .slot').last().tap()
  await reopenApp(page, MANAGER)
  await page.locator('.band-dial .slot').first().tap()
  await expect.poll(() => range.inputValue()).toBe(saved)
  await button(page, '恢复修改').tap()
  await expect.poll(() => range.inputValue()).toBe('4 岁以下')

  await tab('题库管理').tap()
  for (const section of ['听力', '口语', '阅读', '写作']) {
    await tab(section).tap()
    await tab(/^99\s*待审核/).waitFor()
    const finger = await putFinger(page, await middleOf(button(cards.first(), '通过')))
    await page.getByText('通过当前页').waitFor()
    await finger.lift()
    await page.getByText('通过当前页').tap()
    await tab(/^30\s*已通过/).waitFor()
  }

  await tab('听力').tap()
  await useRail(cards.filter({ hasText: 'mum' }), '删除')
  await page.getByRole('dialog').getByRole('button').last().tap()
  await tab(/^29\s*已通过/).waitFor()
  await expect.poll(() => cards.first().innerText()).toMatch(/#1[^]*dad/)

  await useRail(cards.first(), '修改')
  await page.getByLabel('单词', { exact: true }).fill(' Grandpa ')
  await reopenApp(page, MANAGER)
  await tab('题库管理').tap()
  await button(page, '恢复修改').tap()
  await button(page, '匹配单词配图').tap()
  await button(page, '确认保存').tap()
  await cards.filter({ hasText: 'grandpa' }).getByText('👴').waitFor()
  expect(await approved('&section=listening&limit=1')).toMatchObject({
    list: [{ vocabWord: 'grandpa', listenText: 'grandpa', imageHint: '👴' }],
  })
  await button(page, '同步').tap()
  await toast(page, '已同步最新题库')
  expect(await approved()).toMatchObject({ total: 119, poolSize: 395 })

  await followLink(page, `${EXAM}?ageKey=5-below`)
  await page.getByText('总题 1/40').waitFor()
}, 120_000)
