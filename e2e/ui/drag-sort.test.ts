import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { middleOf, putFinger } from '../support/finger'
import { frontPage, openPhone } from '../support/harness'

test('what is held can be dragged to another place or into the bin; a tap stays a tap and a swipe scrolls', async () => {
  const page = await openPhone({ path: '/#/dev/drag-sort' })
  const item = (name: string) => page.locator('main').getByText(name, { exact: true })
  const stored = async () => JSON.parse((await page.locator('output').textContent())!)
  const scrolled = () =>
    frontPage(page)
      .locator('.page-scroll')
      .evaluate(area => area.scrollTop)

  async function drag(name: string, target: Locator | { x: number; y: number }): Promise<void> {
    const end = 'x' in target ? target : await middleOf(target)
    const finger = await putFinger(page, await middleOf(item(name)))
    await page.locator('.foot.bin, [data-drag-item=lifted]').waitFor()
    await finger.moveTo(end)
    await finger.lift()
    await page.locator('.foot.bin, [data-drag-item=lifted]').waitFor({ state: 'detached' })
  }

  await item('B').tap()
  await drag('F', item('A'))
  await drag('C', item('C'))
  await drag('D', { x: 200, y: 820 })
  await drag('Meals', { x: 20, y: 100 })
  await drag('Umbrella', item('Sunscreen'))
  expect(await stored()).toEqual({
    photos: ['F', 'A', 'B', 'C', 'E'],
    tabs: ['Meals', 'Fees', 'Visas and passports'],
    rows: ['Passport', 'Umbrella', 'Sunscreen', 'Adapter'],
    tapped: 'B',
  })
  expect(await scrolled()).toBe(0)

  const start = await middleOf(item('Adapter'))
  const finger = await putFinger(page, start)
  await finger.moveTo({ ...start, y: start.y - 150 }, 3)
  await finger.lift()
  await expect.poll(scrolled).toBeGreaterThan(0)
})
