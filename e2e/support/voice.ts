import type { Page } from 'playwright-core'
import { frontPage } from './harness'

/** Holds the button for a second of sound, and lets go over it or over a zone. */
export async function speak(page: Page, zone?: string): Promise<void> {
  await frontPage(page).getByRole('button', { name: '按住开始说话' }).hover()
  await page.mouse.down()
  await page.getByText('01:60').waitFor()
  if (zone) await page.getByText(zone, { exact: true }).hover()
  await page.mouse.up()
}
