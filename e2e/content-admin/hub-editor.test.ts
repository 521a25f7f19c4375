import { storedServices } from '../support/arrange'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { HubItemAnswer, HubListAnswer } from '@/model/hub/hub-answers'
import { pickPictures } from '../support/album'
import { middleOf, putFinger, swipe } from '../support/finger'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer, switchAccount } from '../support/harness'

const editorOf = (query: string) => `/#/subPkgAdmin/hub-edit/hub-edit?${query}`
const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })

test('a new day trip outlasts a failed save and a reload, is published and opens for a family', async () => {
  const server = await startOwnServer()
  const path = editorOf('module=travel&sub=weekend')
  const page = await openPhone({ as: 'admin', server, path, expectErrors: [/status of 500/] })
  await page.getByPlaceholder('如：金马伦一日游').fill('萤火虫夜游')
  await button(page, '保存').tap()
  await page.getByText('请上传封面图').waitFor()
  await pickPictures(page, button(page, '上传封面'), ['teal'])
  await button(page, '上传封面').locator('img').waitFor()
  await button(page, '雨林').tap()
  await page.getByPlaceholder('自定义标签').fill('夜游')
  await button(page, '添加').tap()
  for (const [index, title] of ['码头集合', '乘船观萤'].entries()) {
    await page
      .getByRole('group', { name: `节点 ${index + 1}` })
      .getByLabel('标题')
      .fill(title)
    await button(page, '+ 添加行程节点').tap()
  }
  await page.getByRole('radio', { name: '上线' }).tap()

  await page.route('**/admin/hub/items', route => route.fulfill({ status: 500, json: { message: '稍后再试' } }), {
    times: 1,
  })
  await button(page, '保存').tap()
  await page.getByText('稍后再试').waitFor()
  await reopenApp(page, path)
  await button(page, '恢复修改').tap()
  expect(await page.getByRole('group', { name: /节点/ }).count()).toBe(3)
  await button(page, '保存').tap()
  await page.getByText('已保存').waitFor()

  const { list } = await apiAs('parent', server).get<HubListAnswer>('/hub/public?module=travel&sub=weekend')
  const trip = list.find(({ title }) => title === '萤火虫夜游')!
  expect(trip).toMatchObject({ tags: ['雨林', '夜游'], images: [trip.cover_image], content: { itinerary: [{}, {}] } })
  await switchAccount(page, 'parent', `/#/subPkg/hub-detail/hub-detail?id=${trip.id}&module=travel&sub=weekend`)
  await frontPage(page).getByText('乘船观萤').waitFor()
})

test('a fitness class gets a region, a tag, prices, sorted and framed pictures and a closed day', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'admin', server, path: editorOf('id=534&module=sport&sub=swim') })
  const dialog = page.getByRole('dialog')

  await button(page, '管理区域').tap()
  await page.getByPlaceholder('中文区域名称').fill('云顶')
  await button(dialog, '+ 添加').tap()
  await page.getByText('已添加区域').waitFor()
  await swipe(page, await middleOf(dialog.getByText('八打灵再也')), -100)
  await button(dialog, '修改').tap()
  const renaming = page.getByRole('dialog', { name: '修改区域' })
  await renaming.getByPlaceholder('中文区域名称').fill('八打灵')
  await button(renaming, '确定').tap()
  await renaming.waitFor({ state: 'detached' })
  await button(dialog, '关闭').tap()
  await dialog.waitFor({ state: 'detached' })

  await button(page, '管理首页标签').tap()
  await page.getByPlaceholder('中文标签名称').fill('夜场')
  await button(dialog, '+ 添加').tap()
  await page.getByText('已添加标签').waitFor()
  await button(dialog, '关闭').tap()
  await dialog.waitFor({ state: 'detached' })
  await page.getByLabel('原价 RM').fill('700')
  await page.getByLabel('现价 RM').fill('555')
  await page.getByText('立省 RM 145').waitFor()

  await page.getByRole('tab', { name: '详情页面' }).tap()
  await page.getByLabel('删除').first().tap()
  await pickPictures(page, button(page, /选择图片（/), ['red', 'green', 'blue', 'orange'])
  await page.getByRole('dialog', { name: /^第1张/ }).waitFor()
  await button(dialog, '放大').tap()
  await swipe(page, await middleOf(dialog.locator('.frame')), -60)
  await button(dialog, '确定').tap()
  await dialog.waitFor({ state: 'detached' })

  await page
    .locator('.shots')
    .first()
    .evaluate(grid => grid.scrollIntoView({ block: 'center' }))
  const front = await middleOf(button(page, '第1张'))
  const finger = await putFinger(page, await middleOf(button(page, '第4张')))
  await page.locator('.copy').waitFor()
  await finger.moveTo(front)
  await finger.lift()

  await button(page, /点击设置/).tap()
  await button(page, '下个月').tap()
  await button(page, '15').tap()
  await page.getByText('已 1 天').waitFor()
  await button(page, '发布').tap()
  await page.getByText('已发布').waitFor()

  const { item } = await apiAs('parent', server).get<HubItemAnswer>('/hub/public/534')
  expect(item).toMatchObject({ region: '八打灵', price_text: expect.stringContaining('现价 RM 555') })
  expect(item.images.filter(Boolean)).toHaveLength(4)
  const [dragged, framed] = item.content.galleryImageFocus!
  expect([dragged!.scale, framed!.scale, framed!.x > 60]).toEqual([1, 1.1, true])
  expect(item.content.businessHoursSchedule!.closedDates).toEqual([expect.stringMatching(/-15$/)])

  await switchAccount(page, 'parent', '/')
  await frontPage(page).getByText('运动', { exact: true }).tap()
  for (const text of ['夜场', '555']) await frontPage(page).getByText(text).first().waitFor()
  await frontPage(page).getByText('飞羽少儿羽毛球').tap()
  await page.waitForURL(/hub-detail/)
  await frontPage(page)
    .locator(`[style*="position: ${Math.trunc(framed!.x)}"]`)
    .first()
    .waitFor({ state: 'attached' })
  await frontPage(page)
    .getByText(/休息中|营业中/)
    .tap()
  await page.getByText('日历休息1天').waitFor()
})

test('the editor turns away staff of another section', async () => {
  const page = await openPhone({ as: 'sportSupervisor', path: editorOf('module=stay&sub=whole-rent') })
  await page.getByText('运动主管仅可管理运动版块').waitFor()
  await page.waitForURL(/mine/)
})

test('a fitness class that a sport supervisor changes waits for its review', async () => {
  const server = await startOwnServer()
  const page = await openPhone({ as: 'sportSupervisor', server, path: editorOf('id=531&module=sport&sub=swim') })
  await page.getByPlaceholder('如：少儿启蒙班').fill('周末班')
  expect(await page.getByText(/首页推荐|首页标签|当前评分/).count()).toBe(0)
  await button(page, '提交审核').tap()
  await page.getByText('已提交更新审核').waitFor()
  expect(storedServices(server).find(({ id }) => id === 531)).toMatchObject({
    is_recommended: true,
    content: { className: '体能加游泳班' },
    pending_content: { content: { className: '周末班' } },
  })
})
