import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { demoAgentCode } from '../../server/demo/affiliates'
import { expectInput, FORM, input, scan, scanPassport, travelersOn } from '../arrival-card/form-steps'
import { composerOf, say, textsOf } from '../chat/chat-steps'
import { AGE_SELECT_PAGE, fillByHand } from '../learners/learner-steps'
import { adminPage, card, field, PROMO_TAB, shows, tab, told } from '../promotion/steps'
import { receiveCode } from '../support/accounts'
import { agreeToConsent } from '../support/arrival-card'
import { followLink, frontPage, openPhone, startOwnServer, switchAccount } from '../support/harness'
import { answerPaper } from '../support/level-test'
import { cardOf, choose, openSheet, panelTab, WORKBENCH } from '../workbench/workbench-steps'

const PHONE = '13900007100'
/** The one that the demo merchant manages. */
const SCHOOL = 102
const schoolPage = (id: number) => `/subPkg/institution-detail/institution-detail?id=${id}`

const answer = (page: Page, name: string | RegExp = '确定') =>
  page.locator('.dialog').getByRole('button', { name, exact: true }).click()
const sheet = (page: Page) => frontPage(page).locator('.layer:not(.layer-leave-active) > .sheet').last()
const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })

/** As by a link, and waits until the page that was in front has gone. */
async function goTo(page: Page, path: string): Promise<void> {
  const left = (await frontPage(page).elementHandle())!
  await followLink(page, path)
  await expect
    .poll(() => left.evaluate(element => !element.isConnected || element.matches('[class*=covered], [class*=leave]')))
    .toBe(true)
}

async function register(page: Page): Promise<void> {
  await button(page, '去登录').click()
  await button(page, '注册账号密码登录').click()
  await field(page, '手机号').fill(PHONE)
  await tab(page, '验证码注册').click()
  await button(page, '获取验证码').last().click()
  await field(page, '验证码').fill(await receiveCode(page, PHONE))
  await button(page, '验证码注册并登录').click()
  await answer(page, '同意')
  await answer(page, '稍后再说')
}

async function addToWishList(page: Page, school: number): Promise<void> {
  await goTo(page, schoolPage(school))
  await frontPage(page).locator('.classes-card').waitFor()
  await button(page, '加入清单').press('Enter')
  await sheet(page).getByRole('radio').first().click()
  await button(page, /加入清单 RM/).click()
  await told(page, '已加入清单')
}

