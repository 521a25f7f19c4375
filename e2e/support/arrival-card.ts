import type { Page } from 'playwright-core'

/** Ticks the box of the arrival card's consent sheet, and agrees. Name its title where two follow each other. */
export async function agreeToConsent(page: Page, title?: string): Promise<void> {
  const sheet = page.getByRole('dialog', { name: title })
  await sheet.getByRole('checkbox').tap()
  await sheet.getByRole('button', { name: /同意并继续|Agree/ }).tap()
  await sheet.getByRole('checkbox').waitFor({ state: 'detached' })
}
