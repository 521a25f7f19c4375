/** What a person does on the form page. */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import sharp from 'sharp'
import type { TravelersAnswer } from '@/model/arrival-card/answers'
import { apiAs, frontPage, type Account } from '../support/harness'
import type { AppServer } from '../support/server'

export const FORM = '/#/subPkg/mdac/mdac'

export const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })
export const input = (page: Page, field: string) => frontPage(page).locator(`#f-${field} input`).first()
export const box = (page: Page, field: string) => frontPage(page).locator(`#f-${field} button.box`)

export const expectInput = (page: Page, field: string, value: string) =>
  expect.poll(() => input(page, field).inputValue()).toBe(value)

export async function closeLayerBy(page: Page, name: string | RegExp): Promise<void> {
  const layer = page.getByRole('dialog').last()
  await layer.getByRole('button', { name }).last().tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
}

/** Takes the row that a wheel picker starts on. */
export async function pickFirst(page: Page, ...fields: string[]): Promise<void> {
  for (const field of fields) {
    await box(page, field).tap()
    await closeLayerBy(page, /确定|完成/)
  }
}

/** A year after the one that the picker starts on. */
export async function pickExpiry(page: Page): Promise<void> {
  await box(page, 'passportExpiry').tap()
  const layer = page.getByRole('dialog').last()
  // A tap could meet another row while the sheet still slides in.
  await layer.getByRole('listbox').first().press('ArrowDown')
  await layer.getByRole('option', { name: String(new Date().getFullYear() + 1), selected: true }).waitFor()
  await closeLayerBy(page, /确定|完成/)
}

export async function pickCountry(page: Page, code: string, ...fields: string[]): Promise<void> {
  for (const field of fields) {
    await box(page, field).tap()
    await page.getByRole('dialog').last().getByRole('searchbox').fill(code)
    await closeLayerBy(page, new RegExp(`^${code}`))
  }
}

export async function scan(page: Page, document: '护照' | '机票' | '地址', background = '#fff'): Promise<void> {
  const buffer = await sharp({ create: { width: 60, height: 40, channels: 3, background } })
    .png()
    .toBuffer()
  await button(page, `识别${document}`).tap()
  const chooser = page.waitForEvent('filechooser')
  const album = page.getByRole('button', { name: '从相册选择' })
  await album.tap()
  await album.waitFor({ state: 'detached' })
  await (await chooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
}

/** With a passport of that person, whom the recogniser doesn't know. */
export async function scanPassport(page: Page, person: { name: string; passportNo: string }): Promise<void> {
  const data = { sex: 'MALE', dob: '2015-05-06', passportExpiry: '2031-06-30', nationality: 'CHN', ...person }
  await page.context().route('**/mdac/passport-ocr', route => route.fulfill({ json: { data } }))
  await scan(page, '护照')
  await expectInput(page, 'name', person.name)
}

/** "NAME NUMBER" of each traveler that the server holds. */
export function travelersOn(server: AppServer, account: Account) {
  const api = apiAs(account, server)
  return async () => {
    const { travelers = [] } = await api.get<TravelersAnswer>('/user/mdac/travelers')
    return travelers.map(({ form }) => `${form.name} ${form.passportNo}`.trim()).sort()
  }
}
