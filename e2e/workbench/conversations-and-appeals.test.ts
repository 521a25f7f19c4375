import { childWithIdCard, letAdministratorsReply } from '../support/arrange'
import { expect, test } from 'vitest'
import { familyUid } from '../../server/demo/families'
import { demoLearners } from '../../server/demo/learners'
import { frontPage, startOwnServer } from '../support/harness'
import { button, cardOf, confirmDialog, layersClosed, openWorkbench, panelTab, WAIT } from './workbench-steps'

test('a conversation is only read, until the settings allow a reply', async () => {
  const server = await startOwnServer()
  const page = await openWorkbench({ server }, '会话审核')
  const bench = frontPage(page).locator('.workbench')
  const row = bench.locator('.conversation button').first()
  await bench.getByText('（当前仅可查看）').waitFor()
  await row.tap()
  await bench.getByText('仅可查看会话').waitFor()
  expect(await bench.getByRole('textbox').count()).toBe(0)

  await bench.getByRole('button', { name: '聊天记录' }).tap()
  await page.getByRole('dialog', { name: '聊天记录' }).waitFor()
  await page.goBack()
  await layersClosed(page)
  await page.goBack()
  await row.waitFor()

  letAdministratorsReply(server)
  await panelTab(page, '上架审核').tap()
  await panelTab(page, '会话审核').tap()
  await bench.getByRole('tab', { name: '语言机构' }).tap()
  await bench.getByText('可代为回复').waitFor()
  await row.tap()
  await bench.getByRole('textbox').fill('平台已代为跟进')
  const sent = page.waitForResponse(
    answer => answer.request().method() === 'POST' && answer.url().includes('/messages'),
  )
  await button(bench, '发送').tap()
  await sent
  await button(bench, '返回').tap()
  await row.getByText('平台已代为跟进').waitFor()
})

test('an appeal is shown with its private photos, and its approval moves the child', async () => {
  const server = await startOwnServer()
  const page = await openWorkbench({ server }, '申诉审核')
  const card = cardOf(page, '老周在路上')
  const loadedPhotos = () =>
    card.locator('img').evaluateAll(all => (all as HTMLImageElement[]).filter(photo => photo.naturalWidth > 0).length)
  await expect.poll(loadedPhotos, WAIT).toBe(3)

  await button(card, '通过').tap()
  await confirmDialog(page)
  await frontPage(page).getByText('暂无待审核申诉').waitFor()
  await panelTab(page, '申诉审核').locator('.badge').waitFor({ state: 'detached' })
  expect(childWithIdCard(server, demoLearners.otherChild.idCardNo)?.uid).toBe(familyUid('老周在路上'))
})
