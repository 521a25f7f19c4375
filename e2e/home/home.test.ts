/*
 * Checks the school list of the home tab: first how it survives a stopped server and takes in new
 * data, then how it is searched, sorted and translated. Cards are drawn in portions as the list
 * scrolls, so both tests scroll until the card or number they need is there. Changed server data
 * is imitated by rewriting the real answer on its way to the phone.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { frontPage, openPhone, restartPhone, setOnline, startOwnServer } from '../support/harness'
import { untilKept } from '../support/kept-pictures'

/**
 * Names just the fields used here; the others pass through changeSchools untouched, as its caller
 * spreads each school.
 */
interface School {
  id: number
  name: string
  intro: string
  homeRecommended: boolean
}

const LIST = '**/institutions/public?*'

const cards = (page: Page) => frontPage(page).locator('[id^=home-inst-]')
const cardOf = (page: Page, name: string) => cards(page).filter({ hasText: name })
const search = (page: Page) => frontPage(page).getByRole('searchbox')

async function covers(page: Page): Promise<string[]> {
  // A picture that is absent or has not loaded has a natural width of 0 and counts as missing. Two
  // boxes are looked at, as those further down may not be loaded yet.
  const widths = await cards(page)
    .locator('.cover')
    .evaluateAll(boxes => boxes.slice(0, 2).map(box => box.querySelector('img')?.naturalWidth ?? 0))
  return widths.map(width => (width > 0 ? 'shown' : 'missing'))
}

/** What the server answers from now on, made of what it has. */
async function changeSchools(page: Page, change: (schools: School[]) => School[]): Promise<void> {
  await page.route(LIST, async route => {
    // A phone that names what it has would get no list.
    const answer = await route.fetch({
      url: route
        .request()
        .url()
        .replace(/known=[^&]*/, ''),
    })
    const { list } = (await answer.json()) as { list: School[] }
    await route.fulfill({ json: { list: change(list) } })
  })
}

test('the schools stand without the server, and come anew without moving what somebody reads', async () => {
  const server = await startOwnServer()
  let page = await openPhone({
    server,
    keepsApp: true,
    path: '/#/pages/mine/mine',
    expectErrors: [/ERR_|Failed to fetch/],
  })
  // Holds the list back so that the busy state can be seen. The phone starts on another tab, which
  // leaves time to set the route before the home tab is tapped.
  let answer = () => {}
  const mayAnswer = new Promise<void>(resolve => (answer = resolve))
  await page.route(LIST, route => mayAnswer.then(() => route.continue()))
  await frontPage(page).locator('.tabbar').getByText('首页').tap()
  await frontPage(page).locator('[aria-busy]').waitFor()
  answer()
  await expect.poll(() => covers(page)).toEqual(['shown', 'shown'])
  const before = await cards(page).allInnerTexts()
  expect(before[0]).toMatch(/Twin Palms.+4\.9.+13条评论/s)

  // The covers must be stored before the server stops, since they are expected again after a
  // restart without it.
  await untilKept(page, 2)
  await server.stop()
  page = await restartPhone(page)
  await expect.poll(() => covers(page)).toEqual(['shown', 'shown'])
  expect((await cards(page).allInnerTexts())[0]).toBe(before[0])

  const read = cardOf(page, 'Riverbend')
  while ((await read.count()) === 0) await cards(page).last().scrollIntoViewIfNeeded()
  await read.scrollIntoViewIfNeeded()
  // Measured while the old list is on screen, as the yardstick for the box after the renewal.
  const place = await read.boundingBox()
  await server.start()
  // The new name tells when fresh data has arrived. homeRecommended is rewritten as well, so
  // school 115 gets false and 116 gets true, and still the card being read must not move.
  await changeSchools(page, schools =>
    schools.map(school => ({
      ...school,
      name: school.name.replace('Riverbend', 'Riverside'),
      homeRecommended: school.id > 115,
    })),
  )
  // Losing and regaining the connection makes the app ask again. The server and the rewriting
  // route have to be ready by then.
  await setOnline(page, false)
  await setOnline(page, true)
  const renewed = cardOf(page, 'Riverside')
  await renewed.waitFor()
  expect(await renewed.boundingBox()).toEqual(place)
})

test('schools are searched and sorted, and all of them follow the language', async () => {
  const page = await openPhone()
  await search(page).fill('quill')
  await expect.poll(() => cards(page).count()).toBe(1)
  expect(await frontPage(page).getByRole('tablist').first().isVisible(), 'what is found stands alone').toBe(false)
  await search(page).fill('没有这家英语学校')
  // Restricted to the main area, because the top bar has a 清除 button of its own.
  const inList = (name: string) => frontPage(page).locator('main').getByRole('button', { name })
  await inList('查找全部板块').tap()
  await inList('清除').tap()
  expect(await search(page).inputValue()).toBe('')

  const tabs = frontPage(page).getByRole('tab')
  await tabs.filter({ hasText: '价格优先' }).tap()
  await expect.poll(() => cards(page).first().innerText()).toContain('Umbrella Club')
  // The last card says something about the order only when all 24 are drawn.
  while ((await cards(page).count()) < 24) await cards(page).last().scrollIntoViewIfNeeded()
  await expect.poll(() => cards(page).last().innerText()).toContain('White Coffee')

  await frontPage(page).getByRole('button', { name: '英文' }).tap()
  await expect
    .poll(async () => (await cards(page).allInnerTexts()).filter(text => /\d reviews/.test(text)).length)
    .toBe(24)
  await tabs.filter({ hasText: 'Popular' }).tap()
  await expect.poll(() => cards(page).first().innerText()).toContain('Twin Palms')
  const bar = await tabs.filter({ hasText: 'Popular' }).boundingBox()
  const first = await cards(page).first().boundingBox()
  // The gap between the lower edge of the tabs and the first card. Tabs at 100 with a height of 40
  // and a card at 144 give 4; less than half a pixel of difference is allowed.
  expect(first!.y - bar!.y - bar!.height, 'the new order begins at its top').toBeCloseTo(4, 0)
  await frontPage(page).getByRole('button', { name: 'Back to top' }).tap()
  await frontPage(page).getByRole('button', { name: 'Back to top' }).waitFor({ state: 'detached' })
})
