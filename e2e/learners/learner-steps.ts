import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { frontPage } from '../support/harness'

export const PROFILES_PAGE = '/#/subPkgCefr/cefr-assessment/learner-profiles'
export const AGE_SELECT_PAGE = '/#/subPkgCefr/cefr-assessment/age-select'

export const buttonOn = (page: Page) => (name: string | RegExp) => frontPage(page).getByRole('button', { name })

export const sheetNamed = (page: Page, name: string) => page.getByRole('dialog', { name })

/** `open` does what leads to the phone's chooser. */
export async function choosePhoto(page: Page, open: () => Promise<void>): Promise<void> {
  const create = { width: 400, height: 300, channels: 3, background: '#9db8cf' } as const
  const buffer = await sharp({ create }).png().toBuffer()
  const chooser = page.waitForEvent('filechooser')
  await open()
  await page
    .getByRole('dialog')
    .last()
    .getByRole('button', { name: /^从相册/ })
    .tap()
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
}

/** Opens a wheel of the form and takes what it offers. */
export async function confirmWheel(page: Page, field: string, title: string): Promise<void> {
  await buttonOn(page)(field).tap()
  await sheetNamed(page, title).getByRole('button', { name: '确定' }).last().tap()
  await sheetNamed(page, title).waitFor({ state: 'detached' })
}

export async function fillByHand(page: Page, nameZh: string, { isChild = false } = {}): Promise<void> {
  await buttonOn(page)(/^手动填写/).tap()
  await page.getByRole('textbox', { name: '中文名' }).fill(nameZh)
  await page.getByRole('radio', { name: '男' }).tap()
  await confirmWheel(page, '出生日期', '选择出生日期')
  if (isChild) await confirmWheel(page, '与孩子关系', '与孩子关系')
}
