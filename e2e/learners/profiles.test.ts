import { replaceInviteCode } from '../support/arrange'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { AppealListAnswer, LearnerProfileListAnswer } from '@/model/learners/learner-answers'
import { demoLearners } from '../../server/demo/learners'
import { middleOf, swipe } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { buttonOn, choosePhoto, confirmWheel, fillByHand, PROFILES_PAGE, sheetNamed } from './learner-steps'

const NEW_FAMILY = { phone: '13800020005' }
const HUSBAND = { phone: '13800020007' }

async function uncoverActions(page: Page): Promise<void> {
  await swipe(page, await middleOf(buttonOn(page)('评测记录')), -150)
}

test('a family creates an adult by hand and a child from a photo, edits the child, and sees both offline', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: NEW_FAMILY, server, path: PROFILES_PAGE })
  const button = buttonOn(page)

  await button('创建本人档案').tap()
  await button('保存').tap()
  await page.getByText('请填写中文名').waitFor()
  await fillByHand(page, '吕大树')
  await button('保存').tap()
  await button('*大树 本人档案 当前').tap()
  await button('吕大树').waitFor()

  await button('创建孩子档案').tap()
  await choosePhoto(page, () => button('智能填写').tap())
  await page.getByText('身份信息已填入').waitFor()
  await confirmWheel(page, '与孩子关系', '与孩子关系')
  await button('保存').tap()
  await button('孩子档案 当前').waitFor()

  await uncoverActions(page)
  await button('修改').tap()
  await page.getByRole('textbox', { name: '中文名' }).fill('吕小苗')
  await reopenApp(page, PROFILES_PAGE)
  await uncoverActions(page)
  await button('修改').tap()
  await button('保存').tap()
  await button('*小苗').waitFor()
  expect((await apiAs(NEW_FAMILY, server).get<LearnerProfileListAnswer>('/cefr/profiles')).list).toMatchObject([
    { type: 'adult', relation: '本人', nationality: '中国' },
    {
      type: 'child',
      relation: '爷爷',
      idCardNo: expect.stringMatching(/^\d{18}$/),
      region: expect.stringMatching(/市/),
    },
  ])

  await page.route('**/cefr/profiles', route => route.abort())
  await reopenApp(page, PROFILES_PAGE)
  await button('*小苗 孩子档案 当前').waitFor()
})

test('a child that was saved without an answer and is corrected stays one child', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: NEW_FAMILY, server, path: PROFILES_PAGE })
  const button = buttonOn(page)
  await button('创建孩子档案').tap()
  await fillByHand(page, '吕小苗', { isChild: true })
  await page.route('**/cefr/profiles', route => route.fetch().then(() => route.abort()), { times: 1 })
  await button('保存').tap()
  await page.getByText('网络错误').waitFor()
  await page.getByRole('textbox', { name: '中文名' }).fill('吕小禾')
  await button('保存').tap()
  await button('*小禾 孩子档案 当前').waitFor()
  const { list } = await apiAs(NEW_FAMILY, server).get<LearnerProfileListAnswer>('/cefr/profiles')
  expect(list.map(({ nameZh }) => nameZh)).toEqual(['吕小禾'])
})

test('a husband binds by the code, sees the child and can change nothing, and unbinds', async () => {
  const server = await startOwnServer()
  const wife = await openPhone({ as: 'parent', server, path: PROFILES_PAGE })
  await buttonOn(wife)('邀请家庭成员').tap()
  await wife.getByRole('img', { name: '邀请码' }).waitFor()
  const shown = await wife.locator('.figure').innerText()
  const code = `SS${shown.slice(2)}`
  replaceInviteCode(server, shown, code)

  // In capitals this is the code, too.
  const page = await openPhone({ as: HUSBAND, server, path: `${PROFILES_PAGE}?bindCode=%C3%9F${code.slice(2)}` })
  const button = buttonOn(page)
  await sheetNamed(page, '确认绑定').getByRole('button', { name: '取消' }).tap()
  await button('填入邀请码').tap()
  await page.getByRole('textbox', { name: '邀请码' }).fill('oo-oooo')
  await button('确认绑定').tap()
  await page.getByText('邀请码不存在').waitFor()
  await page.getByRole('textbox', { name: '邀请码' }).fill(code.toLowerCase())
  await button('确认绑定').tap()
  await button('*思齐 配偶档案').tap()

  await uncoverActions(page)
  await button('修改').tap()
  await page.getByText('配偶档案仅可查看').waitFor()
  await button('解除绑定').tap()
  await page.getByText('已绑定家庭成员 林晓雯').waitFor()
  await page.getByRole('button', { name: '确定' }).tap()
  await button('配偶档案').waitFor({ state: 'detached' })
  await button('填入邀请码').waitFor()
})

