/*
 * Plays the promotion programme from both sides: customers are bound to a promoter's code,
 * applicants are approved, commissions are split, withdrawn and paid out, and settings are edited.
 * Each test starts a server of its own, so bindings and balances changed in one do not show in
 * another. Pages and API clients for different accounts share that server. What one account does
 * is then looked for on another's screen or in the server's answers, where needed after a reload.
 */
import { expect, test } from 'vitest'
import type { CsConversationAnswer } from '@/model/chat/chat-answers'
import type { AffiliateAgentAnswer } from '@/model/promotion/affiliate-answers'
import type { AffiliateWithdrawal, AffiliateWithdrawalsAnswer } from '@/model/promotion/ledger-answers'
import { demoAgentCode } from '../../server/demo/affiliates'
import { say } from '../chat/chat-steps'
import { receiveCode } from '../support/accounts'
import { middleOf, tapAt } from '../support/finger'
import { apiAs, followLink, frontPage, openPhone, startOwnServer, switchAccount } from '../support/harness'
import { adminPage, answer, button, card, field, placeOrder, PROMO_TAB, shows, tab, told } from './steps'

test('an invite link and a scanned QR code both bind a family to the promoter', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ server, path: `/app/ref/${demoAgentCode}` })
  await shows(page, `已记录推广码 ${demoAgentCode}`)
  await button(page, '去登录').click()
  await button(page, '注册账号密码登录').click()
  await field(page, '手机号').fill('13900007002')
  await tab(page, '验证码注册').click()
  await button(page, '获取验证码').last().click()
  await field(page, '验证码').fill(await receiveCode(page, '13900007002'))
  await button(page, '验证码注册并登录').click()
  await answer(page, '同意')
  await answer(page, '稍后再说')
  await shows(page, `当前归属：${demoAgentCode}`)

  await switchAccount(page, 'promoter', `/#${PROMO_TAB}`)
  // The code is photographed as the promoter's screen shows it and later handed to the scanner as
  // a file, so drawing and reading it are tested together.
  const picture = await frontPage(page).locator('img.qr').screenshot()
  await switchAccount(page, 'parent')
  // Without a camera the scanner has to offer the album, which a test can feed through the file
  // chooser.
  await page.evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('no camera'))))
  await button(page, '扫一扫').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选择' }).last().click()
  await (await chooser).setFiles({ name: 'code.png', mimeType: 'image/png', buffer: picture })
  await shows(page, `当前归属：${demoAgentCode}`)
  await button(page, '联系推广顾问').click()
  await expect.poll(() => frontPage(page).locator('textarea:visible').inputValue()).toContain('【咨询推广顾问】')
})

test('an applicant is approved, earns a commission, withdraws it and is paid', async () => {
  const server = await startOwnServer()
  const applicant = await openPhone({ as: { phone: '13800020002' }, server })
  await button(applicant, '分享').click()
  await applicant.getByRole('dialog').getByRole('button', { name: '申请成为推广员' }).click()
  await button(applicant, '申请成为推广员').click()
  await tab(applicant, '小代理').click()
  await frontPage(applicant).getByRole('checkbox').click()
  await button(applicant, '提交申请').click()
  await told(applicant, '请填写大代理邀请码')
  // Lower case and a space are typed on purpose: the form has to accept the code in this shape.
  await field(applicant, '大代理邀请码').fill('tw-8k 26')
  await button(applicant, '提交申请').click()
  await shows(applicant, '平台审核中')

  const admin = await openPhone({ as: 'admin', server, path: `/#${adminPage('affiliate-agents')}` })
  await card(admin, '老周在路上').getByRole('button', { name: '通过' }).click()
  await answer(admin)
  await told(admin, '已开通')
  await applicant.goBack()
  // Read from the applicant's own screen after the approval. The family binds to this code before
  // it orders, which is what ties the commission to the applicant.
  const agentCode = await frontPage(applicant).locator('.code').innerText()

  const family = apiAs('parent', server)
  await family.post('/user/affiliate/bind', { agentCode, source: 'scan' })
  await family.post('/user/enrollment-orders/pay', {
    clientIds: [await placeOrder(family, 103)],
  })
  await followLink(admin, adminPage('order-manage'))
  await tab(admin, '已支付').click()
  await button(admin, '确认到账').click()
  // The pool of RM 224.80 is split 75 to 25: 168.60 for the applicant and 56.20 for the agent
  // whose code was given, with no cent lost.
  await told(admin, '已拆分 RM 224.80（小168.60 + 大56.20）')

  await followLink(admin, `${adminPage('commission')}?tab=ledger`)
  await card(admin, '池 RM 224.80 × 75% = RM 168.60').getByRole('button', { name: '标为可提现' }).click()
  await answer(admin)
  await told(admin, '已标可提现')

  await applicant.reload()
  // Its answer gets lost. The page finds out by itself, so that nobody withdraws twice.
  await applicant.route('**/affiliate/withdrawals', route => route.fetch().then(() => route.abort()), { times: 1 })
  // The server has handled this request by the time the page sees it fail. The pending entry and
  // the balance of 0.00 can therefore only come from asking the server again.
  await button(applicant, '申请提现 RM 168.60').click()
  await shows(applicant, '待打款')
  expect(await button(applicant, '申请提现 RM 0.00').isDisabled()).toBe(true)

  await tab(admin, '提现打款').click()
  // A function, because it is pressed twice. The first dialog is cancelled, and the button has to
  // be there still for the second.
  const payOut = () => card(admin, 'RM 168.60 · 1 笔佣金').getByRole('button', { name: '标记已打款' }).click()
  await payOut()
  await admin.getByRole('dialog').getByText('确认已打款给「老周在路上」？').waitFor()
  await answer(admin, '取消')
  await payOut()
  await answer(admin)
  await told(admin, '已标记打款')
  await applicant.reload()
  await expect
    .poll(() =>
      frontPage(applicant)
        .locator('.row', { hasText: /RM 168\.60.*已打款/ })
        .count(),
    )
    .toBe(2)
})

