import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import type { MdacCloudTraveler, ShareTokenAnswer, TravelersAnswer } from '@/model/arrival-card/answers'
import {
  apiAs,
  frontPage,
  openPhone,
  reopenApp,
  setOnline,
  startOwnServer,
  switchAccount,
  type Account,
} from '../support/harness'
import { agreeToConsent } from '../support/arrival-card'
import type { AppServer } from '../support/server'
import { button, expectInput, input } from './form-steps'

const LIST = '/#/subPkg/mdac-profiles/mdac-profiles'

const cardOf = (page: Page, name: string) => frontPage(page).locator('article', { hasText: name })
const namesOn = (page: Page) => frontPage(page).locator('article h2 span').allTextContents()
/** The one on top: an answered dialog may still be fading. */
const answerDialog = (page: Page, name: string | RegExp) =>
  page.getByRole('dialog').last().getByRole('button', { name }).tap()

async function travelersOf(account: Account, server: AppServer) {
  return (await apiAs(account, server).get<TravelersAnswer>('/user/mdac/travelers')).travelers!
}

/** A phone shows a mark at once, and sends it a moment later. */
const untilSent = (server: AppServer, stayStatus: string) =>
  expect.poll(async () => (await travelersOf('parent', server))[0]!.form.stayStatus).toBe(stayStatus)

async function openList(as: Account, server: AppServer): Promise<Page> {
  const page = await openPhone({ as, server, path: LIST })
  await agreeToConsent(page)
  return page
}

test('a visa marked offline on one phone and a deletion on the other both hold', async () => {
  const server = await startOwnServer()
  const [one, other] = await Promise.all([openList('parent', server), openList('parent', server)])
  await cardOf(one, '林晓雯').getByRole('button', { name: '持有长期签证' }).tap()
  await answerDialog(one, /^(完成|确定)$/)
  await one.getByText('将按签证到期日').waitFor()
  await setOnline(one, false)
  await answerDialog(one, '确认')
  await cardOf(one, '林晓雯').getByText('离境或续签').waitFor()

  await cardOf(other, '陈思齐').getByRole('button', { name: '删除' }).tap()
  await answerDialog(other, '删除')
  await expect.poll(() => travelersOf('parent', server)).toHaveLength(2)

  await setOnline(one, true)
  await reopenApp(one, LIST)
  await expect.poll(() => namesOn(one)).toEqual(['林晓雯', '陈建国'])
  await untilSent(server, 'long_visa')
  await reopenApp(other, LIST)
  await cardOf(other, '林晓雯').getByText('离境或续签').waitFor()
  expect(await namesOn(other)).toEqual(['林晓雯', '陈建国'])
})

test('a stay goes on as the family has left it, on a second phone too, until they begin another trip', async () => {
  const server = await startOwnServer()
  const [one, other] = await Promise.all([openList('parent', server), openList('parent', server)])
  const mother = cardOf(one, '林晓雯')
  await mother.getByRole('button', { name: '持有长期签证' }).tap()
  await answerDialog(one, /^(完成|确定)$/)
  await answerDialog(one, '确认')
  await mother.getByText('离境或续签').waitFor()
  await untilSent(server, 'long_visa')
  const [{ form: before }] = (await travelersOf('parent', server)) as [MdacCloudTraveler]

  await mother.tap()
  await expectInput(one, 'address1', before.address1)
  await input(one, 'address1').focus()
  await input(one, 'postcode').focus()
  await one.waitForTimeout(1000)
  await button(one, '返回').tap()
  await mother.getByText('离境或续签').waitFor()
  const [{ form: after }] = (await travelersOf('parent', server)) as [MdacCloudTraveler]
  expect({ ...after, _fieldUpdatedAt: 0 }).toEqual({ ...before, _fieldUpdatedAt: 0 })

  await mother.getByRole('button', { name: '已离境' }).tap()
  await answerDialog(one, '确认')
  await mother.getByRole('button', { name: '撤销离境' }).tap()
  await mother.getByText('离境或续签').waitFor()
  await mother.getByRole('button', { name: '已离境' }).tap()
  await answerDialog(one, '确认')
  await untilSent(server, 'departed')
  await reopenApp(other, LIST)
  await cardOf(other, '林晓雯').getByRole('button', { name: '撤销离境' }).waitFor()

  await mother.getByRole('button', { name: '编辑' }).tap()
  await button(one, '填写新行程').tap()
  await expectInput(one, 'address1', '')
  await expect.poll(async () => (await travelersOf('parent', server))[0]!.form.arrivalDate).toBe('')
  await cardOf(other, '林晓雯').getByRole('button', { name: '编辑' }).tap()
  await expectInput(other, 'name', 'LIN XIAOWEN')
  await expectInput(other, 'address1', '')
})

test('an unsent change waits for its own account', async () => {
  const server = await startOwnServer()
  const page = await openList('parent', server)
  await cardOf(page, '林晓雯').getByRole('button', { name: '已离境' }).tap()
  await page.route('**/user/mdac/travelers', route => route.abort())
  await answerDialog(page, '确认')
  await page.getByText('已标记离境').waitFor()

  await switchAccount(page, 'promoter', LIST)
  await page.unrouteAll()
  await reopenApp(page, LIST)
  await page.getByText('暂无入境卡资料').waitFor()
  expect(await travelersOf('promoter', server)).toEqual([])

  await switchAccount(page, 'parent', LIST)
  await untilSent(server, 'departed')
})

test('travelers join by a shared form and by a passport photo, and the list offers an invitation', async () => {
  const server = await startOwnServer()
  const { form } = (await travelersOf('parent', server))[0]!
  const { token } = await apiAs('parent', server).post<ShareTokenAnswer>('/user/mdac/prefill-share', { form })
  const page = await openPhone({
    as: 'promoter',
    server,
    path: `/#/pages/index/index?t=mdacPrefill&prefillToken=${token}`,
  })
  await agreeToConsent(page, '使用入境卡辅助填写前请确认')
  await agreeToConsent(page, '接收好友分享的资料')
  await cardOf(page, '林晓雯').getByText('好友分享 ·').waitFor()

  await page.getByRole('button', { name: '邀好友填写' }).tap()
  await agreeToConsent(page)
  await page.getByText(/t=mdac&inviteToken=[\w-]{32}&new=1/).waitFor()
  await answerDialog(page, /^发送$/)

  await page.getByRole('button', { name: '拍护照新增' }).tap()
  const chooser = page.waitForEvent('filechooser')
  await answerDialog(page, /相册/)
  const buffer = await sharp('server/demo/media/papers/passport-02.svg').png().toBuffer()
  await (await chooser).setFiles({ name: 'passport.png', mimeType: 'image/png', buffer })
  await page.waitForURL(/mdac\/mdac\?profileId=p_/)
  await expect
    .poll(async () => (await travelersOf('promoter', server)).map(({ source }) => source))
    .toEqual(['friend_prefill', 'self'])
})