test('a family comes by an invitation, spends its summer, and leaves', async () => {
  const server = await startOwnServer()
  const family = await openPhone({ server, path: `/app/ref/${demoAgentCode}` })
  await register(family)
  await shows(family, `当前归属：${demoAgentCode}`)

  await addToWishList(family, 101)
  await addToWishList(family, SCHOOL)
  await goTo(family, '/pages/enrollment-cart/enrollment-cart')
  await button(family, '对比').click()
  for (const name of ['双棕', '启明']) await sheet(family).getByRole('heading', { name }).click()
  await button(family, '开始对比').click()
  await shows(family, '语言机构 (2/3对比)')

  await goTo(family, schoolPage(SCHOOL))
  await button(family, /^客服/).click()
  await say(family, '八月还有名额吗？')
  const merchant = await openPhone({ as: 'merchant', server, path: '/#/pages/customer-service/customer-service' })
  await frontPage(merchant)
    .locator('.conversation', { hasText: /用户\d+/ })
    .first()
    .tap()
  await composerOf(merchant).waitFor()
  await say(merchant, '有的，还剩两个。')
  await expect.poll(() => textsOf(family)).toContain('有的，还剩两个。')

  await goTo(family, '/pages/enrollment-cart/enrollment-cart')
  await frontPage(family).locator('.record', { hasText: '启明' }).getByRole('checkbox').click()
  await button(family, /^提交付款/).click()
  await answer(family, '提交订单')
  await told(family, '已提交')
  await goTo(family, '/subPkg/enrollment-list/enrollment-list?tab=pending')
  await frontPage(family).locator('.pager-page[aria-hidden=false] .record').click()
  await button(family, '合并付款(1)').click()
  await answer(family, /^支付 RM/)
  await told(family, '支付成功')

  await goTo(family, FORM.slice(2))
  await agreeToConsent(family)
  for (const [name, passportNo] of [
    ['LI MING', 'E87654321'],
    ['LI LEI', 'E87654322'],
    ['LI NA', 'E87654323'],
  ] as const) {
    if (name !== 'LI MING') await button(family, /新增/).tap()
    await expectInput(family, 'passportNo', '')
    await scanPassport(family, { name, passportNo })
    await input(family, 'mobile').fill(PHONE)
    await input(family, 'email').fill('family@example.com')
  }
  await expect.poll(async () => (await travelersOn(server, { phone: PHONE })()).length).toBe(3)
  await scan(family, '机票')
  await expectInput(family, 'flightNo', 'MH389')
  await scan(family, '地址')
  await expectInput(family, 'postcode', '50480')
  await button(family, '提交并跳转官网').tap()
  await agreeToConsent(family)
  await shows(family, '预填完成')
  const official = frontPage(family).frameLocator('iframe')
  await official.getByLabel('Captcha').fill('7')
  await official.getByRole('button', { name: 'SUBMIT' }).click()
  await official.getByText('E87654323').waitFor()
  await family.getByText('预填完成').waitFor({ state: 'hidden' })

  await goTo(family, '/subPkgTravel/travel-guide/travel-guide')
  await family.getByRole('checkbox', { checked: false }).first().tap()
  await shows(family, '已备 1/')
  await goTo(family, `${AGE_SELECT_PAGE.slice(2)}?promptMode=1`)
  await button(family, '知道了').tap()
  await button(family, '立即创建档案').tap()
  await button(family, '创建孩子档案').tap()
  await fillByHand(family, '吕小苗', { isChild: true })
  await button(family, '保存并开始').tap()
  await answerPaper(family)
  await frontPage(family)
    .locator('.figures', { hasText: /[1-9]\d*\/100/ })
    .waitFor()
  await button(family, '评测记录').tap()
  await shows(family, '小苗')

  await goTo(family, '/subPkg/my-reviews/my-reviews?filter=toReview')
  await button(family, '去评价').tap()
  await button(family, '满意').tap()
  await frontPage(family).getByRole('textbox').fill('孩子每天都想去，老师很耐心。')
  await button(family, '发布评价').tap()
  await told(family, '已发表评价')
  const admin = await openPhone({ as: 'admin', server, path: WORKBENCH })
  await panelTab(admin, '评价审核').tap()
  const review = cardOf(admin, '孩子每天都想去')
  const approval = await openSheet(admin, review.getByRole('button', { name: '通过审核' }))
  await approval.getByRole('button', { name: '确认通过' }).tap()
  await review.waitFor({ state: 'detached' })
  await goTo(merchant, `/subPkgAdmin/merchant-reviews/merchant-reviews?id=${SCHOOL}`)
  const reply = await openSheet(merchant, card(merchant, '孩子每天都想去').getByText('公开回复会出现在评价下方'))
  await reply.getByRole('textbox').fill('谢谢，明年见！')
  await reply.getByRole('button', { name: '回复' }).tap()
  await told(merchant, '审核')
  await choose(admin, '商家回复')
  const answered = cardOf(admin, '谢谢，明年见！')
  await answered.getByRole('button', { name: '通过回复' }).tap()
  await answered.waitFor({ state: 'detached' })
  await goTo(family, schoolPage(SCHOOL))
  await shows(family, '谢谢，明年见！')

  await goTo(admin, `${adminPage('commission')}?tab=ledger`)
  await frontPage(admin).getByRole('button', { name: '标为可提现' }).first().click()
  await answer(admin)
  await told(admin, '已标可提现')
  await switchAccount(merchant, 'promoter', `/#${PROMO_TAB}`)
  await button(merchant, /^申请提现/).click()
  await shows(merchant, '待打款')
  await tab(admin, '提现打款').click()
  await button(admin, '标记已打款').first().click()
  await answer(admin)
  await told(admin, '已标记打款')

  await goTo(family, '/subPkg/account-deletion/account-deletion')
  await button(family, '获取验证码').click()
  await field(family, '验证码').fill(await receiveCode(family, PHONE))
  await frontPage(family).getByRole('checkbox').click()
  await button(family, '申请注销').click()
  await answer(family, '申请注销')
  await answer(family, '确定')
  await expect.poll(() => family.url()).toContain('#/subPkg/login/login')
}, 400_000)