test('a child whose number another account holds leads to a request, or to an appeal with the photos shown', async () => {
  const server = await startOwnServer()
  const { idCardNo } = demoLearners.daughter
  const page = await openPhone({ as: HUSBAND, server, path: PROFILES_PAGE })
  const button = buttonOn(page)
  await button('创建孩子档案').tap()
  await fillByHand(page, '陈思齐', { isChild: true })
  await page.getByRole('textbox', { name: '身份信息' }).fill(idCardNo)
  await button('保存').tap()
  await page.getByText('「陈思齐」已被账号「林晓雯」添加').waitFor()
  await button('发送请求').tap()
  await page.getByText('已发送共同查看请求').waitFor()
  await button('保存').tap()
  await button('申诉').tap()

  const uploaded = frontPage(page).getByText('已上传')
  for (const [index, slot] of ['孩子正面照片', '身份证正面', '身份证反面'].entries()) {
    await choosePhoto(page, () => button(slot).tap())
    await uploaded.nth(index).waitFor()
  }
  await page.reload()
  await uploaded.nth(2).waitFor()
  await page.route('**/appeal/upload', route => route.fulfill({ status: 400, json: { message: '照片太暗' } }), {
    times: 1,
  })
  await choosePhoto(page, () => button('身份证反面').tap())
  await page.getByText('照片太暗').waitFor()
  await button('提交申诉').tap()
  await page.getByText('请上传必填照片').waitFor()
  await choosePhoto(page, () => button('身份证反面').tap())
  await uploaded.nth(2).waitFor()
  // An appeal doesn't leave without the certificate that was added to it.
  await page.route('**/appeal/upload', route => route.fulfill({ status: 500, json: { message: '稍后再试' } }), {
    times: 2,
  })
  await choosePhoto(page, () => button('出生证').tap())
  for (const _ of ['picked', 'sent']) {
    await page.getByText('稍后再试').waitFor()
    await page.getByText('稍后再试').waitFor({ state: 'detached' })
    await button('提交申诉').tap()
  }
  await button('创建孩子档案').waitFor()
  const { list } = await apiAs('admin', server).get<AppealListAnswer>('/admin/id-card-appeals')
  expect(list[0]).toMatchObject({ idCardNo, userPhone: HUSBAND.phone, birthCertUrl: expect.stringMatching(/./) })

  const wife = await openPhone({ as: 'parent', server, path: PROFILES_PAGE })
  await wife.getByText('陈家两兄弟 请求共同查看档案（身份证 3200****0026）').waitFor()
  await buttonOn(wife)('接受').tap()
  await wife.getByText('已接受并绑定').waitFor()
})

test('a family that has entered only its child sees the other parent’s request', async () => {
  const server = await startOwnServer()
  const idCardNo = '320099201805180018'
  const person = { nameZh: '陈小宝', birthDate: '2018-05-18', gender: '男', nationality: '中国', idCardNo }
  await apiAs(NEW_FAMILY, server).post('/cefr/profiles', { ...person, type: 'child', relation: '母亲' })
  await apiAs(HUSBAND, server).post('/user/spouse/co-view-request', { idCardNo })
  const page = await openPhone({ as: NEW_FAMILY, server, path: PROFILES_PAGE })
  await page.getByText('陈家两兄弟 请求共同查看档案').waitFor()
  await buttonOn(page)('接受').tap()
  await page.getByText('请先创建本人档案').waitFor()
})

test('a slow save closes its own form, not the one that was opened meanwhile', async () => {
  const page = await openPhone({ as: 'parent', server: await startOwnServer(), path: PROFILES_PAGE })
  const button = buttonOn(page)
  const edit = async (name: string) => {
    await button(name).tap()
    await uncoverActions(page)
    await button('修改').tap()
  }
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.context().route('**/cefr/profiles/*', route => held.then(() => route.continue()))
  await edit('*思齐')
  await button('保存').tap()
  await button('关闭').tap()
  await edit('*晓雯')
  const name = page.getByRole('textbox', { name: '英文名' })
  await name.fill('Xiaowen')
  answer()
  await page.getByText('已保存').waitFor()
  expect(await name.inputValue()).toBe('Xiaowen')
})

test('what another phone has changed since a profile was read stays when this one saves', async () => {
  const server = await startOwnServer()
  const family = apiAs('parent', server)
  const readChild = async () =>
    (await family.get<LearnerProfileListAnswer>('/cefr/profiles')).list.find(({ type }) => type === 'child')!
  const child = await readChild()
  const page = await openPhone({ as: 'parent', server, path: PROFILES_PAGE })
  const button = buttonOn(page)
  await button('*思齐').tap()
  await family.patch(`/cefr/profiles/${child.id}`, { ...child, nationality: '新加坡', region: '江苏省 南京市' })
  await uncoverActions(page)
  await button('修改').tap()
  await page.getByRole('textbox', { name: '英文名' }).fill('Siqi Chen')
  await button('保存').tap()
  await page.getByText('已保存').waitFor()
  expect(await readChild()).toEqual({
    ...child,
    nameEn: 'Siqi Chen',
    nameDisplayMode: 'zh',
    nationality: '新加坡',
    region: '江苏省 南京市',
  })
})
