/*
 * Builds a teaching material as a merchant: a renamed preset, a second level made from a cover
 * picture, a new order of levels and a pasted list of units. The draft is saved by its button and
 * then read over the API, so order and texts are checked as stored.
 */
import { expect, test } from 'vitest'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { middleOf, putFinger } from '../support/finger'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'
import { openPresets, pasteUnits, pickCover } from '../support/materials'

test('a school adds a material from a preset, a level by its cover, drags it and pastes its contents', async () => {
  const server = await startOwnServer()
  const page = await openPhone({
    as: 'merchant',
    server,
    path: '/#/subPkgAdmin/institution-edit/institution-edit?id=125',
  })
  const panel = page.locator('#edit-anchor-teaching-materials')
  const toast = (hasText: string) => page.locator('.toast', { hasText }).waitFor()

  await frontPage(page).getByRole('tab', { name: '常规编辑' }).tap()
  await openPresets(page)
  await page.getByRole('dialog').getByRole('button', { name: 'Teacup Talk' }).tap()
  await page.getByRole('dialog').getByPlaceholder('请输入教材名称').fill('茶杯口语')
  await page.getByRole('button', { name: '确定添加' }).tap()
  await pickCover(page, panel.getByRole('button', { name: '添加等级' }), 'red')
  await toast('封面已上传')

  // The target is measured before the drag starts, while the tabs are still at rest.
  const first = await middleOf(panel.getByRole('tab').first())
  const finger = await putFinger(page, await middleOf(panel.getByRole('tab', { name: 'Level 2' })))
  // The finger may move only after the tab is lifted, or there is nothing to drag yet.
  await panel.locator('[data-drag-item=lifted]').waitFor()
  await finger.moveTo(first)
  await finger.lift()
  await toast('排序已更新')

  // Of four lines three become units: foo has no unit number and is dropped, and unit 01 Hello is
  // tidied to Unit 1 Hello.
  await pasteUnits(page, 'unit 01 Hello\nfoo\nUnit 2\nUnit 3 Food')
  await toast('已生成 3 项')
  // A title that is typed anew keeps its row.
  await panel.getByLabel('Unit 2 标题').fill('')
  await page.keyboard.type('Toys')
  await frontPage(page).getByRole('button', { name: '保存草稿' }).tap()
  await toast('草稿已保存')

  const { draft } = await apiAs('merchant', server).get<InstitutionEditAnswer>('/merchant/institutions/125')
  // Level 2 now comes before the preset's own KET level, and Toys replaces the whole of Unit 2.
  expect(draft).toMatchObject({
    showTeachingMaterials: true,
    teachingMaterials: [
      {
        text: '茶杯口语',
        images: [{ key: expect.stringContaining('materials/') }, { key: expect.any(String) }],
        levels: [{ name: 'Level 2', units: ['Unit 1 Hello', 'Toys', 'Unit 3 Food'] }, { cambridgeExam: 'KET' }],
      },
    ],
  })
})