test('a withdrawal takes the sum that its button shows, and a double tap no second one', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'promoter', server, path: `/#${PROMO_TAB}`, doubleTaps: true })
  const own = apiAs('promoter', server)
  // Lists the currencies of the pending withdrawals as the server knows them, so a wrong or second
  // withdrawal shows up as an extra entry.
  const taken = async () => {
    const { list = [] } = await own.get<AffiliateWithdrawalsAnswer>('/user/affiliate/withdrawals?status=pending')
    return list.map(({ currency }) => currency)
  }
  // Found without its amount, so the same locator still fits when the label changes from one sum
  // to another.
  const withdraw = frontPage(page).getByRole('button', { name: '申请提现' })
  await button(page, '申请提现 RM 124.20').waitFor()
  // Withdraws behind the page's back, so the button still offers RM 124.20 although that is taken.
  // The tap must ask for confirmation and must not take the USD balance in its place.
  const { withdrawal } = await own.post<{ withdrawal: AffiliateWithdrawal }>('/user/affiliate/withdrawals', {})
  await withdraw.tap()
  await told(page, '可提现金额有变，请确认')
  expect(await taken()).toEqual(['RM'])

  // The rejection gives the RM back, so the second half starts from the same button as the first.
  await apiAs('admin', server).post(`/admin/affiliate-withdrawals/${withdrawal.id}/reject`, { reason: '' })
  await page.reload()
  await button(page, '申请提现 RM 124.20').scrollIntoViewIfNeeded()
  // The point is measured once, since both taps have to land on the same spot, as a finger's
  // would.
  const [point, now] = [await middleOf(withdraw), Date.now()]
  await tapAt(page, point, now)
  // Waits until the button offers the other currency. The second tap, stamped 250 ms after the
  // first, then really hits the USD offer and would withdraw it if it counted as a tap of its own.
  await button(page, '申请提现 USD 18.31').waitFor()
  await tapAt(page, point, now + 250)
  await told(page, '已提交提现申请')
  expect(await taken()).toEqual(['RM'])
})

test('a merchant and a platform agent who are promoters answer their customers beside their own inbox', async () => {
  const server = await startOwnServer()
  const customers = { merchant: 'parent', agent: 'supervisor' } as const
  for (const as of ['merchant', 'agent'] as const) {
    const { agent } = await apiAs(as, server).post<AffiliateAgentAnswer>('/user/affiliate/apply', { tier: 'master' })
    const path = `/admin/affiliate-agents/${agent!.id}/approve`
    const { agentCode } = (await apiAs('admin', server).post<AffiliateAgentAnswer>(path, {})).agent!
    const family = apiAs(customers[as], server)
    await family.post('/user/affiliate/bind', { agentCode, source: 'scan' })
    const { conversation } = await family.get<CsConversationAnswer>('/cs/affiliate/conversation')
    const promoter = await openPhone({ as, server, path: '/#/pages/customer-service/customer-service' })
    // The agent's page opens on another inbox, so the promotion customers have to be chosen first.
    if (as === 'agent') await tab(promoter, '推广客户咨询').click()
    // Sent when the promoter's page is already open, so the conversation has to turn up there
    // without a reload.
    await family.post(`/cs/conversations/${conversation.id}/messages`, { content: '请推荐一所学校' })
    await frontPage(promoter).locator('.conversation', { hasText: '请推荐一所学校' }).click()
    await say(promoter, '看看双棕')
    // Asked as the customer, which proves that the answer has arrived and not just that the
    // promoter's screen shows it.
    await expect
      .poll(async () => JSON.stringify(await family.get(`/cs/conversations/${conversation.id}/messages`)))
      .toContain('看看双棕')
  }
})

test('settings are not saved unread or with shares that do not add up, and edits outlast a reload', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server })
  // Just the first reading of the settings fails. Until one succeeds there must be no save button,
  // or values that nobody has read could overwrite the real ones.
  await page.route('**/admin/affiliate-commission', route => route.abort(), { times: 1 })
  await followLink(page, adminPage('commission'))
  await button(page, '再试一次').waitFor()
  expect(await button(page, '保存生效').count()).toBe(0)

  async function leaveAndReturn(): Promise<void> {
    await tab(page, '佣金账本').click()
    // The wait is set up before the click. Without it the fields could be filled before the
    // settings have arrived.
    await Promise.all([page.waitForResponse('**/admin/affiliate-commission'), tab(page, '分佣设置').click()])
  }
  await leaveAndReturn()
  await field(page, '语言机构').fill('9.5')
  // The other share is unchanged, so the two do not make 100 and saving is refused. After the
  // return only 40 is typed: 60 + 40 = 100 works out only if the 60 has outlasted the reload.
  await field(page, '小代理分成').fill('60')
  await button(page, '保存生效').click()
  await told(page, '小代理+大代理须等于 100%')
  await leaveAndReturn()
  await field(page, '大代理管理奖').fill('40')
  await button(page, '保存生效').click()
  await told(page, '已保存生效')
  // Both the 60 and the 9.5 were typed before the settings were read again, so finding them on the
  // server shows that neither edit was lost.
  expect(await apiAs('admin', server).get('/admin/affiliate-commission')).toMatchObject({
    settings: {
      subAgentSharePercent: 60,
      categoryRates: expect.arrayContaining([expect.objectContaining({ ratePercent: 9.5 })]),
    },
  })
})
