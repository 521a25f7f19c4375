import { expect, test } from 'vitest'
import type { HubItemAnswer, HubListAnswer } from '@/model/hub/hub-answers'
import { createBlankHubItem } from '@/model/hub/hub-items'
import { HUB_MODULE_TREE } from '@/model/hub/hub-tables'
import { apiAs, frontPage, openPhone, reopenApp, startOwnServer, switchAccount } from '../support/harness'

const KINDS = HUB_MODULE_TREE.flatMap(({ key, subs }) => subs.map(sub => [key, sub.key] as const))

test('a fitness class keeps an unconfirmed class time over its tabs, and families read all of it in their language', async () => {
  const server = await startOwnServer()
  const { list } = await apiAs('admin', server).get<HubListAnswer>('/admin/hub/items?sub=swim')
  const blank = { ...createBlankHubItem('sport', 'swim'), title: '跳绳', cover_image: list[0]!.cover_image }
  const { item } = await apiAs('admin', server).post<HubItemAnswer>('/admin/hub/items', blank)
  const address = `id=${item.id}&module=sport&sub=swim`
  const page = await openPhone({ as: 'admin', server, path: `/#/subPkgAdmin/hub-edit/hub-edit?${address}` })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // The sheet of the field before may still be sliding away.
  const done = (sheet: string) => page.getByRole('dialog', { name: sheet }).getByRole('button', { name: '完成' })

  await page.getByRole('group', { name: '区域' }).getByText('请选择区域').waitFor()
  await page.getByPlaceholder('如：少儿启蒙班').fill('跳绳小班')
  await page.getByPlaceholder('e.g. Kids beginner').fill('Little Jumpers')
  for (const end of ['最小年龄', '最大年龄']) {
    await page.getByRole('group', { name: '适合年龄' }).getByText(end).tap()
    await done('适合年龄').tap()
  }
  await page.getByLabel('现价 RM').fill('320')
  const times = page.getByRole('group', { name: '上课日期' })
  await times.getByText('周二').tap()
  await page.getByLabel('开始时间').tap()
  await done('开始时间').tap()
  await page.getByLabel('周二课程内容').fill('花样跳绳')
  for (const name of ['详情页面', '首页展示']) await page.getByRole('tab', { name }).tap()
  await button('发布').tap()
  await page.getByRole('dialog', { name: '有一个课程时段尚未确认' }).getByText('周二:花样跳绳').waitFor()
  await button('加入').tap()
  await page.getByText('已发布').waitFor()

  const family = await openPhone({ as: 'parent', server, path: `/#/subPkg/hub-detail/hub-detail?${address}` })
  for (const text of ['花样跳绳', '320', '适合年龄:3岁']) {
    await frontPage(family).getByText(text).first().waitFor()
  }
  const english = await openPhone({ as: 'parent', server, locale: 'en-US' })
  await frontPage(english).getByText('Sport', { exact: true }).tap()
  const card = frontPage(english).locator('.card', { hasText: 'Little Jumpers' })
  expect(await card.innerText()).toMatch(/Ages 3/)
  expect(await card.innerText()).not.toMatch(/Early bird/)
})

test('what an administrator types into any field of any kind of service is there for families', async () => {
  const server = await startOwnServer()
  const admin = apiAs('admin', server)
  const { list } = await admin.get<HubListAnswer>('/admin/hub/items')
  const page = await openPhone({ as: 'admin', server })
  const typed = new Map<string, string[]>()

  for (const [module, sub] of KINDS.filter(([, sub]) => sub !== 'swim')) {
    const { cover_image } = list.find(({ sub_category }) => sub_category === sub)!
    const blank = { ...createBlankHubItem(module, sub), title: sub, cover_image, status: 'online' }
    const { item } = await admin.post<HubItemAnswer>('/admin/hub/items', blank)
    const address = `id=${item.id}&module=${module}&sub=${sub}`
    await reopenApp(page, `/#/subPkgAdmin/hub-edit/hub-edit?${address}`)
    await frontPage(page).getByLabel('标题').first().waitFor()
    const fields = await frontPage(page)
      .locator('.hub-editor label:has(:is(input:not([type=checkbox]), textarea))')
      .all()
    const texts: string[] = []
    for (const [index, field] of fields.entries()) {
      const box = field.locator('input, textarea')
      if ((await box.getAttribute('inputmode')) === 'numeric' || (await field.innerText()) === '') continue
      texts.push(`第${index}格${sub}`)
      await box.fill(texts.at(-1)!)
    }
    expect(texts.length, sub).toBeGreaterThan(12)
    typed.set(address, texts)
    await frontPage(page).getByRole('button', { name: '保存' }).tap()
    await page.getByRole('button', { name: '仍然保存' }).tap()
    await page.getByText('已保存').waitFor()
  }
  const missing: string[] = []
  await switchAccount(page, 'parent')
  for (const [address, texts] of typed) {
    await reopenApp(page, `/#/subPkg/hub-detail/hub-detail?${address}`)
    await frontPage(page).getByText(texts[0]!).first().waitFor()
    const shown = await frontPage(page).innerText()
    missing.push(...texts.filter(text => !shown.includes(text)).map(text => `${address}: ${text}`))
  }
  expect(missing).toEqual([])
})
