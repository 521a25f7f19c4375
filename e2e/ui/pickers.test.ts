import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { middleOf, putFinger } from '../support/finger'
import { openPhone } from '../support/harness'

const storedOn = (page: Page) => async () => JSON.parse((await page.locator('output').textContent())!)

/** While a sheet slides in, a tap may meet the row beside. */
async function tapRow(row: Locator): Promise<void> {
  await row.page().evaluate(async () => {
    // A sheet begins to slide two frames after it was opened.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    await Promise.all(document.getAnimations().map(motion => motion.finished))
  })
  await row.tap()
}

test('wheels follow a finger, keep the date real, and change nothing until they are confirmed', async () => {
  const page = await openPhone({ path: '/#/dev/pickers' })
  const wheel = (name: string) => page.getByRole('listbox', { name })
  const chosenIn = (name: string) => wheel(name).getByRole('option', { selected: true })

  await page.getByRole('button', { name: 'Arrival' }).tap()
  const start = await middleOf(wheel('月 Month'))
  const finger = await putFinger(page, start)
  await finger.moveTo({ ...start, y: start.y - 60 })
  await finger.moveTo({ ...start, y: start.y - 55 })
  await chosenIn('月 Month').getByText('02 Feb').waitFor()
  await finger.lift()
  await chosenIn('日 Day').getByText('29').waitFor()
  await page.getByRole('button', { name: '取消' }).tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await page.getByRole('button', { name: 'Arrival' }).tap()
  await tapRow(wheel('年 Year').getByText('2026'))
  await page.getByRole('button', { name: '确定 Confirm' }).tap()
  await expect.poll(storedOn(page)).toMatchObject({ arrival: '2026-05-31' })

  await page.getByRole('button', { name: 'Born' }).tap()
  await tapRow(wheel('日').getByText('18日'))
  await page.getByRole('button', { name: '确定', exact: true }).last().tap()
  await expect.poll(storedOn(page)).toMatchObject({ birthDate: `${new Date().getFullYear() - 8}-06-18` })
})

test('the name fields keep what is allowed, and a relation goes when the gender rules it out', async () => {
  const page = await openPhone({ path: '/#/dev/pickers' })
  await page.getByRole('textbox', { name: '中文名' }).fill('吕a小1明')
  await page.getByText('LYU · XIAOMING').waitFor()
  const idCard = page.getByRole('textbox', { name: '身份信息' })
  await idCard.fill('110105 20170307 002x')
  await page.getByRole('button', { name: '手动填写 手动填写' }).tap()
  await expect.poll(() => idCard.inputValue()).toBe('110105********002X')

  await page.getByRole('button', { name: 'Relation' }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await expect
    .poll(storedOn(page))
    .toMatchObject({ nameZh: '吕小明', idCardNo: '11010520170307002X', nationality: '中国', relation: '母亲' })
  await page.getByRole('radio', { name: '男' }).tap()
  await expect.poll(storedOn(page)).toMatchObject({ relation: '' })
})

test('countries and dial codes are found in the common list or by typing', async () => {
  const page = await openPhone({ path: '/#/dev/pickers', locale: 'en-US' })
  await page.getByRole('button', { name: 'Nationality' }).tap()
  await page.getByRole('button', { name: 'Hide' }).tap()
  await page.getByRole('button', { name: /HONG KONG$/ }).tap()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await page.getByRole('button', { name: 'Dial code' }).tap()
  await page.getByRole('searchbox').fill('+60')
  await page.getByText('No matches').waitFor()
  await page.getByRole('searchbox').fill('')
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: 'mala', selectionStart: 4, selectionEnd: 4 })
  await page.getByRole('button', { name: 'MALAYSIA' }).tap()
  await expect
    .poll(storedOn(page))
    .toMatchObject({ nationality: '香港', showsNationality: false, phoneCode: '60::MALAYSIA' })
})
