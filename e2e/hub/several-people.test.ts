import { changeAccount } from '../support/arrange'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { HubItemAnswer } from '@/model/hub/hub-answers'
import { demoAccounts } from '../../server/demo/accounts'
import { apiAs, openPhone, reopenApp, startOwnServer } from '../support/harness'

const EDITOR = '/#/subPkgAdmin/hub-edit/hub-edit?id=502&module=english&sub=intl-school'
const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })

async function save(page: Page, name: string, answer: RegExp): Promise<void> {
  await button(page, name).tap()
  await page.locator('.toast', { hasText: answer }).waitFor()
}

test('two administrators and a supervisor work on one service, and nobody loses anything', async () => {
  const server = await startOwnServer()
  changeAccount(server, demoAccounts.agent.id, { role: 'admin' })
  const families = async () => (await apiAs('parent', server).get<HubItemAnswer>('/hub/public/502')).item
  const [admin, other, supervisor] = await Promise.all(
    (['admin', 'agent', 'supervisor'] as const).map(as => openPhone({ as, server, path: EDITOR })),
  )

  await supervisor!.getByLabel('价格展示').fill('RM 45,000/年')
  await save(supervisor!, '提交审核', /已提交更新审核/)
  await admin!.getByLabel('英文名称').fill('Harbour School')
  await save(admin!, '保存', new RegExp(`${demoAccounts.supervisor.nickName}刚刚修改`))
  expect(await admin!.getByLabel('价格展示').inputValue()).toBe('RM 45,000/年')
  await save(admin!, '发布', /已发布/)
  await other!.getByLabel('详细地址').fill('海湾路 1 号')
  await save(other!, '保存', new RegExp(`${demoAccounts.admin.nickName}刚刚修改`))
  await save(other!, '保存', /已保存/)
  expect(await families()).toMatchObject({
    title_en: 'Harbour School',
    price_text: 'RM 45,000/年',
    content: { address: '海湾路 1 号' },
  })

  // Submitted twice: the second one builds on the first.
  await reopenApp(supervisor!, EDITOR)
  await supervisor!.getByLabel('一句话卖点').fill('面朝大海')
  await save(supervisor!, '提交审核', /已提交更新审核/)
  await reopenApp(supervisor!, EDITOR)
  await supervisor!.getByRole('radio', { name: '下线' }).tap()
  await save(supervisor!, '提交审核', /已提交更新审核/)

  await reopenApp(admin!, '/#/subPkgAdmin/admin/admin?nav=intl-school')
  const card = admin!.locator('.content-card', { hasText: 'ID 502' })
  for (const asked of ['申请下线', '面朝大海']) await card.getByText(asked).waitFor()
  await button(card, '驳回').tap()
  await admin!.getByRole('dialog').getByRole('textbox').fill('暑假还要招生')
  await button(admin!.getByRole('dialog'), '确定').tap()
  await admin!.locator('.toast', { hasText: '已驳回' }).waitFor()

  await reopenApp(supervisor!, EDITOR)
  await supervisor!.getByText('驳回：暑假还要招生').waitFor()
  expect(await supervisor!.getByLabel('一句话卖点').inputValue()).toBe('面朝大海')
  await supervisor!.getByRole('radio', { name: '上线' }).tap()
  await save(supervisor!, '提交审核', /已提交更新审核/)
  for (const name of ['语言机构', '国际学校']) await admin!.getByRole('tab', { name }).tap()
  await button(card, '通过').tap()
  await admin!.locator('.toast', { hasText: '已通过并上线' }).waitFor()
  expect(await families()).toMatchObject({ subtitle: '面朝大海', title_en: 'Harbour School' })
})
