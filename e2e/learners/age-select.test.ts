import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { LearnerProfileListAnswer } from '@/model/learners/learner-answers'
import { middleOf, putFinger } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { AGE_SELECT_PAGE, buttonOn, fillByHand, sheetNamed } from './learner-steps'

const label = (page: Page, name: string) => frontPage(page).locator('.dial').getByRole('button', { name, exact: true })
const centre = (page: Page) => frontPage(page).locator('.dial .heart')

async function dragHand(page: Page, from: string, to: string): Promise<void> {
  const end = await middleOf(label(page, to))
  const finger = await putFinger(page, await middleOf(label(page, from)))
  await finger.moveTo(end)
  await finger.lift()
}

async function examQueryOf(page: Page): Promise<Record<string, string>> {
  await page.waitForURL(/cefr-assessment\/exam\?/)
  return Object.fromEntries(new URLSearchParams(page.url().split('?')[1]))
}

test('a guest learns the dial by the tour, and starts the test of that level as soon as the server allows it', async () => {
  const page = await openPhone({ path: AGE_SELECT_PAGE })
  // As from a server that knows nothing of the switch.
  await page.route('**/app/config', route => route.fulfill({ json: { enrollmentOrderEnabled: true } }))
  await reopenApp(page, AGE_SELECT_PAGE)
  const button = buttonOn(page)
  await button('知道了').tap()
  await button('暂不建档').tap()

  await button('操作指引').tap()
  await dragHand(page, '7-8岁', '9-10岁')
  await page.getByText('第 2 步').waitFor()
  await button('等级 A2 · 初级').waitFor()
  await dragHand(page, 'A2', 'B1')
  await page.getByText('第 3 步').waitFor()
  await centre(page).tap()
  await button('完成').tap()
  await button('年龄 9-10岁').waitFor()
  await button('等级 B1 · 中级').waitFor()

  await centre(page).tap()
  await page.getByText('已匹配推荐等级').waitFor()
  await button('年龄 9-10岁').tap()
  await sheetNamed(page, '选择年龄').getByRole('listbox').press('ArrowUp')
  await button('完成').tap()
  await button('等级 A1+').waitFor()
  await button('即将开放').tap()
  await page.getByText('即将开放，敬请期待').waitFor()
  await page.unroute('**/app/config')
  await button('即将开放').tap()
  expect(await examQueryOf(page)).toMatchObject({ ageKey: '8-9', cefrLevel: 'A1+' })
})

test('a profile locks the age, also offline, and leaves the level free; a guest takes the test without one', async () => {
  const page = await openPhone({ as: 'parent', path: AGE_SELECT_PAGE })
  const button = buttonOn(page)
  await button('知道了').tap()
  await button('*晓雯').tap()
  await button('年龄 档案 15岁以上').tap()
  await page.getByText('年龄已根据档案自动确定').waitFor()
  await page.route('**/cefr/profiles', route => route.abort())
  await reopenApp(page, AGE_SELECT_PAGE)
  await button('年龄 档案 15岁以上').waitFor()
  await label(page, 'A2').tap()
  await button('等级 A2 · 初级').waitFor()
  await centre(page).tap()
  await button('等级 C1 C2').waitFor()
  await button('切换').tap()
  await page.getByRole('radio', { name: '游客模式' }).tap()
  await button('年龄 5岁以下').waitFor()

  // Whose earlier tests a guest looks at gets no new one.
  await button(/^家庭成员与学习档案/).tap()
  await button('创建孩子档案').waitFor()
  await button('评测记录').tap()
  await page.waitForURL(/history/)
  await page.goBack()
  await button('创建孩子档案').waitFor()
  await page.goBack()
  await button('开始评测').tap()
  expect(await examQueryOf(page)).not.toHaveProperty('profileId')
})

test('asked for a test, the page opens it for a guest, or for the profile that was just created', async () => {
  const path = `${AGE_SELECT_PAGE}?promptMode=1`
  const guest = await openPhone({ path })
  await buttonOn(guest)('知道了').tap()
  await buttonOn(guest)('暂不建档').tap()
  expect(await examQueryOf(guest)).toEqual({
    ageKey: '5-below',
    cefrLevel: 'Pre-A1',
    cefrNote: '启蒙前',
    ageLabel: '5岁以下',
  })

  const page = await openPhone({ as: { phone: '13800020005' }, server: await startOwnServer(), path })
  const button = buttonOn(page)
  await button('知道了').tap()
  await button('立即创建档案').tap()
  await button('创建本人档案').tap()
  await fillByHand(page, '吕大树')
  await button('保存并开始').tap()
  expect(await examQueryOf(page)).toMatchObject({ ageKey: '15-plus', profileId: expect.stringMatching(/^\d+$/) })
})

test('a second child takes no place of the first, whose saving had no answer', async () => {
  const family = { phone: '13800020005' }
  const server = await startOwnServer()
  const { get, post } = apiAs(family, server)
  const adult = { type: 'adult', nameZh: '吕大树', gender: '男', birthDate: '1985-01-01', nationality: '中国' }
  await post('/cefr/profiles', adult)
  const page = await openPhone({ as: family, server, path: AGE_SELECT_PAGE })
  const button = buttonOn(page)
  const create = async (nameZh: string) => {
    await button('切换').tap()
    await button('创建孩子档案').tap()
    await fillByHand(page, nameZh, { isChild: true })
    await button('保存').tap()
  }
  await button('知道了').tap()
  await page.route('**/cefr/profiles', route => route.fetch().then(() => route.abort()), { times: 1 })
  await create('吕小苗')
  await page.getByText('网络错误').waitFor()
  await page.goBack()
  await button(/^家庭成员与学习档案/).tap()
  await button('*小苗 孩子档案').waitFor()
  await page.goBack()
  await button('*小苗 孩子档案').waitFor()
  await create('吕小禾')
  await button('*小禾 孩子档案 当前').waitFor()
  const { list } = await get<LearnerProfileListAnswer>('/cefr/profiles')
  expect(list.map(({ nameZh }) => nameZh)).toEqual(['吕大树', '吕小苗', '吕小禾'])
})
