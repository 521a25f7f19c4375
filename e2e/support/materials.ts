import type { Locator, Page } from 'playwright-core'
import { frontPage } from './harness'
import { pickPhoto } from './photos'

/** Takes a photo of one colour through the crop page. */
export async function pickCover(page: Page, opener: Locator, colour: string): Promise<void> {
  await pickPhoto(page, opener, colour)
  await frontPage(page).locator('img').first().waitFor()
  await frontPage(page)
    .getByRole('button', { name: /^(完成|Done)$/ })
    .tap()
}

export async function pasteUnits(page: Page, text: string): Promise<void> {
  await frontPage(page).getByRole('button', { name: '智能识别' }).tap()
  await frontPage(page).getByRole('textbox', { name: '智能识别' }).fill(text)
  await frontPage(page).getByRole('button', { name: '生成', exact: true }).tap()
}

/** Opens the materials in the editor of a school, and in them the list of presets. */
export async function openPresets(page: Page): Promise<void> {
  await frontPage(page).getByRole('tab', { name: /详情/ }).tap()
  await frontPage(page).getByRole('tab', { name: /教材/ }).tap()
  await frontPage(page).getByRole('button', { name: '添加教材' }).tap()
  await page.getByRole('button', { name: '选择预设教材' }).tap()
}
