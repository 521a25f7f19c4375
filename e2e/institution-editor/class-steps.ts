import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'
import { frontPage } from '../support/harness'

export const editorOf = (id: number, query = '') => `/#/subPkgAdmin/institution-edit/institution-edit?id=${id}${query}`

export const classesCard = (page: Page) => frontPage(page).locator('.enrollment')
export const topLayer = (page: Page) => page.locator('.layer:not(.layer-leave-active) > [role=dialog]').last()
export const toast = (page: Page, hasText: string) => page.locator('.toast', { hasText }).waitFor()

/** A text is the whole name. */
export const press = (
  within: Locator,
  name: string | RegExp,
  role: 'button' | 'tab' | 'switch' | 'checkbox' | 'radio' = 'button',
) => within.getByRole(role, { name, exact: true }).tap()

/** Confirms the wheel that is open, turned to a row if one is named. */
export async function pickRow(page: Page, row?: string): Promise<void> {
  const wheel = page.getByRole('dialog').filter({ has: page.locator('.van-picker') })
  const confirm = wheel.locator('.line > .btn').last()
  // A sheet takes no tap while it is still sliding in.
  await confirm.tap({ trial: true })
  if (row) await wheel.getByRole('button', { name: row, exact: true }).dispatchEvent('click')
  await confirm.tap()
  await wheel.waitFor({ state: 'detached' })
}

export async function pickPhoto(page: Page, background: string): Promise<void> {
  const buffer = await sharp({ create: { width: 800, height: 500, channels: 3, background } })
    .png()
    .toBuffer()
  const chooser = page.waitForEvent('filechooser')
  // The sheet of an earlier photo may still be sliding away.
  await page
    .getByRole('button', { name: /相册|album/i })
    .last()
    .tap()
  await (await chooser).setFiles({ name: 'timetable.png', mimeType: 'image/png', buffer })
}
