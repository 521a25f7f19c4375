import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { HubItem } from '@/model/hub/hub-items'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { anyServer, apiAs, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { approveChanges, OWN_SCHOOL, submitChanges } from '../support/school-changes'
import {
  button,
  cardOf,
  choose,
  confirmDialog,
  layersClosed,
  openSheet,
  openWorkbench,
  panelTab,
  WAIT,
  WORKBENCH,
} from './workbench-steps'

test.each(anyServer)(
  'a merchant’s update is counted, compared and approved, and the home feed shows it (%s)',
  async (_name, options) => {
    const server = await startOwnServer(options)
    await submitChanges(server, { name: 'Qiming Family School' }, '改了名字')
    const page = await openPhone({ as: 'admin', server })
    const front = frontPage(page)
    await front.getByRole('searchbox').fill('Qiming')
    await front.getByRole('searchbox').press('Enter')
    await front.getByText('Qiming Language Centre').waitFor()
    await page.locator('.tabbar').getByText('消息').last().tap()
    await panelTab(page, '工作台').tap()
    const badge = async () => Number(await panelTab(page, '上架审核').locator('.badge').textContent())
    const waiting = await badge()

    const card = cardOf(page, 'Qiming Family School')
    await card.getByText('改了名字').waitFor()
    const sheet = await openSheet(page, card.getByText('查看对比'))
    expect(await sheet.getByRole('region', { name: '英文名称' }).innerText()).toMatch(
      /已发布\s+Qiming Language Centre\s+待审核\s+Qiming Family School/,
    )
    await sheet.getByRole('tab', { name: '并排预览' }).tap()
    await expect
      .poll(() => sheet.locator('mark').allInnerTexts(), WAIT)
      .toEqual([expect.stringContaining('Qiming Family School'), expect.stringContaining('师资')])
    await expect(apiAs('merchant', server).post('/merchant/institutions/102/withdraw-review')).rejects.toThrow()
    await button(sheet, '返回').tap()
    await layersClosed(page)

    await button(card, '通过').tap()
    await confirmDialog(page)
    await card.waitFor({ state: 'detached' })
    await expect.poll(badge, WAIT).toBe(waiting - 1)

    await page.locator('.tabbar').getByText('首页').last().tap()
    await front.getByText('Qiming Family School').first().waitFor()
  },
)

test('a school and an administrator work on one page, and families see only what was approved', async () => {
  const server = await startOwnServer()
  await approveChanges(server)
  const editor = `/subPkgAdmin/institution-edit/institution-edit?id=${OWN_SCHOOL}`
  const [school, admin] = await Promise.all([
    openPhone({ as: 'merchant', server, path: `/#${editor}` }),
    openPhone({ as: 'admin', server, path: `/#${editor}&admin=1` }),
  ])
  const slogan = (page: Page) =>
    frontPage(page)
      .getByPlaceholder(/中文口号/)
      .first()
  const address = (page: Page) => frontPage(page).getByPlaceholder(/88 Jalan/)
  const stored = async () => {
    const { item, draft } = await apiAs('merchant', server).get<InstitutionEditAnswer>(
      `/merchant/institutions/${OWN_SCHOOL}`,
    )
    return [item?.published, draft].map(content => [content?.homeSlogan, content?.address].join(', '))
  }
  const [before] = await stored()

  // The school is still writing when staff correct what is online.
  await frontPage(school).getByRole('tab', { name: '常规编辑' }).tap()
  await slogan(school).fill('还没写完')
  await button(frontPage(school), '保存草稿').tap()
  await school.getByText('草稿已保存').waitFor()
  await slogan(school).fill('周六也有亲子班')
  await address(admin).fill('10 Lorong Pelita')
  await button(frontPage(admin), '🚀 更新发布').tap()
  await confirmDialog(admin)
  await admin.getByText('已发布', { exact: true }).first().waitFor()
  expect(await stored()).toEqual([before!.replace(/,.*/, ', 10 Lorong Pelita'), '还没写完, 10 Lorong Pelita'])

  await button(frontPage(school), '提交更新审核').tap()
  await confirmDialog(school)
  await school.getByText(/已提交审核。平台工作人员也修改了这里/).waitFor()

  // The reviewer corrects a word, comes back to the same card, and approves it with the correction.
  await reopenApp(admin, WORKBENCH)
  const card = cardOf(admin, '启明语言中心')
  await button(card, '修改').tap()
  await expect.poll(() => slogan(admin).inputValue(), WAIT).toBe('周六也有亲子班')
  await slogan(admin).fill('周六也有亲子课')
  await admin.goBack()
  const sheet = await openSheet(admin, card.getByText('平台已修改提交的内容'))
  expect(await sheet.getByRole('region', { name: '首页标语（中）' }).first().innerText()).toMatch(/亲子班[^]*亲子课/)
  await button(sheet, '返回').tap()
  await layersClosed(admin)
  await button(card, '通过').tap()
  await confirmDialog(admin)
  await card.waitFor({ state: 'detached' })
  const approved = '周六也有亲子课, 10 Lorong Pelita'
  expect(await stored()).toEqual([approved, approved])
})

test('what is decided has no live buttons: while its list loads, after a colleague, under a late answer', async () => {
  const server = await startOwnServer()
  const page = await openWorkbench({ server })
  const school = cardOf(page, '红花树英语')
  await school.waitFor()

  await apiAs('admin', server).post('/admin/institutions/126/approve')
  let release = () => {}
  const held = new Promise<void>(resolve => (release = resolve))
  await page.route('**/admin/institutions/pending', route => held.then(() => route.continue()))
  await button(school, '驳回').tap()
  await confirmDialog(page)
  await page.getByText('该内容已被处理').waitFor()
  expect(await button(school, '通过').isDisabled()).toBe(true)
  expect(await button(cardOf(page, '启明'), '通过').isDisabled()).toBe(false)

  await choose(page, '已驳回')
  await cardOf(page, '咖啡角').waitFor()
  const late = page.waitForResponse('**/admin/institutions/pending')
  release()
  await late
  expect(await frontPage(page).locator('.work-list h3').allInnerTexts()).toEqual([expect.stringContaining('咖啡角')])

  await choose(page, '住宿', '待审核')
  await button(cardOf(page, '古晋猫屋旁单间'), '通过').tap()
  await frontPage(page).getByText('暂无待审核内容').waitFor()
})

test('who goes on tapping approves one service, and none that has moved up unread', async () => {
  const server = await startOwnServer()
  const supervisor = apiAs('supervisor', server)
  const { list } = await supervisor.get<{ list: HubItem[] }>('/admin/hub/items?module=english&sub=intl-school')
  const online = list.filter(({ status, has_pending }) => status === 'online' && !has_pending).slice(0, 3)
  for (const item of online)
    await supervisor.put(`/admin/hub/items/${item.id}`, { ...item, revision: undefined, title: `新${item.title}` })
  const page = await openWorkbench({ server, doubleTaps: true })
  await choose(page, '国际学校')
  const approvals = frontPage(page).locator('.work-list').getByRole('button', { name: '通过', exact: true })
  await expect.poll(() => approvals.count(), WAIT).toBeGreaterThan(2)
  const waiting = await approvals.count()
  // In the browser, since a busy machine can't tap at the moment when the list moves.
  await approvals.first().evaluate(async (first: HTMLElement) => {
    const list = first.closest('.work-list')!
    const buttons = () =>
      [...list.querySelectorAll('button')].filter(({ textContent }) => textContent?.trim() === '通过')
    function tap() {
      buttons()[0]!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      buttons()[0]!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    }
    const { length } = buttons()
    tap()
    while (buttons().length === length) await new Promise(requestAnimationFrame)
    for (let taps = 0; taps < 2; taps++) {
      tap()
      await new Promise(resolve => setTimeout(resolve, 100))
    }
  })
  await page.waitForTimeout(700)
  expect(await approvals.count()).toBe(waiting - 1)
})
