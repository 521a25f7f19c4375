import type { Locator, Page } from 'playwright-core'
import { frontPage, openPhone, type PhoneOptions } from '../support/harness'

export const WORKBENCH = '/#/subPkgAdmin/admin-workbench/admin-workbench'
export const WAIT = { timeout: 15_000 }

export const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true })
export const cardOf = (page: Page, text: string) => frontPage(page).locator('.work-list article', { hasText: text })
export const panelTab = (page: Page, name: string) => frontPage(page).getByRole('tab', { name })

export async function openWorkbench(options: PhoneOptions, panel = '上架审核'): Promise<Page> {
  const page = await openPhone({ as: 'admin', path: WORKBENCH, ...options })
  await panelTab(page, panel).tap()
  return page
}

/** A sheet drops the taps of its first moments. */
export async function openSheet(page: Page, opener: Locator): Promise<Locator> {
  await opener.tap()
  await page.locator('.layer:not([class*=layer-]) > .sheet').waitFor()
  return page.getByRole('dialog')
}

export const layersClosed = (page: Page) => page.locator('.layer').first().waitFor({ state: 'detached' })

/** A category, a kind or a filter. */
export async function choose(page: Page, ...names: string[]): Promise<void> {
  const sheet = await openSheet(page, frontPage(page).locator('.work-filters .chip').first())
  for (const name of names) await sheet.getByRole('radio', { name }).tap()
  await layersClosed(page)
}

export async function confirmDialog(page: Page): Promise<void> {
  await page.locator('.dialog .btn').last().tap()
  await layersClosed(page)
}
