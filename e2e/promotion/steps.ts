/*
 * Gives the promotion tests short ways to find and press things and to place an order. Most
 * helpers search the front page, so covered pages below it do not match, while toasts and dialogs
 * are looked up in the whole document. Some return a locator to act on, others a promise that has
 * to be awaited.
 */
import type { Page } from 'playwright-core'
import { school } from '../../server/demo/orders'
import { frontPage, type apiAs } from '../support/harness'

export const PROMO_TAB = '/pages/affiliate-promo/affiliate-promo'
export const adminPage = (name: string) => `/subPkgAdminExtra/admin-${name}/admin-${name}`

/**
 * The exact name matters here, as one label can be part of another. Tabs and fields are matched by
 * a part of their name.
 */
export const button = (page: Page, name: string) => frontPage(page).getByRole('button', { name, exact: true })
export const tab = (page: Page, name: string) => frontPage(page).getByRole('tab', { name })
export const field = (page: Page, name: string) => frontPage(page).getByRole('textbox', { name })
export const card = (page: Page, hasText: string) => frontPage(page).locator('article', { hasText })
export const shows = (page: Page, text: string) => frontPage(page).getByText(text).first().waitFor()
export const told = (page: Page, hasText: string) => page.locator('.toast', { hasText }).waitFor()
export const answer = (page: Page, name = '确定') =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).last().click()

/** A school's usual choice, ordered as the family's phone would. Gives the id of its line. */
export async function placeOrder(family: ReturnType<typeof apiAs>, productId: number): Promise<string> {
  // The id and status stand after the spread so that they replace the school's own. The time in
  // the id keeps later orders of the same product apart.
  const line = { ...school(productId), id: `institution:${productId}:pending:${Date.now()}`, status: 'pending' }
  await family.post('/user/enrollment-orders/sync', { items: [line] })
  return line.id
}
