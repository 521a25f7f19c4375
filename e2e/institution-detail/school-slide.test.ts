import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { frontPage, openPhone } from '../support/harness'
import { swipe } from '../support/finger'

const HOME = '/pages/index/index'

const cards = (page: Page) => page.locator('[id^=home-inst-]')
const nameOf = (card: ReturnType<typeof cards>) => card.locator('h3').innerText()
/** The page of a school over the list. */
const school = (page: Page) => page.locator('.slide.open')
const title = (page: Page) => school(page).getByRole('heading').first().innerText()

test('a school far down the list opens over it, and the list stays where it was', async () => {
  const page = await openPhone()
  while ((await cards(page).count()) < 20) await cards(page).last().scrollIntoViewIfNeeded()
  const card = cards(page).nth(19)
  await card.scrollIntoViewIfNeeded()
  const name = await nameOf(card)
  const place = await card.boundingBox()
  const album = 250
  const words = 500
  const ways = [
    () => page.goBack(),
    () => swipe(page, { x: 4, y: album }, 240),
    () => swipe(page, { x: 36, y: words }, 240),
  ]
  for (const leave of ways) {
    await card.getByRole('heading').first().tap()
    await expect.poll(() => title(page)).toBe(name)
    await expect.poll(async () => (await school(page).boundingBox())?.x).toBe(0)
    await leave()
    await school(page).waitFor({ state: 'detached' })
    expect(await card.boundingBox()).toEqual(place)
    // On its way out it still takes the taps.
    await page.locator('.slide').evaluate(layer => Promise.all(layer.getAnimations().map(({ finished }) => finished)))
  }
  expect(page.url()).toContain(HOME)

  await card.getByRole('heading').first().tap()
  await expect.poll(async () => (await school(page).boundingBox())?.x).toBe(0)
  const photos = school(page).locator('.album')
  const shownPage = () => photos.evaluate(element => element.scrollLeft / element.clientWidth)
  await photos.evaluate(element => element.scrollTo(2 * element.clientWidth, 0))
  await swipe(page, { x: 36, y: album }, 240)
  await expect.poll(shownPage).toBe(1)
  expect(await school(page).count(), 'the album keeps its own swipes').toBe(1)
})

test('by keys alone a family opens a school and its chat, reaches nothing beneath, and comes back to where it was', async () => {
  const page = await openPhone({ as: 'parent' })
  const pressTabUntil = async (place: Locator) => {
    while (!(await place.evaluate(element => element === document.activeElement))) await page.keyboard.press('Tab')
  }
  const isFocused = (place: Locator) =>
    expect.poll(() => place.evaluate(each => each === document.activeElement)).toBe(true)
  const card = cards(page).filter({ hasText: '本机构客服在线' }).first().getByRole('button')
  const name = await card.innerText()
  await pressTabUntil(card)
  await page.keyboard.press('Enter')
  await isFocused(page.getByRole('region', { name }))
  expect(await page.getByRole('tab', { name: '智能排序' }).count()).toBe(0)
  await page.keyboard.press('Shift+Tab')
  await isFocused(school(page))

  const support = school(page).getByRole('button', { name: '客服', exact: true })
  await pressTabUntil(support)
  await page.keyboard.press('Enter')
  await isFocused(page.locator('.chat-overlay'))
  await page.keyboard.press('Shift+Tab')
  await isFocused(page.locator('.chat-overlay'))
  for (const opener of [support, card]) {
    await page.goBack()
    await isFocused(opener)
  }
})

test('ten schools in a row, as fast as a thumb goes, each have their own name', async () => {
  const page = await openPhone()
  for (let index = 0; index < 10; index++) {
    const card = cards(page).nth(index)
    await card.getByRole('heading').first().tap()
    await expect.poll(() => title(page)).toBe(await nameOf(card))
    await page.goBack()
  }
})

test('on a phone without motion no frame shows the layer before its school', async () => {
  const page = await openPhone({ reducedMotion: 'reduce' })
  const card = cards(page).nth(5)
  await card.scrollIntoViewIfNeeded()
  await page.evaluate(() => {
    const look = () => {
      if (document.querySelector('.slide.open > .old')) document.title = 'empty'
      requestAnimationFrame(look)
    }
    look()
  })
  await card.getByRole('heading').first().tap()
  await expect.poll(() => title(page)).toBe(await nameOf(card))
  expect(await page.title()).not.toBe('empty')
})

test.each(['/#/pages/share-open/share-open?t=inst&id=101', `/#${HOME}?t=inst&id=101`])(
  'the shared card %s opens its school for anybody, and back leads to the home tab',
  async path => {
    const page = await openPhone({ path })
    await expect.poll(() => title(page)).toBe(await nameOf(page.locator('#home-inst-101')))
    await school(page).getByRole('heading').first().tap()
    await page.goBack()
    await school(page).waitFor({ state: 'detached' })
    await frontPage(page).locator('.tabbar').waitFor()
    await page.reload()
    await cards(page).first().waitFor()
    expect(await school(page).count(), 'a card opens once').toBe(0)
  },
)
